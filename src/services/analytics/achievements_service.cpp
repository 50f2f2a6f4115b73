/*
 * Translates between the game's achievement ids and the provider's by two maps, rebuilt from the
 * remote settings at construction and on each settings update. Calls by game id go through
 * m_mappings; the provider's answers come back through m_idsByProviderId. Until there are
 * settings, both maps are empty and nothing is unlocked.
 */
#include "services/analytics/achievements_service.h"

#include "services/settings/iremote_settings_service.h"

namespace analytics {

AchievementsService::AchievementsService(IAchievementProvider& provider, settings::IRemoteSettingsService& remoteSettingsService)
    : m_provider(provider), m_remoteSettingsService(remoteSettingsService) {
    remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &AchievementsService::RefreshAchievementMapping);
    // An update that came before the subscription would go unheard, so the present settings are
    // read at once.
    RefreshAchievementMapping();
}

static std::string IdOnPlatform(const AchievementDataModel& achievement, AchievementPlatform platform) {
    switch (platform) {
        case AchievementPlatform::GooglePlay: return achievement.googlePlay;
        case AchievementPlatform::iOS: return achievement.ios;
        case AchievementPlatform::Steam: return achievement.steam;
        // RefreshAchievementMapping leaves out an achievement whose id is empty.
        default: return {};
    }
}

void AchievementsService::RefreshAchievementMapping() {
    // Clearing comes first, so ids that the new settings lack are gone, and without a model
    // nothing stays mapped.
    m_mappings.Clear();
    m_idsByProviderId.Clear();
    const auto model = m_remoteSettingsService.TryGetDataModelCopy<AchievementsSettingsDataModel>();
    if (!model) return;
    for (const auto& [id, achievement] : model->data.achievements) {
        const std::string providerId = IdOnPlatform(achievement, m_provider.GetPlatform());
        if (providerId.empty()) continue;
        m_mappings.Set(id, {providerId, achievement.achievementType.empty() ? "Basic" : achievement.achievementType, achievement.meta});
        // If two game ids share a provider id, both can unlock it, but GetAchievementData reports
        // the later one.
        m_idsByProviderId.Set(providerId, id);
    }
}

void AchievementsService::Unlock(const std::string& id) {
    if (const Mapping* const mapping = m_mappings.Find(id)) m_provider.UnlockAchievement(mapping->providerId);
}

void AchievementsService::Increment(const std::string& id, int steps) {
    if (const Mapping* const mapping = m_mappings.Find(id)) m_provider.IncrementAchievement(mapping->providerId, steps);
}

void AchievementsService::SetStepTotal(const std::string& id, int stepTotal) {
    if (const Mapping* const mapping = m_mappings.Find(id)) m_provider.SetStepTotalForAchievement(mapping->providerId, stepTotal);
}

void AchievementsService::Reveal(const std::string& id) {
    if (const Mapping* const mapping = m_mappings.Find(id)) m_provider.RevealAchievement(mapping->providerId);
}

std::vector<std::string> AchievementsService::GetAchievementIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, mapping] : m_mappings) ids.push_back(id);
    std::ranges::sort(ids);
    return ids;
}

std::optional<std::string> AchievementsService::TryGetAchievementType(const std::string& id) const {
    const Mapping* const mapping = m_mappings.Find(id);
    return mapping ? std::optional(mapping->type) : std::nullopt;
}

engine::Task<std::vector<Achievement>> AchievementsService::GetAchievementData() {
    std::vector<Achievement> achievements = co_await m_provider.GetAchievementData();
    // The filter must run before the renaming, since At needs an entry for each id that is left.
    // Both use the map as it is after the wait, in which a settings update may have come.
    std::erase_if(achievements, [this](const Achievement& achievement) { return !m_idsByProviderId.Contains(achievement.id); });
    for (Achievement& achievement : achievements) achievement.id = m_idsByProviderId.At(achievement.id);
    co_return achievements;
}

}  // namespace analytics
