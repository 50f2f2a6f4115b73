#pragma once

#include <cstdint>

#include "kit/framework/conditions/prerequisite.h"
#include "services/settings/game_settings_data_model.h"

namespace support {

// When the player is asked whether they like the game.
class RateAppServiceSettingsModel : public settings::GameSettingsDataModel {
public:
    framework::PrerequisiteCollection prerequisites;
    // After each answer, the seconds until the player is asked again.
    std::int64_t rateUsCooldownDeclined = 0;
    std::int64_t rateUsCooldownAccepted = 0;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.rateappservice-settings-model.v1"; }
    void OnPostDeserialisation() override;
    void Describe(engine::Fields& f) override;
};

}  // namespace support
