#pragma once

#include "rules/account/rewards/reward_handler.h"

namespace board {
class IBoardInfoService;
}

namespace framework {
class SignalService;
}

namespace account {

// A card of a deck: it carries one reward.
class IRewardCard {
public:
    virtual ~IRewardCard() = default;
    virtual std::string Name() const = 0;
    virtual inventory::ItemPtr Item() const = 0;
};

// Keeps the decks from which reward cards come.
class IRewardCardDeckService {
public:
    using Cards = engine::List<std::shared_ptr<const IRewardCard>>;

    virtual ~IRewardCardDeckService() = default;
    // Draws so many cards; none when there is no such deck.
    virtual std::optional<Cards> TryDrawCards(const std::string& deckName, int count) = 0;
};

// Signals that the player has got a pouch of cards.
struct ShardRewardPackAwardedSignal {
    std::string PackSize;  // for a pouch without a size, its deck's name
    std::string PackSource;
    int LevelId;
    std::string BoardId;  // empty without a board
    bool TutorialDeckActive;
};

// Draws a pouch's cards and hands each card's reward to the handler.
class RewardCardsRewardItemStrategy : public AccountRewardStrategy {
public:
    RewardCardsRewardItemStrategy(GameAccountProvider& gameAccountService, IRewardCardDeckService& decks, RewardHandler& rewardHandler,
                                  board::IBoardInfoService& boardInfoService, const framework::SignalService& signals)
        : AccountRewardStrategy(gameAccountService),
          m_decks(decks),
          m_rewardHandler(rewardHandler),
          m_boardInfoService(boardInfoService),
          m_signals(signals) {}

protected:
    bool TryHandle(inventory::ItemBase& item, const RewardContextProvider& context, GameAccount& account) override;

private:
    IRewardCardDeckService& m_decks;
    RewardHandler& m_rewardHandler;
    board::IBoardInfoService& m_boardInfoService;
    const framework::SignalService& m_signals;
};

}  // namespace account
