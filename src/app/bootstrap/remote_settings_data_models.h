#pragma once

#include "services/settings/game_settings_data_model_provider.h"

namespace bootstrap {

// All settings of the game that can be changed from afar. Each has its built-in values in assets/Settings/GameSettings.json.
struct RemoteSettingsDataModels {
    static settings::DataModelClasses DataModels();
};

}  // namespace bootstrap
