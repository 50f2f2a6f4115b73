#pragma once

#include "rules/config/ftue_settings.h"
#include "rules/tutorial/fixed_sequence.h"

namespace account {

// What the tutorial settles beforehand: the first outcomes of everything that chance decides later.
struct FTUESequences {
    FTUESequences(foundation::IBufferedDataProvider& account, const config::FTUESettings& settings)
        : DiceRoll(account, "FTUEDiceSeq", settings.DiceRollSequence),
          ChanceCard(account, "FTUEChanceSeq", settings.ChanceCardNameSequence),
          TreasureCrateCard(account, "FTUECrateSeq", settings.TreasureCrateNameSequence),
          JailCardPick(account, "FTUEJailCardPickSeq", settings.JailCardPickSequence),
          BuildingPause(account, "FTUEBuildingPauseSeq", settings.BuildingPauseSequence),
          RailroadCard(account, "FTUERailroadSeq", settings.RailroadCardNameSequence),
          GoSpinner(account, "FTUEGoSpinnerSeq", settings.GoSpinnerSequence) {}

    void Reset() {
        DiceRoll.Reset();
        ChanceCard.Reset();
        TreasureCrateCard.Reset();
        JailCardPick.Reset();
        BuildingPause.Reset();
        RailroadCard.Reset();
        GoSpinner.Reset();
    }

    tutorial::GameAccountFixedSequence<int> DiceRoll;
    tutorial::GameAccountFixedSequence<std::string> ChanceCard;
    tutorial::GameAccountFixedSequence<std::string> TreasureCrateCard;
    tutorial::GameAccountFixedSequence<bool> JailCardPick;
    tutorial::GameAccountFixedSequence<bool> BuildingPause;
    tutorial::GameAccountFixedSequence<std::string> RailroadCard;
    tutorial::GameAccountFixedSequence<int> GoSpinner;
};

}  // namespace account
