#pragma once

#include "services/promo_play/simulator/local_configuration.h"

namespace foundation {
class IDataStoreManager;
}

namespace framework {
class ITimeProvider;
}

namespace promo_play {

class LocalEntryPlayBalancesDataStore;

// The simulator's events, and the entries that the player has in each.
class LocalEvents {
public:
    LocalEvents(const framework::ITimeProvider& timeProvider, foundation::IDataStoreManager& dataStoreManager);

    LocalPromotionalPlayConfiguration configuration;

    engine::DateTime Now() const;
    // The first event of the configuration that runs now, with the player's balance.
    std::optional<PromotionalPlayEvent> TryGetActiveEvent();
    // The active event's entry in a table of the configuration; null without such an event or entry.
    template <class T>
    const T* FindForActiveEvent(const engine::OrderedMap<std::string, T>& table) {
        const auto event = TryGetActiveEvent();
        return event ? table.Find(event->EventId) : nullptr;
    }

    // The player's entry tokens for the event. The first call for an event credits the tokens that it gives away.
    int TryGetEntryTokenBalanceForEvent(const PromotionalPlayEvent& event);
    // Adds tokens to the active event; a negative amount takes them away.
    void AddEntryTokens(int amount);
    void ResetEntryTokens();

private:
    void SetBalance(const std::string& eventId, int balance);

    const framework::ITimeProvider& m_timeProvider;
    foundation::IDataStoreManager& m_dataStoreManager;
    const std::shared_ptr<LocalEntryPlayBalancesDataStore> m_balances;
};

}  // namespace promo_play
