#pragma once

#include <optional>

#include "engine/base/date_time.h"

namespace account {

class GameAccount;

// When the player last went to the shop of their own will.
class GameAccountStoreVisitHistory {
public:
    explicit GameAccountStoreVisitHistory(GameAccount& account) : m_gameAccount(account) {}

    std::optional<engine::DateTime> TryGetLastElectiveStoreVisitTime() const;
    void SetLastElectiveStoreVisitTime(engine::DateTime time);

private:
    GameAccount& m_gameAccount;
};

}  // namespace account
