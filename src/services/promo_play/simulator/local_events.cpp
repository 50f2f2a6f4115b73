#include "services/promo_play/simulator/local_events.h"

#include "engine/data/fields.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/framework/time/time_provider.h"

namespace promo_play {

class LocalEntryPlayBalancesDataStore : public foundation::DataStoreBase {
public:
    static constexpr const char* k_typeName = "Quorvel.PromotionalPlay.LocalEntryPlayBalancesDataStore";

    engine::OrderedMap<std::string, int> entryTokenBalances;

    void Describe(engine::Fields& f) override { f("entryTokenBalances", entryTokenBalances); }
};

LocalEvents::LocalEvents(const framework::ITimeProvider& timeProvider, foundation::IDataStoreManager& dataStoreManager)
    : m_timeProvider(timeProvider),
      m_dataStoreManager(dataStoreManager),
      m_balances(dataStoreManager.RegisterDeviceStorage<LocalEntryPlayBalancesDataStore>()) {}

engine::DateTime LocalEvents::Now() const { return m_timeProvider.UtcNow(); }

std::optional<PromotionalPlayEvent> LocalEvents::TryGetActiveEvent() {
    for (const auto& [id, event] : configuration.events) {
        if (!event.IsActive(Now())) continue;
        PromotionalPlayEvent active = event;
        active.EntryTokenBalance = TryGetEntryTokenBalanceForEvent(event);
        return active;
    }
    return std::nullopt;
}

int LocalEvents::TryGetEntryTokenBalanceForEvent(const PromotionalPlayEvent& event) {
    if (const int* const balance = m_balances->entryTokenBalances.Find(event.EventId)) return *balance;
    const int* const free = configuration.eventFreeTokensAwarded.Find(event.EventId);
    if (free) SetBalance(event.EventId, *free);
    return free ? *free : 0;
}

void LocalEvents::AddEntryTokens(int amount) {
    if (const auto event = TryGetActiveEvent()) SetBalance(event->EventId, event->EntryTokenBalance + amount);
}

void LocalEvents::SetBalance(const std::string& eventId, int balance) {
    m_balances->entryTokenBalances.Set(eventId, balance);
    m_dataStoreManager.Commit(*m_balances);
}

void LocalEvents::ResetEntryTokens() {
    m_balances->entryTokenBalances.Clear();
    m_dataStoreManager.Commit(*m_balances);
}

}  // namespace promo_play
