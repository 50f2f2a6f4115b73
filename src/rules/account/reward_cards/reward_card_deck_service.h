#pragma once

#include "rules/account/reward_cards/reward_card_deck.h"

namespace account {

// A source of packs, which keeps the decks that it has made of them.
class IRewardCardDeckProvider {
public:
    virtual ~IRewardCardDeckProvider() = default;
    // The deck or pouch of that name; none for a name that the source doesn't know.
    virtual RewardCardDeckPtr TryGetDeck(const std::string& name) = 0;
    virtual RewardCardPackPtr TryGetPack(const std::string& name) = 0;
    // Forgets the decks of packs that are no longer offered.
    virtual void PurgeInvalidDecks() {}
};

// Draws reward cards from decks by name. A deck runs through all its cards before it is shuffled anew. Only how many have been
// drawn is saved: after a restart it is shuffled, and as many are put aside.
class RewardCardDeckService : public engine::Living, public framework::IService, public IRewardCardDeckService {
public:
    using Rewards = std::optional<engine::List<inventory::ItemPtr>>;

    // Providers are asked in the order in which they are given here.
    RewardCardDeckService(RewardHandler& rewardHandler, GameAccountProvider& gameAccountProvider,
                          const ShardSystemService& shardSystemService, engine::List<IRewardCardDeckProvider*> providers);

    // Packs that come from no provider.
    engine::List<RewardCardPackPtr> RegisteredRewardCardPacks;
    void AddDeck(RewardCardDeckPtr deck) { m_activeDecks.Add(std::move(deck)); }
    void RemoveDeck(const RewardCardDeckPtr& deck) { m_activeDecks.Remove(deck); }
    void PurgeInvalidDecks();

    RewardCardPackPtr TryGetPack(const std::string& name) const;
    // The deck as it is, perhaps not filled yet.
    RewardCardDeckPtr TryGetDeck(const std::string& name) const;
    bool HasDeck(const std::string& name) const { return TryGetDeck(name) != nullptr; }
    // The deck filled, and as far as the player has drawn it.
    RewardCardDeckPtr TryGetDeckInfo(const std::string& name);

    // Draws that many cards; none when there is no such deck, or it has too few cards and may not be filled again.
    std::optional<Cards> TryDrawCards(const std::string& name, int count) override;
    // Grants what the card carries.
    bool ActivateCard(const IRewardCard& card, const RewardContextProvider& context) {
        return m_rewardHandler.TryHandleReward(card.Item(), context);
    }
    void ResetDeck(const std::string& name);

    // Upcoming rewards start with the next one, past rewards with the latest; none when there are none.
    Rewards TryGetNextNRewardsFromDeck(const std::string& name, int count);
    Rewards TryGetLastNRewardsFromDeck(const std::string& name, int count) const;

private:
    bool Populate(const RewardCardDeckPtr& deck);
    void OnActiveAccountChanged(GameAccount& account);

    RewardHandler& m_rewardHandler;
    RewardCardCollectionState m_collectionState;
    const RewardCardDeckBuilder m_deckBuilder;
    const engine::List<IRewardCardDeckProvider*> m_rewardCardDeckProviders;
    engine::List<RewardCardDeckPtr> m_activeDecks;
    // The decks that were filled for the active account.
    engine::OrderedMap<std::string, std::weak_ptr<RewardCardDeck>> m_populatedDecks;
    // Each deck's last draw, a part of which may be from before a shuffle.
    engine::OrderedMap<std::string, Cards> m_lastDraws;
};

}  // namespace account
