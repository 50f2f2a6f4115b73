#include "rules/account/facets/activity_log.h"

#include <fmt/core.h>

#include "rules/account/facets/board_keys.h"
#include "rules/account/game_account.h"

namespace account {

ActivityLog::ActivityLog(std::string_view id, GameAccountProvider& gameAccountService)
    : m_id(id), m_gameAccountService(gameAccountService) {}

std::string ActivityLog::KeyOf(foundation::IBufferedDataProvider& data, std::string_view logId, std::string_view activity) {
    return fmt::format("{}_{}_{}", BoardKeys::InPlay(data, "AL"), logId, activity);
}

std::string ActivityLog::KeyOf(std::string_view activity) const { return KeyOf(m_gameAccountService.Account(), m_id, activity); }

void ActivityLog::LogActivity(std::string_view activity) { m_gameAccountService.Account().IncrementIntsDictionary(KeyOf(activity), 1); }

int ActivityLog::GetActivityCount(std::string_view activity) const {
    return m_gameAccountService.Account().Ints().GetValueOrDefault(KeyOf(activity));
}

void ActivityLog::ResetActivity(std::string_view activity) { m_gameAccountService.Account().Ints().TryRemove(KeyOf(activity)); }

void ActivityLog::ResetAllActivities() {
    for (const auto& [activity, count] : GetActivityCounts(m_gameAccountService.Account(), m_id)) ResetActivity(activity);
}

engine::OrderedMap<std::string, int> ActivityLog::GetActivityCounts(foundation::IBufferedDataProvider& data, std::string_view logId) {
    const std::string prefix = KeyOf(data, logId, "");
    engine::List<std::pair<std::string, int>> found;
    data.Ints().Find([&](const std::string& key, int count) { return key.starts_with(prefix) && key.size() > prefix.size() && count != 0; },
                     found);
    engine::OrderedMap<std::string, int> counts;
    for (const auto& [key, count] : found) counts.Set(std::string_view(key).substr(prefix.size()), count);
    return counts;
}

}  // namespace account
