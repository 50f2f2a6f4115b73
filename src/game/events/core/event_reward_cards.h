#pragma once

#include "rules/account/reward_cards/reward_card_packs.h"
#include "services/events/event_module.h"

// The packs of reward cards that an event brings in its custom payload.
namespace events {

class Event;

// An event's cards. Each is {"ItemType": "Reward" or "Token", "Data": …} in data; one of another kind is left out.
struct RemoteRewardCards {
    account::RewardCards cards;
};

class RewardCardCollection : public account::IRewardCardCollection {
public:
    std::string Name() const override { return m_name; }
    account::RewardCards ConstantCards() const override { return m_constantCards.cards; }
    void Describe(engine::Fields& f);

private:
    RemoteRewardCards m_constantCards;
    std::string m_name;
};

class RewardCardPack : public account::IRewardCardPack {
public:
    std::string Name() const override { return m_name; }
    account::RewardCards ConstantCards() const override { return m_constantCards.cards; }
    engine::List<const IRewardCardCollection*> TokenPacks() const override;
    int UniqueTokenCount() const override { return m_uniqueTokenCount; }
    void Describe(engine::Fields& f);

private:
    RemoteRewardCards m_constantCards;
    engine::List<RewardCardCollection> m_tokenPacks;
    std::string m_name;
    int m_uniqueTokenCount = 3;
};

struct EventRewardCardPackPayload {
    engine::List<RewardCardPack> Packs;

    // The pack in an event's payload; none when it has no pack. A payload that doesn't fit is logged.
    static std::optional<EventRewardCardPackPayload> TryGetRewardCardPackPayload(const Event& event);
    void Describe(engine::Fields& f);
};

// The module in which the decks of events find their packs. Of two packs with one name the first stays.
class RewardCardDeckEventModule : public EventModule {
public:
    explicit RewardCardDeckEventModule(const EventRewardCardPackPayload& payload);

    const engine::OrderedMap<std::string, account::RewardCardPackPtr>& Packs() const { return m_packs; }
    bool HasPackWithName(std::string_view name) const { return m_packs.Contains(name); }
    account::RewardCardPackPtr TryGetPack(std::string_view name) const { return HasPackWithName(name) ? m_packs.At(name) : nullptr; }

private:
    engine::OrderedMap<std::string, account::RewardCardPackPtr> m_packs;
};

}  // namespace events
