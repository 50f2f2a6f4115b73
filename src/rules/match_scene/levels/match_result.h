#pragma once

#include "rules/match_scene/levels/level_parameters.h"

namespace match_scene {

// How a level ended for the player. The numbers are saved.
enum class MatchOutcome { Won, Lost, Quit, Unknown };

struct MatchResultData {
    MatchOutcome outcome = MatchOutcome::Unknown;
    LevelDifficultyEnum difficulty = LevelDifficultyEnum::Regular;
};

}  // namespace match_scene
