#include "rules/board/rewards/board_game_stats_inventory_listener.h"

#include "engine/base/numbers.h"
#include "rules/account/game_account.h"
#include "rules/account/reward_cards/board_reward_cards.h"

namespace board {

using account::CurrencyChangeReason;
using account::CurrentActiveBoardStatsEnum;

static void AddToRecord(account::InventoryStatRecord& record, account::InventoryTypeEnum type, std::int64_t delta) {
    record.Record(type, engine::ToInt(static_cast<double>(record.GetRecord(type) + delta)));
}

// Whether the change counts as something that the board has brought. Purchases don't, nor what comes with levels, deeds and
// adverts.
static bool CountsAsGained(CurrencyChangeReason reason) {
    using enum CurrencyChangeReason;
    return reason != Purchase && reason != HeroModeAward && reason != PropertyTileAward && reason != BoardCompletionAward &&
           reason != AdLottery;
}

BoardGameStatsInventoryListener::BoardGameStatsInventoryListener(account::GameAccountProvider& gameAccountService)
    : m_gameAccountService(gameAccountService) {
    m_gameAccountService.ActiveGameAccountChanged.Add(this, &BoardGameStatsInventoryListener::OnGameAccountChanged);
}

void BoardGameStatsInventoryListener::OnGameAccountChanged(account::GameAccount& account) {
    using This = BoardGameStatsInventoryListener;
    if (const auto before = std::exchange(m_watchedAccount, m_gameAccountService.ActiveAccount()).lock()) {
        before->Inventory().RemoveDelegate({this, &This::OnInventoryChanged});
        before->Inventory().RemoveTimedDelegate({this, &This::OnTimedInventoryChanged});
        before->ShardsSystem().ShardAdded.Remove(this, &This::OnShardAdded);
    }
    account.Inventory().AddDelegate({this, &This::OnInventoryChanged});
    account.Inventory().AddTimedDelegate({this, &This::OnTimedInventoryChanged});
    account.ShardsSystem().ShardAdded.Add(this, &This::OnShardAdded);
}

void BoardGameStatsInventoryListener::OnInventoryChanged(account::InventoryTypeEnum type, std::int64_t, std::int64_t delta,
                                                         const Info& info) {
    if (delta <= 0) return;
    account::GameAccountBoard& board = m_gameAccountService.Account().Board();
    if (type == account::InventoryTypeEnum::Money)
        board.Stats.IncrementStat(CurrentActiveBoardStatsEnum::CoinsAdded, static_cast<int>(delta));
    if (CountsAsGained(info.currencyChangeReason)) AddToRecord(board.InventoryAccruedCurrentBoard, type, delta);
}

void BoardGameStatsInventoryListener::OnTimedInventoryChanged(account::InventoryTypeEnum type, std::int64_t, std::int64_t delta,
                                                              const Info& info) {
    if (delta <= 0 || info.currencyChangeReason == CurrencyChangeReason::Purchase) return;
    AddToRecord(m_gameAccountService.Account().Board().TimedInventoryAccruedCurrentBoard, type, delta);
}

void BoardGameStatsInventoryListener::OnShardAdded(const events::Shard& shard, CurrencyChangeReason, const std::string& context) {
    if (context != account::k_shardBoardDeckContext || shard.Count() <= 0) return;
    m_gameAccountService.Account().Board().Stats.IncrementStat(CurrentActiveBoardStatsEnum::ActionCardShardsRewarded);
}

}  // namespace board
