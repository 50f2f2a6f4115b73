#pragma once

#include "rules/account/reward_cards/reward_card_deck_service.h"

namespace account {

// A live event that brings packs of reward cards.
class IRewardCardPackEvent {
public:
    virtual ~IRewardCardPackEvent() = default;
    virtual RewardCardPackPtr TryGetPack(const std::string& name) const = 0;
};

// Keeps the decks of live events; all of them are filled again when they have run out.
class EventRewardCardProvider : public IRewardCardDeckProvider {
public:
    EventRewardCardProvider(const events::IGameBrisaEventService& eventService, RewardCardDeckFactory& deckFactory)
        : m_eventService(eventService), m_deckFactory(deckFactory) {}

    RewardCardDeckPtr TryGetDeck(const std::string& name) override;
    RewardCardPackPtr TryGetPack(const std::string& name) override;
    // Forgets the decks that no active event offers any more.
    void PurgeInvalidDecks() override;

private:
    const events::IGameBrisaEventService& m_eventService;
    RewardCardDeckFactory& m_deckFactory;
    engine::OrderedMap<std::string, RewardCardDeckPtr> m_cachedEventDecks;
    engine::OrderedMap<std::string, RewardCardPackPtr> m_cachedEventPacks;
};

}  // namespace account
