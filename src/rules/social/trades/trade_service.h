#pragma once

#include "engine/base/list.h"
#include "engine/base/living.h"
#include "kit/framework/services/deferred_initialise_service.h"
#include "kit/framework/services/service.h"
#include "rules/account/game_account_provider.h"
#include "rules/events/shard.h"

namespace account {
class RewardHandler;
}

namespace social {

class MatchmakingTradeService;

// The one trade that is on the table, with a bot or with a player. It grants what trades bring, and saves it.
class TradeService : public engine::Living, public framework::IService {
public:
    static constexpr int k_bot = -1;  // stands for a bot where an opponent's index is expected

    TradeService(MatchmakingTradeService& matchmakingTradeService, account::GameAccountProvider& gameAccountService,
                 account::RewardHandler& rewardHandler);

    bool TryPrepareSharedStateForOpponent(int opponentIndex);
    // Puts a trade with a bot on the table. False unless both items are shards.
    bool TryPrepareBotTrade(const inventory::ItemPtr& giveItem, const inventory::ItemPtr& takeItem);
    // The trade on the table: the shards that the player gives, then those that he takes; empty without a trade. In a trade with a
    // bot the count of the given ones is below 0.
    const engine::List<events::Shard>& PendingItemBases() const { return m_pendingItemBases; }

    // Takes the trade off the table, accepted or declined.
    void AcceptSharedStateForOpponent(int matchmakingOpponentIndex);
    void DeclineSharedStateForOpponent();

    // The same shards with the opposite count, as the other side of the trade sees them; none for an item that is no shard.
    static std::optional<events::Shard> TryReversedItemBase(const inventory::ItemPtr& itemBase);

private:
    void OnTraded(const engine::List<events::Shard>& itemBases);
    void Grant(const engine::List<events::Shard>& itemBases);

    MatchmakingTradeService& m_matchmakingTradeService;
    account::GameAccountProvider& m_gameAccountService;
    account::RewardHandler& m_rewardHandler;
    engine::List<events::Shard> m_pendingItemBases;
};

// Starts the matchmaking when there is an account to tell it of.
class DeferredMatchmakingTradeService : public framework::DeferredStepService {
public:
    DeferredMatchmakingTradeService(MatchmakingTradeService& tradeService, account::GameAccountProvider& gameAccountService);

private:
    void OnActiveGameAccountChanged(account::GameAccount& account);
    engine::Task<> CompleteInitialisation();
    engine::Task<> RegisterPlayer();

    MatchmakingTradeService& m_tradeService;
    account::GameAccountProvider& m_gameAccountService;
    engine::TaskSource<> m_hasAccount;
};

}  // namespace social
