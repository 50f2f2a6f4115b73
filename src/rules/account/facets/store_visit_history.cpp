#include "rules/account/facets/store_visit_history.h"

#include "rules/account/game_account.h"

namespace account {

static constexpr const char* k_lastElectiveStoreVisitTime = "LESV";

std::optional<engine::DateTime> GameAccountStoreVisitHistory::TryGetLastElectiveStoreVisitTime() const {
    return m_gameAccount.Dates().TryGetValue(k_lastElectiveStoreVisitTime);
}

void GameAccountStoreVisitHistory::SetLastElectiveStoreVisitTime(engine::DateTime time) {
    m_gameAccount.Dates().Set(k_lastElectiveStoreVisitTime, time);
}

}  // namespace account
