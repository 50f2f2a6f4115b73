#include "services/analytics/achievements_settings_data_model.h"

#include "engine/data/fields.h"

namespace analytics {

void AchievementDataModel::Describe(engine::Fields& f) {
    f("achievementType", achievementType)("meta", meta)("googlePlay", googlePlay)("ios", ios)("steam", steam);
}

void AchievementsMappingsDataModel::Describe(engine::Fields& f) { f("achievements", achievements); }

void AchievementsSettingsDataModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("data", data);
}

}  // namespace analytics
