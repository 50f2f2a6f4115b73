#pragma once

#include "kit/framework/conditions/prerequisite.h"
#include "services/settings/game_settings_data_model.h"

namespace social {

// The opponents that move on the player's board.
class MischiefSocialFeatureGameSettings : public settings::GameSettingsDataModel {
public:
    framework::PrerequisiteCollection Prerequisites;
    int NumOpponents = 0;
    int NumRollsUntilOvertakingAllowed = 0;  // counted from the player's last meeting with an opponent
    int MaxNumberOfOvertakeInteractionsPerRoll = 0;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.mischiefsocialfeature-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace social
