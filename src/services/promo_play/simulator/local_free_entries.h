#pragma once

#include "services/promo_play/request_result.h"
#include "services/promo_play/simulator/local_events.h"

namespace promo_play {

class LocalAmoeBalanceDataStore;

// The player's free entries for one event; empty while no event is active.
struct AmoeBalance {
    std::string id, tokenType;
    int granted = 0, limit = 0;          // requests in the present window: how many were granted, and how many may be
    engine::DateTime startedAt, endsAt;  // year 1 while there is no window

    void Describe(engine::Fields& f);
};

// Grants free entries, so many in each window of time between the event's start and its cutoff.
class LocalFreeEntries {
public:
    LocalFreeEntries(LocalEvents& events, foundation::IDataStoreManager& dataStoreManager);

    // The next two return a state also when they fail.
    RecordAnswer<AMOEState> TryGetAMOEStatus();
    RecordAnswer<AMOEState> TryAMOERequest();
    Answer<int> TryGetNumberOfTokensGrantedPerAMOERequest();

    // Makes the balance that of the active event and its window at that time. An event keeps the limit that it began with.
    void UpdateAmoeBalanceState(engine::DateTime currentTime);
    // Counts no request as granted in the present window.
    void ResetAmoeGranted();

private:
    AMOEState CreateAmoeStateFromBalance(const LocalAmoeConfig* config) const;
    // Why free entries are cut off; none while they aren't.
    std::optional<RequestResult> CutoffOf(const PromotionalPlayEvent& event) const;
    void Commit();

    LocalEvents& m_events;
    foundation::IDataStoreManager& m_dataStoreManager;
    const std::shared_ptr<LocalAmoeBalanceDataStore> m_store;
    AmoeBalance& m_balance;
};

}  // namespace promo_play
