/*
 * Compares achievement settings, prints them and names their fields for engine::Fields. Comparing
 * and printing the map go entry by entry through the same operations of the single achievement.
 */
#include "services/analytics/achievements_settings_data_model.h"

#include <fmt/core.h>

#include "engine/data/fields.h"

namespace analytics {

bool AchievementDataModel::operator==(const AchievementDataModel& other) const {
    return achievementType == other.achievementType && googlePlay == other.googlePlay && ios == other.ios && steam == other.steam;
}

// Doubled braces print as single ones; the type and `meta` are left out.
std::string AchievementDataModel::ToString() const {
    return fmt::format("{{ googlePlay: {}, ios: {}, steam: {} }}", googlePlay, ios, steam);
}

void AchievementDataModel::Describe(engine::Fields& f) {
    f("achievementType", achievementType)("meta", meta)("googlePlay", googlePlay)("ios", ios)("steam", steam);
}

bool AchievementsMappingsDataModel::operator==(const AchievementsMappingsDataModel& other) const {
    for (const auto& [id, achievement] : achievements) {
        const AchievementDataModel* const theirs = other.achievements.Find(id);
        if (!theirs || *theirs != achievement) return false;
    }
    // The loop looks only for this side's entries. With {a} here and {a, b} there it finds no
    // difference, and the sizes 1 and 2 tell them apart.
    return achievements.size() == other.achievements.size();
}

std::string AchievementsMappingsDataModel::ToString() const {
    std::string items;
    for (const auto& [id, achievement] : achievements)
        items += fmt::format("{}{}:{}", items.empty() ? "" : ",", id, achievement.ToString());
    return "{ achievements: {" + items + "} }";
}

void AchievementsMappingsDataModel::Describe(engine::Fields& f) { f("achievements", achievements); }

void AchievementsSettingsDataModel::Describe(engine::Fields& f) {
    // This override replaces the base's, so the base's fields have to be described here too.
    GameSettingsDataModel::Describe(f);
    f("data", data);
}

}  // namespace analytics
