/*
 * Puts one trade on the table, as a list of shards given and then taken, and turns an accepted
 * trade into rewards for the account. Preparing fills the list; accepting or declining empties it.
 * A bot's trade is granted straight from the list, whereas a trade with a player goes through the
 * matchmaking service, whose event brings the shards back to be granted here. A second class waits
 * for the first account and then registers the player for trades, again if that is cancelled.
 */
#include "rules/social/trades/trade_service.h"

#include "engine/base/waits.h"
#include "rules/account/game_account.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/social/trades/matchmaking_trade_service.h"

namespace social {

TradeService::TradeService(MatchmakingTradeService& matchmakingTradeService, account::GameAccountProvider& gameAccountService,
                           account::RewardHandler& rewardHandler)
    : m_matchmakingTradeService(matchmakingTradeService), m_gameAccountService(gameAccountService), m_rewardHandler(rewardHandler) {
    matchmakingTradeService.OnHandleRewardsEvent.Add(this, &TradeService::OnTraded);
}

bool TradeService::TryPrepareSharedStateForOpponent(int opponentIndex) {
    // Cleared first, so that a failed attempt leaves no earlier trade on the table.
    m_pendingItemBases.clear();
    const auto trade = m_matchmakingTradeService.TryGetTradeData();
    if (!trade || !m_matchmakingTradeService.PrepareSharedStateForOpponent(opponentIndex, *trade)) return false;
    m_pendingItemBases = {trade->GiveShard, trade->TakeShard};
    return true;
}

bool TradeService::TryPrepareBotTrade(const inventory::ItemPtr& giveItem, const inventory::ItemPtr& takeItem) {
    m_pendingItemBases.clear();
    // Grant adds counts as they stand, so the given side must be negative: giving 2 and taking 3
    // is stored as -2 and 3. A null item fails the cast and leaves the table empty.
    const auto given = TryReversedItemBase(giveItem);
    const auto* const taken = dynamic_cast<const events::Shard*>(takeItem.get());
    if (given && taken) m_pendingItemBases = {*given, *taken};
    return !m_pendingItemBases.empty();
}

void TradeService::AcceptSharedStateForOpponent(int matchmakingOpponentIndex) {
    // Emptied before anything is granted, so accepting twice can't grant the same shards again.
    // For a player's trade this copy is unused, as OnTraded receives the shards to grant.
    const engine::List<events::Shard> items = std::exchange(m_pendingItemBases, {});
    if (matchmakingOpponentIndex == k_bot) {
        Grant(items);
        m_gameAccountService.Account().SaveOnDevice();
    } else {
        // The index only tells a bot from a player here. The opponent was fixed when the trade was
        // prepared.
        m_matchmakingTradeService.AcceptSharedStateForOpponent();
    }
}

void TradeService::DeclineSharedStateForOpponent() {
    m_pendingItemBases.clear();
    m_matchmakingTradeService.DeclineSharedStateForOpponent();
}

std::optional<events::Shard> TradeService::TryReversedItemBase(const inventory::ItemPtr& itemBase) {
    const auto* const shard = dynamic_cast<const events::Shard*>(itemBase.get());
    if (!shard) return std::nullopt;
    return events::Shard(shard->ShardType(), shard->Key(), -shard->Count(), shard->Theme());
}

// The opponent's side is at the backend already, so this side is saved at once: it mustn't be lost if the game ends.
void TradeService::OnTraded(const engine::List<events::Shard>& itemBases) {
    if (itemBases.empty()) return;
    Grant(itemBases);
    m_gameAccountService.Account().SaveAtOnce(/*remote*/ false);
}

void TradeService::Grant(const engine::List<events::Shard>& itemBases) {
    // The handler takes shared items, so each shard is copied and doesn't depend on the caller's
    // list. Negative counts go the same way as gains.
    account::RewardHandler::Items items;
    for (const events::Shard& shard : itemBases) items.Add(std::make_shared<events::Shard>(shard));
    m_rewardHandler.HandleRewards(items, account::RewardHandlingContext::MatchmakingRewardContext);
}

DeferredMatchmakingTradeService::DeferredMatchmakingTradeService(MatchmakingTradeService& tradeService,
                                                                 account::GameAccountProvider& gameAccountService)
    : DeferredStepService("deferred-matchmaking-trade-service-init", "complete-brisa-matchmaking-trade-service-initialisation",
                          [this] { return CompleteInitialisation(); }),
      m_tradeService(tradeService),
      m_gameAccountService(gameAccountService) {
    gameAccountService.ActiveGameAccountChanged.Add(this, &DeferredMatchmakingTradeService::OnActiveGameAccountChanged);
}

void DeferredMatchmakingTradeService::OnActiveGameAccountChanged(account::GameAccount&) {
    // Only the first account matters here, so the listener removes itself and the task source is
    // completed once.
    m_gameAccountService.ActiveGameAccountChanged.Remove(this, &DeferredMatchmakingTradeService::OnActiveGameAccountChanged);
    m_hasAccount.SetResult();
}

engine::Task<> DeferredMatchmakingTradeService::CompleteInitialisation() {
    co_await m_hasAccount.GetTask();
    // Not awaited, so this step can finish without waiting for the registration's outcome.
    RegisterPlayer();
}

// Registers the player for trades. If another player signs in meanwhile, the attempt is cut off and begins again for that one.
engine::Task<> DeferredMatchmakingTradeService::RegisterPlayer() {
    for (bool isCutOff = true; isCutOff;) {
        const engine::Task<> registration = m_tradeService.Initialise();
        co_await engine::WhenAny(registration);
        // Only cancellation repeats the loop; a registration that ends in any other way, failure
        // included, isn't tried again.
        isCutOff = registration.Status() == engine::TaskStatus::Cancelled;
    }
}

}  // namespace social
