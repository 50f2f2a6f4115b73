#include "rules/account/facets/activity_log.h"

#include <fmt/core.h>

#include "rules/account/game_account.h"

namespace account {

static std::string PrefixOfLog(std::string_view logId) { return fmt::format("AL_{}_", logId); }

ActivityLog::ActivityLog(std::string_view id, GameAccountProvider& gameAccountService)
    : m_keyPrefix(PrefixOfLog(id)), m_gameAccountService(gameAccountService) {}

void ActivityLog::LogActivity(std::string_view activity) {
    m_gameAccountService.Account().IncrementIntsDictionary(m_keyPrefix + std::string(activity), 1);
}

int ActivityLog::GetActivityCount(std::string_view activity) const {
    return m_gameAccountService.Account().Ints().GetValueOrDefault(m_keyPrefix + std::string(activity));
}

void ActivityLog::ResetActivity(std::string_view activity) {
    m_gameAccountService.Account().Ints().TryRemove(m_keyPrefix + std::string(activity));
}

void ActivityLog::ResetAllActivities() {
    auto& ints = m_gameAccountService.Account().Ints();
    engine::List<std::pair<std::string, int>> found;
    ints.Find([&](const std::string& key, int) { return key.starts_with(m_keyPrefix); }, found);
    for (const auto& [key, count] : found) ints.TryRemove(key);
}

engine::OrderedMap<std::string, int> ActivityLog::GetActivityCounts(foundation::IBufferedDataProvider& data, std::string_view logId) {
    const std::string prefix = PrefixOfLog(logId);
    engine::List<std::pair<std::string, int>> found;
    data.Ints().Find([&](const std::string& key, int count) { return key.starts_with(prefix) && key.size() > prefix.size() && count != 0; },
                     found);
    engine::OrderedMap<std::string, int> counts;
    for (const auto& [key, count] : found) counts.Set(std::string_view(key).substr(prefix.size()), count);
    return counts;
}

}  // namespace account
