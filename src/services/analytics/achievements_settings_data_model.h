#pragma once

#include "engine/base/ordered.h"
#include "engine/data/value.h"
#include "services/settings/game_settings_data_model.h"

namespace analytics {

// One achievement as each platform knows it.
struct AchievementDataModel {
    std::string achievementType;  // "Incremental", or "Basic", which is what empty means
    engine::Value meta;           // the game's own data, passed on unread
    std::string googlePlay, ios, steam;

    // Compares everything but `meta`.
    bool operator==(const AchievementDataModel& other) const;
    std::string ToString() const;
    void Describe(engine::Fields& f);
};

struct AchievementsMappingsDataModel {
    engine::OrderedMap<std::string, AchievementDataModel> achievements;  // by the game's ids

    // The order of the entries doesn't count.
    bool operator==(const AchievementsMappingsDataModel& other) const;
    std::string ToString() const;
    void Describe(engine::Fields& f);
};

class AchievementsSettingsDataModel : public settings::GameSettingsDataModel {
public:
    AchievementsMappingsDataModel data;

    std::string_view GetTargetTypeAndVersion() const override { return "vq.achievements-settings-model.v1"; }
    void Describe(engine::Fields& f) override;
};

}  // namespace analytics
