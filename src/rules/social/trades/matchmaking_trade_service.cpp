#include "rules/social/trades/matchmaking_trade_service.h"

#include <numeric>

#include "engine/base/numbers.h"
#include "engine/base/undo.h"
#include "engine/base/waits.h"
#include "engine/data/fields.h"
#include "kit/foundation/json.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/utils/list_utils.h"
#include "rules/account/game_account.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/social/trades/match_making_utils.h"
#include "services/backend/core/contracts.h"
#include "services/backend/core/player_life.h"

namespace social {
namespace {

constexpr const char* k_sentTradeKey = "SentTrade";  // the key of the trade that is being sent, or will be sent next
constexpr const char* k_waitingTradesKey = "WaitingTrades";

events::Shard TradedShard(const std::string& rewardId, int count) { return {events::ShardTypeEnum::InventoryItem, {rewardId, 1}, count}; }

bool IsCredible(const std::string& rewardId, int quantity) {
    constexpr int k_largest = MatchmakingTradeService::k_largestCredibleQuantity;
    return MatchMakingUtils::ShardInventoryItemTypesList().Contains(rewardId) && quantity >= -k_largest && quantity <= k_largest;
}

// Adds the transactions to the record. None if a sum is too large: the opponent's game wouldn't accept it.
std::optional<GameSharedStateData> TryAddTransactions(GameSharedStateData record, const GameSharedStateData::Transactions& added) {
    for (const auto& [rewardId, transaction] : added) {
        int& quantity = record.TradeTransactions[rewardId].Quantity;
        quantity = engine::ToInt(static_cast<double>(quantity) + transaction.Quantity);
        if (!IsCredible(rewardId, quantity)) return std::nullopt;
    }
    return record;
}

// The record in which the player's earlier trades wait for the opponent.
std::shared_ptr<TradeRecord> TryGetSharedStateEntry(const std::string& playerId, const std::string& opponentId,
                                                    const TradeRecords& records) {
    for (const auto& entry : records.SharedStateListEntries) {
        const bool linksBoth = entry->PlayerIds.Contains(playerId) && entry->PlayerIds.Contains(opponentId);
        if (linksBoth && entry->SharedState && entry->SharedState->TargetPlayerId == opponentId) return entry;
    }
    return {};
}

bool IsEmpty(const TradeRecords& records, const std::string& id) {
    return std::ranges::any_of(records.SharedStateListEntries, [&](const auto& entry) {
        return entry->Id == id && entry->SharedState && entry->SharedState->TradeTransactions.empty();
    });
}

bool Holds(const TradeRecords& records, const std::string& writerId, const GameSharedStateData& record) {
    return std::ranges::any_of(records.SharedStateListEntries,
                               [&](const auto& entry) { return entry->SharedState == record && entry->PlayerIds.Contains(writerId); });
}

// Draws one of the remaining ratios by weight, and takes it out of the list.
std::optional<SocialTradeItem> TryTakeRatio(engine::List<foundation::BaseWeightedItem<SocialTradeItem>>& left, engine::Random& random) {
    std::erase_if(left, [](const auto& ratio) { return ratio.Weight() <= 0; });
    foundation::WeightedItemCollection<foundation::BaseWeightedItem<SocialTradeItem>> ratios;
    for (const auto& ratio : left) ratios.AddItem(ratio);
    const auto drawn = ratios.TryGetRandomItem(random);
    if (!drawn) return std::nullopt;
    left.RemoveAt(ratios.IndexOf(*drawn));
    return drawn->Item();
}

}  // namespace

// What the account notes of a trade, from the player's consent until he has got his side of it.
struct MatchmakingTradeService::SentTrade {
    GameSharedStateData Record;  // the opponent's record with this trade in it; without transactions until it is sent
    GameSharedStateData::Transactions Transactions;
    // the first trade between these two: if a record of theirs exists, this trade has arrived, even if it is empty again
    bool IsFirst = false;
    std::string FormerUpdate;  // the time of their record's last change before this trade

