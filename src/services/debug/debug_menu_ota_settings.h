#pragma once

#include "services/settings/game_settings_data_model.h"

namespace debug {

// Says who may open the testers' menu.
class DebugMenuOTASettings : public settings::GameSettingsDataModel {
public:
    bool enabled = false;
    bool passwordRequired = true;
    std::string password;  // empty in the settings that the app ships with
    int numClicksToOpen = 1;
    bool autoStartConsoleOnDevice = false;

    std::string_view GetTargetTypeAndVersion() const override { return "vq.debugmenu-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace debug
