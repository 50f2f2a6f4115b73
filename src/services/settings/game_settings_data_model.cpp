#include "services/settings/game_settings_data_model.h"

#include "engine/data/fields.h"
#include "kit/foundation/json.h"

namespace settings {

foundation::JsonSettings GameSettingsDataModel::GetSerializationSettings() const { return {}; }

void GameSettingsDataModel::Describe(engine::Fields& f) {
    f("TypeAndVersion", TypeAndVersion)("Priority", Priority)("DataSource", DataSource);
}

}  // namespace settings