    bool IsOut() const { return !Record.TradeTransactions.empty(); }
    void Describe(engine::Fields& f) {
        f("Record", Record)("Transactions", Transactions)("IsFirst", IsFirst)("FormerUpdate", FormerUpdate);
    }
    bool operator==(const SentTrade&) const = default;
};

MatchmakingTradeService::MatchmakingTradeService(GameMatchmakingService& gameMatchmakingService,
                                                 social::GameSharedStateService& gameSharedStateService,
                                                 const backend::IOnlineAuthenticator& gameManagerService,
                                                 std::shared_ptr<const social::MatchmakingSettings> settings,
                                                 account::GameAccountProvider& gameAccountService,
                                                 const account::GameAccountConflictMonitoringService& conflicts,
                                                 const account::ShardSystemService& shards, engine::Random& random)
    : m_gameMatchmakingService(gameMatchmakingService),
      m_gameSharedStateService(gameSharedStateService),
      m_gameManagerService(gameManagerService),
      m_gameAccountService(gameAccountService),
      m_settings(std::move(settings)),
      m_conflicts(conflicts),
      m_shards(shards),
      m_random(random) {
    gameAccountService.ActiveGameAccountChanged.Add(this, &MatchmakingTradeService::OnActiveGameAccountChanged);
    gameManagerService.Player().Bind(this, &MatchmakingTradeService::ForgetPlayer);
}

void MatchmakingTradeService::ForgetPlayer() {
    m_isRefreshCurrentPlayerCompleted = false;
    m_allOpponentsSharedStates.clear();
    m_activeTrades.clear();
    m_pendingOpponent.reset();
    m_isSharedStatePending = false;
}

std::string MatchmakingTradeService::PlayerId() const { return m_gameManagerService.Id(); }

engine::Task<> MatchmakingTradeService::Initialise() {
    // registers the game that the player keeps, as others will trade with that one
    while (m_conflicts.IsGameBeingChosen()) co_await engine::NextFrame();
    co_await m_gameMatchmakingService.TryRegister();
    m_initialised = true;
    SendTrades();
    RefreshCurrentPlayer();
}

engine::Task<> MatchmakingTradeService::RefreshCurrentPlayer() {
    if (!m_initialised || m_isRefreshingCurrentPlayer || !m_settings->Enabled) co_return;
    {
        m_isRefreshingCurrentPlayer = true;
        const engine::Undo whenDone([this] { m_isRefreshingCurrentPlayer = false; });
        if (!co_await FindOpponents()) co_return;

        const std::string playerId = PlayerId();
        const TradeRecords inbox = co_await m_gameSharedStateService.TryGetList(playerId);
        co_await Consume(inbox, playerId);

        m_allOpponentsSharedStates.clear();
        const auto opponents = m_gameMatchmakingService.Opponents();
        for (const GameMatchmakingGetOpponentResult& opponent : opponents)
            m_allOpponentsSharedStates.Add(co_await m_gameSharedStateService.TryGetList(opponent.PlayerId));
    }
    m_isRefreshCurrentPlayerCompleted = true;
    OnRefreshCurrentPlayerCompletedEvent.Raise();
}

engine::Task<bool> MatchmakingTradeService::FindOpponents() {
    auto ratios = m_settings->TradeRatios.Items();
    while (const auto ratio = TryTakeRatio(ratios, m_random)) {
        std::string found;
        engine::List<std::string> rewardIds = MatchMakingUtils::ShardInventoryItemTypesList();
        foundation::ListUtils::Shuffle(rewardIds, m_random);
        for (const std::string& rewardId : rewardIds) {
            const auto answer = co_await m_gameMatchmakingService.FindOpponents(
                BuildMatchmakingParamsWithShard(TradedShard(rewardId, ratio->TakeItemAmount)));
            found += fmt::format(" {} {}", rewardId, GetOpponentsCount());
            if (GetOpponentsCount() > 0) break;
            if (!answer.success) co_return false;  // after a failure the server isn't asked for the other shards
        }
        foundation::LogUtils::DebugLog(fmt::format("Traders who give {} for {}:{}", ratio->TakeItemAmount, ratio->GiveItemAmount, found));
        if (GetOpponentsCount() > 0) co_return true;
    }
    co_return false;
}

multiplayer::FilterParameters MatchmakingTradeService::BuildMatchmakingParamsWithShard(const events::Shard& takeShard) const {
    using multiplayer::Comparator;
    const int level = m_gameMatchmakingService.GetLevelIndex(), range = m_settings->OpponentLevelsRange;
    multiplayer::FilterParameters filters;
    filters.With<int>(multiplayer::ParamName::intParam01, Comparator::Between, {std::max(0, level - range), level + range});
    if (const auto held = MatchMakingUtils::TryGetParamNameFromInventoryType(takeShard.ItemName()))
        filters.With<int>(*held, Comparator::GreaterThanOrEqualTo, {takeShard.Count()});
    return filters;
}

// Grants what others have traded with this player. Each record is emptied at the backend before it is granted, so that none is
// granted twice.
engine::Task<> MatchmakingTradeService::Consume(TradeRecords currentSharedStates, std::string currentPlayerId) {
    for (const auto& entry : currentSharedStates.SharedStateListEntries) {
        std::optional<GameSharedStateData>& record = entry->SharedState;
        if (!record || record->TargetPlayerId != currentPlayerId || record->TradeTransactions.empty()) continue;
        if (!m_conflicts.MayCredit()) {
            co_await AwaitCredit();
            // Other players may have added trades during the wait, so the inbox is read again.
            co_return co_await Consume(co_await m_gameSharedStateService.TryGetCurrentList(currentPlayerId), currentPlayerId);
        }
        const bool isEmptied = co_await m_gameSharedStateService.TryUpdate(entry->Id, {currentPlayerId, {}}) ||
                               IsEmpty(co_await ReadAfterFailure(currentPlayerId), entry->Id);
        if (isEmptied) co_await HandleReward(std::exchange(record->TradeTransactions, {}), /*reverseAmounts*/ false);
    }
}

void MatchmakingTradeService::PrepareTradeItemsForAllOpponents() {
    const engine::List<std::string> rewardIds = MatchMakingUtils::OfferedItemTypes();
    for (int opponent = 0; opponent < GetOpponentsCount(); ++opponent) {
        const auto ratio = m_settings->TradeRatios.TryGetRandomItem(m_random);
        if (!ratio) return;
        const std::string& taken = m_random.Choose(rewardIds);
        const std::string& given = m_random.Choose(rewardIds);
        m_activeTrades.Add({TradedShard(given, ratio->Item().GiveItemAmount), TradedShard(taken, ratio->Item().TakeItemAmount)});
    }
}

std::optional<TradeData> MatchmakingTradeService::TryGetTradeData() {
    if (m_activeTrades.empty()) PrepareTradeItemsForAllOpponents();
    return foundation::ListUtils::TryRemove(m_activeTrades, 0);
}

std::optional<std::pair<inventory::ItemPtr, inventory::ItemPtr>> MatchmakingTradeService::TryGetRandomGiveAndTakeItemBases() const {
    engine::List<inventory::ItemPtr> tradables = m_settings->Tradables;
    if (tradables.Count() < 2) return std::nullopt;
    inventory::ItemPtr given = m_random.Take(tradables);
    return std::pair(std::move(given), m_random.Take(tradables));
}

bool MatchmakingTradeService::PrepareSharedStateForOpponent(int opponentIndex, const TradeData& trade) {
    if (!m_gameManagerService.AuthenticatedAndOnline()) return false;  // offline the opponent's side can't be written
    if (opponentIndex < 0 || opponentIndex >= std::min(GetOpponentsCount(), m_allOpponentsSharedStates.Count())) return false;
    m_pendingOpponent = m_gameMatchmakingService.Opponents()[opponentIndex];
    m_pendingTransactions.Clear();
    m_pendingTransactions[trade.GiveShard.ItemName()].Quantity += trade.GiveShard.Count();
    m_pendingTransactions[trade.TakeShard.ItemName()].Quantity -= trade.TakeShard.Count();
    m_isSharedStatePending = true;
    return true;
}

engine::Task<> MatchmakingTradeService::AcceptSharedStateForOpponent() {
    if (!std::exchange(m_isSharedStatePending, false)) co_return;
    // The trade is noted in the account before it is sent, and saved with the rest of the player's turn.
    auto trades = SentTrades();
    trades.Add({{m_pendingOpponent->PlayerId, {}}, m_pendingTransactions});
    NoteSentTrades(trades);
    m_gameAccountService.Account().SaveOnDevice();
    co_await SendTrades();
}

engine::List<MatchmakingTradeService::SentTrade> MatchmakingTradeService::SentTrades() const {
    const auto& strings = m_gameAccountService.Account().Strings();
    const std::string first = strings.GetValueOrDefault(k_sentTradeKey), others = strings.GetValueOrDefault(k_waitingTradesKey);
    engine::List<SentTrade> trades;
    engine::Guarded("Sent trades", [&] {
        if (!others.empty()) trades = foundation::Json::Deserialize<engine::List<SentTrade>>(others);
        if (!first.empty()) trades.insert(trades.begin(), foundation::Json::Deserialize<SentTrade>(first));
    });
    return trades;
}

void MatchmakingTradeService::NoteSentTrades(engine::List<SentTrade> trades) {
    auto& strings = m_gameAccountService.Account().Strings();
    strings.TryRemove(k_sentTradeKey);
    strings.TryRemove(k_waitingTradesKey);
    if (trades.empty()) return;
    strings.Set(k_sentTradeKey, foundation::Json::Serialize(trades.front()));
    trades.RemoveAt(0);
    if (!trades.empty()) strings.Set(k_waitingTradesKey, foundation::Json::Serialize(trades));
}

engine::Task<> MatchmakingTradeService::AwaitCredit() {
    while (!m_conflicts.MayCredit()) co_await engine::NextFrame();
}

engine::Task<> MatchmakingTradeService::SendTrades() {
    const auto turn = co_await m_trading.Take();
    while (true) {
        co_await AwaitCredit();
        const auto trades = SentTrades();
        if (trades.empty()) co_return;
        co_await Send(trades.front());
    }
}

engine::Task<> MatchmakingTradeService::Send(SentTrade trade) {
    const std::string playerId = PlayerId(), opponentId = trade.Record.TargetPlayerId;
    bool hasArrived = false;
    for (int attempt = 1; !hasArrived;) {
        // Reads the opponent's inbox again, as it may have changed since the opponents were looked for.
        const TradeRecords records = co_await ReadAfterFailure(opponentId);
        const auto entry = TryGetSharedStateEntry(playerId, opponentId, records);
        hasArrived = trade.IsOut() && (Holds(records, playerId, trade.Record) || (trade.IsFirst && entry) || records.IsRefused);
        if (hasArrived) break;
        if (!m_conflicts.MayCredit()) {  // if the player has begun another turn, the note couldn't be saved now
            co_await AwaitCredit();
            continue;
        }
        auto trades = SentTrades();
        if (trades.empty() || trades.front() != trade) co_return;
        // Whether the trade hasn't arrived. If the record was changed by others meanwhile, that can't be told: the opponent may
        // have taken this trade in with theirs. Then it isn't sent again.
        const bool isMissing = !trade.IsOut() || (entry ? entry->UpdatedAt.ToText() == trade.FormerUpdate : trade.IsFirst);
        if (!isMissing || attempt++ > k_attemptsToWrite) {
            trades.RemoveAt(0);
            NoteSentTrades(trades);
            co_return;
        }
        const auto sum = entry ? TryAddTransactions(*entry->SharedState, trade.Transactions) : std::nullopt;
        trade.Record = sum.value_or(GameSharedStateData{opponentId, trade.Transactions});
        trade.IsFirst = !entry;
        trade.FormerUpdate = entry ? entry->UpdatedAt.ToText() : "";
        trades.front() = trade;
        NoteSentTrades(trades);
        m_gameAccountService.Account().SaveOnDevice();
        if (sum) {
            hasArrived = co_await m_gameSharedStateService.TryUpdate(entry->Id, trade.Record);
        } else {
            hasArrived = (co_await m_gameSharedStateService.TryCreate(opponentId, {playerId, opponentId}, trade.Record)).Success;
        }
    }
    while (m_conflicts.MayGameGiveWay()) co_await engine::NextFrame();
    // Meanwhile the game of another device may have replaced this one, and have finished the trade.
    const auto trades = SentTrades();
    if (trades.empty() || trades.front() != trade) co_return;
    co_await HandleReward(trade.Transactions, /*reverseAmounts*/ true);
}

engine::Task<TradeRecords> MatchmakingTradeService::ReadAfterFailure(std::string channel) {
    for (float pause = k_firstPauseSeconds;; pause = std::min(2 * pause, k_longestPauseSeconds)) {
        const TradeRecords records = co_await m_gameSharedStateService.TryGetCurrentList(channel);
        if (records.Success || records.IsRefused) co_return records;
        co_await engine::GameSeconds(pause);
    }
}

// Grants the shards of a trade. This happens even during another turn of the player: the record is emptied by now, so nothing else
// tells what was traded.
engine::Task<> MatchmakingTradeService::HandleReward(GameSharedStateData::Transactions transactions, bool reverseAmounts) {
    while (m_conflicts.MayGameGiveWay()) co_await engine::NextFrame();
    // The note is gone if another device's game has come meanwhile, which has finished this trade or knows nothing of it.
    if (reverseAmounts && !m_gameAccountService.Account().Strings().TryRemove(k_sentTradeKey)) co_return;
    engine::List<events::Shard> shards;
    for (const auto& [rewardId, transaction] : transactions) {
        if (!IsCredible(rewardId, transaction.Quantity)) continue;
        events::Shard shard = TradedShard(rewardId, (reverseAmounts ? -1 : 1) * transaction.Quantity);
        // The player has agreed to what he gives. In a trade that another player has made, no shard is taken from a full set, which
        // waits to be collected.
        if (!reverseAmounts) shard.SetCount(std::max(shard.Count(), -LooseShards(shard.Key())));
        shards.Add(std::move(shard));
    }
    if (shards.size() != transactions.size()) foundation::LogUtils::WarningLog("A trade held shards that no trade can bring");
    OnHandleRewardsEvent.Raise(shards);
}

int MatchmakingTradeService::LooseShards(const events::ShardKey& key) const {
    const int held = m_gameAccountService.Account().ShardsSystem().ShardInventory().GetShardsCount(key);
    const int needed = m_shards.GetCountRequirement(key);
    return needed > 0 ? held % needed : held;
}

}  // namespace social
