#pragma once

#include "engine/base/listeners.h"
#include "engine/base/waits.h"
#include "rules/events/shard.h"
#include "rules/social/trades/game_matchmaking_service.h"
#include "rules/social/trades/game_shared_state_service.h"

namespace account {
class GameAccountConflictMonitoringService;
class ShardSystemService;
}  // namespace account

namespace backend {
class IOnlineAuthenticator;
}

namespace social {

// What the player would give, and take for it. Both counts are above 0.
struct TradeData {
    events::Shard GiveShard, TakeShard;
};

// Trades with players who aren't there. The player's side is settled at once; the other's is left as a record in their inbox, which
// their game takes in when it next refreshes.
class MatchmakingTradeService : public engine::Living, public framework::IService {
public:
    // The most shards of one kind that one record may give or take. An honest trade never has more.
    static constexpr int k_largestCredibleQuantity = 100;

    MatchmakingTradeService(GameMatchmakingService& gameMatchmakingService, social::GameSharedStateService& gameSharedStateService,
                            const backend::IOnlineAuthenticator& gameManagerService,
                            std::shared_ptr<const social::MatchmakingSettings> settings, account::GameAccountProvider& gameAccountService,
                            const account::GameAccountConflictMonitoringService& conflicts, const account::ShardSystemService& shards,
                            engine::Random& random);

    // Registers the player, once in a run. Refreshes do nothing before.
    engine::Task<> Initialise();
    // Looks for opponents. If there are any, grants what others have traded with the player, and reads the opponents' inboxes.
    engine::Task<> RefreshCurrentPlayer();
    bool IsRefreshCurrentPlayerCompleted() const { return m_isRefreshCurrentPlayerCompleted; }
    engine::Listeners<> OnRefreshCurrentPlayerCompletedEvent;
    const engine::List<GameMatchmakingGetOpponentResult>& Opponents() const { return m_gameMatchmakingService.Opponents(); }
    int GetOpponentsCount() const { return Opponents().Count(); }

    // Takes the next offer, whichever opponent makes it. When none is left, a new one is drawn for each opponent.
    std::optional<TradeData> TryGetTradeData();
    // The shards that a bot asks for, and those that it offers.
    std::optional<std::pair<inventory::ItemPtr, inventory::ItemPtr>> TryGetRandomGiveAndTakeItemBases() const;

    // Prepares a trade with that opponent. False offline and for an unknown opponent; a trade that was prepared before stays then.
    bool PrepareSharedStateForOpponent(int opponentIndex, const TradeData& trade);
    const std::optional<GameMatchmakingGetOpponentResult>& PendingOpponent() const { return m_pendingOpponent; }
    // The trade as it changes the opponent's shards.
    const GameSharedStateData::Transactions& PendingTransactions() const { return m_pendingTransactions; }
    // Carries the trade out when the player's turn has ended: who is cut off before has his die again, and no trade. Nothing is granted
    // unless the opponent's side has been written, or there is no such player any more. Who closes the game before the answer has his side
    // in the next run.
    engine::Task<> AcceptSharedStateForOpponent();
    void DeclineSharedStateForOpponent() { m_isSharedStatePending = false; }

    // Listeners hear the shards that the player gets; a count below 0 is given away.
    engine::Listeners<const engine::List<events::Shard>&> OnHandleRewardsEvent;

    // The backend's id of the player, which names their inbox.
    std::string PlayerId() const;
    const social::MatchmakingSettings& MatchmakingSettings() const { return *m_settings; }
    social::GameSharedStateService& GameSharedStateService() const { return m_gameSharedStateService; }

private:
    static constexpr int k_attemptsToWrite = 3;
    static constexpr float k_firstPauseSeconds = 5, k_longestPauseSeconds = 120;

    void OnActiveGameAccountChanged(account::GameAccount&) { RefreshCurrentPlayer(); }
    engine::Task<bool> FindOpponents();
    multiplayer::FilterParameters BuildMatchmakingParamsWithShard(const events::Shard& takeShard) const;
    engine::Task<> Consume(TradeRecords currentSharedStates, std::string currentPlayerId);
    void ForgetPlayer();

    void PrepareTradeItemsForAllOpponents();
    engine::Task<> AwaitCredit();
    struct SentTrade;
    engine::List<SentTrade> SentTrades() const;
    void NoteSentTrades(engine::List<SentTrade> trades);
    // Sends the trades that the account has noted, one after the other.
    engine::Task<> SendTrades();
    engine::Task<> Send(SentTrade trade);
    // Reads the inbox after a request that failed, as the request may have been carried out and only its answer lost. Waits until
    // the inbox can be read. If it never can, its player is gone: then the trade is completed here alone, like one with a bot, as
    // this player has seen it already.
    engine::Task<TradeRecords> ReadAfterFailure(std::string channel);
    engine::Task<> HandleReward(GameSharedStateData::Transactions transactions, bool reverseAmounts);
    // How many of the player's shards of that kind belong to no full set.
    int LooseShards(const events::ShardKey& key) const;

    GameMatchmakingService& m_gameMatchmakingService;
    social::GameSharedStateService& m_gameSharedStateService;
    const backend::IOnlineAuthenticator& m_gameManagerService;
    account::GameAccountProvider& m_gameAccountService;
    const std::shared_ptr<const social::MatchmakingSettings> m_settings;
    const account::GameAccountConflictMonitoringService& m_conflicts;
    const account::ShardSystemService& m_shards;
    engine::Random& m_random;

    bool m_initialised = false;
    bool m_isRefreshingCurrentPlayer = false;
    bool m_isRefreshCurrentPlayerCompleted = false;
    engine::List<TradeRecords> m_allOpponentsSharedStates;  // in the order of the opponents
    engine::List<TradeData> m_activeTrades;

    std::optional<GameMatchmakingGetOpponentResult> m_pendingOpponent;
    GameSharedStateData::Transactions m_pendingTransactions;
    bool m_isSharedStatePending = false;
    engine::TaskLock m_trading;
};

}  // namespace social
