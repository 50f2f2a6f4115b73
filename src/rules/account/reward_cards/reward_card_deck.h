#pragma once

#include <array>

#include "kit/foundation/maths/subtractive_random.h"
#include "rules/account/reward_cards/reward_card_packs.h"

namespace account {

class ShardSystemService;

// The one generator that shuffles all decks, so that the same seed gives the same order on every device.
using RewardCardDeckShuffler = foundation::SubtractiveRandom;

// How far each deck has been drawn, and which figures the player has; both lie in the active account, if there is one.
class RewardCardCollectionState {
public:
    explicit RewardCardCollectionState(GameAccountProvider& gameAccountService) : m_gameAccountService(gameAccountService) {}

    int GetDeckProgressIndex(const std::string& deck) const;
    void SetDeckProgressIndex(const std::string& deck, int value);
    void ChangeDeckProgressIndex(const std::string& deck, int change) { SetDeckProgressIndex(deck, GetDeckProgressIndex(deck) + change); }
    bool IsConsumableClaimed(const std::string& tokenIdentifier) const;

private:
    GameAccountProvider& m_gameAccountService;
};

// Chooses the cards of a fresh deck. They are the deck's own, so that granting one never changes its pack.
class RewardCardDeckBuilder {
public:
    RewardCardDeckBuilder(const ShardSystemService& shardSystemService, const RewardCardCollectionState& cardChecker)
        : m_shardSystemService(shardSystemService), m_cardChecker(cardChecker) {}

    RewardCards BuildDeck(const IRewardCardPack& pack) const;

private:
    RewardCards SelectTokenCards(const IRewardCardPack& pack) const;
    bool IsValidConsumableCard(const IRewardCard& card, const RewardCards& selection) const;

    const ShardSystemService& m_shardSystemService;
    const RewardCardCollectionState& m_cardChecker;
};

// A pile of reward cards, and those that have been drawn from it.
class RewardCardDeck {
public:
    RewardCardDeck(std::string name, RewardCardDeckShuffler& shuffler, bool canReset)
        : m_name(std::move(name)), m_shuffler(shuffler), m_canReset(canReset) {}

    const std::string& Name() const { return m_name; }
    // Whether the deck is filled again when it has run out.
    bool CanReset() const { return m_canReset; }
    // The cards still to be drawn; the last one lies on top.
    const RewardCards& Remaining() const { return m_remaining; }
    const RewardCards& Discarded() const { return m_discarded; }
    bool Empty() const { return m_remaining.empty(); }
    bool Unpopulated() const { return m_remaining.empty() && m_discarded.empty(); }

    void Populate(const IRewardCardPack& pack, const RewardCardDeckBuilder& builder);
    // Draws the top card; none when the deck is empty.
    std::shared_ptr<const IRewardCard> TryDraw();
    // Puts so many cards aside, or as many as there are.
    void Discard(int count);
    void Clear();

    std::string ToString() const;

private:
    const std::string m_name;
    RewardCardDeckShuffler& m_shuffler;
    const bool m_canReset;
    RewardCards m_remaining;
    RewardCards m_discarded;
};

using RewardCardDeckPtr = std::shared_ptr<RewardCardDeck>;

class RewardCardDeckFactory {
public:
    explicit RewardCardDeckFactory(int seed) : m_deckShuffler(seed) {}

    RewardCardDeckPtr CreateRewardCardDeck(const IRewardCardPack& pack, bool canReset) {
        return std::make_shared<RewardCardDeck>(pack.Name(), m_deckShuffler, canReset);
    }

private:
    RewardCardDeckShuffler m_deckShuffler;
};

}  // namespace account
