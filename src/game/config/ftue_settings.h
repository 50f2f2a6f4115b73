#pragma once

#include <string>

#include "engine/base/list.h"

namespace config {

// What is settled beforehand for a player who learns the game, in the order in which it comes up.
struct FTUESettings {
    engine::List<int> DiceRollSequence;
    engine::List<std::string> ChanceCardNameSequence;
    engine::List<std::string> TreasureCrateNameSequence;
    engine::List<bool> JailCardPickSequence;
    engine::List<bool> BuildingPauseSequence;
    engine::List<std::string> RailroadCardNameSequence;
    engine::List<int> GoSpinnerSequence;
};

}  // namespace config
