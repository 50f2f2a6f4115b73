#pragma once

#include <string>
#include <string_view>

#include "engine/base/ordered.h"
#include "rules/account/game_account_provider.h"

namespace account {

// Counts things by name on the board in play: visits to tiles, cards drawn.
class ActivityLog {
public:
    ActivityLog(std::string_view id, GameAccountProvider& gameAccountService);

    void LogActivity(std::string_view activity);
    int GetActivityCount(std::string_view activity) const;
    void ResetActivity(std::string_view activity);
    void ResetAllActivities();

    // The things that have been counted, each with its number.
    static engine::OrderedMap<std::string, int> GetActivityCounts(foundation::IBufferedDataProvider& data, std::string_view logId);
    static std::string KeyOf(foundation::IBufferedDataProvider& data, std::string_view logId, std::string_view activity);

private:
    std::string KeyOf(std::string_view activity) const;

    const std::string m_id;
    GameAccountProvider& m_gameAccountService;
};

}  // namespace account
