#include "services/settings/game_settings_data_model.h"

#include "engine/data/fields.h"

namespace settings {

void GameSettingsDataModel::Describe(engine::Fields& f) {
    f("TypeAndVersion", TypeAndVersion)("Priority", Priority)("DataSource", DataSource);
}

}  // namespace settings
