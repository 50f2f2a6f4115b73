#include "inventory/play_on_service.h"

#include "account/game_account.h"
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/session.h"

namespace inventory {

using account::PreGameBoostType;
using Statistic = account::CurrentMatchGameLevelStatsEnum;

static const engine::Registered<ExtraMovesItem> s_extraMovesItem;
static const engine::Registered<PlayOnServiceSettingsSO> s_settings;

void PlayOnServiceSettingsSO::Describe(engine::Fields& f) {
    f("TransactionSettings", TransactionSettings)("LevelEasingLevelAttemptsTrigger", LevelEasingLevelAttemptsTrigger);
    f("LevelEasingNumBaseMoves", LevelEasingNumBaseMoves);
    f("LevelEasingNumMovesPerLevelAttempt", LevelEasingNumMovesPerLevelAttempt)("MaxNumMoves", MaxNumMoves);
}

const TransactionSettings& PlayOnService::Offer() const {
    const int bought = m_gameAccountService.ActiveAccount()->CurrentMatchLevelStatsCounter().GetStat(Statistic::NumPlayOnsPurchased);
    const auto& offers = m_settings->TransactionSettings;
    return offers[std::min(static_cast<std::size_t>(bought), offers.size() - 1)];
}

int PlayOnService::EasedMoves(int moves) const {
    const int attempts = m_gameAccountService.ActiveAccount()->CurrentMatchLevelStatsCounter().GetStat(Statistic::NumLevelAttempts);
    const int further = attempts - m_settings->LevelEasingLevelAttemptsTrigger;
    if (further <= 0) return moves;
    return std::min(m_settings->LevelEasingNumBaseMoves + m_settings->LevelEasingNumMovesPerLevelAttempt * further,
                    m_settings->MaxNumMoves);
}

engine::List<ItemPtr> PlayOnService::GetPlayOnRewards() const {
    engine::List<ItemPtr> rewards = Offer().Items;
    for (ItemPtr& reward : rewards) {
        const auto* const moves = dynamic_cast<const ExtraMovesItem*>(reward.get());
        if (moves) reward = std::make_shared<ExtraMovesItem>(EasedMoves(moves->Amount()));
    }
    return rewards;
}

bool PlayOnService::TryPurchase(match3::IMatchGameSession& session) {
    account::GameAccount& account = *m_gameAccountService.ActiveAccount();
    const account::InventoryItem& cost = GetPurchaseCost();
    const engine::List<ItemPtr> rewards = GetPlayOnRewards();
    const account::CurrencyTransactionInfo info{account::CurrencyChangeReason::Purchase, "play_on", 1};
    if (!account.Inventory().TrySpendQuantity(cost.InventoryType(), cost.Amount(), info)) return false;
    HandleRewards(session, rewards);
    account.CurrentMatchLevelStatsCounter().IncrementStat(Statistic::CurrencyUsed, cost.Amount());
    account.CurrentMatchLevelStatsCounter().IncrementStat(Statistic::NumPlayOnsPurchased);
    return true;
}

void PlayOnService::HandleRewards(match3::IMatchGameSession& session, const engine::List<ItemPtr>& rewards) {
    const auto& types = engine::EnumValues<PreGameBoostType>();
    for (const ItemPtr& reward : rewards) {
        if (const auto* const moves = dynamic_cast<const ExtraMovesItem*>(reward.get())) {
            session.SetMoves(session.Moves() + moves->Amount());
        } else if (const auto* const item = dynamic_cast<const account::InventoryItem*>(reward.get())) {
            const auto type = static_cast<PreGameBoostType>(item->InventoryType());
            const bool isBoost = std::find(types.begin(), types.end(), type) != types.end();
            if (isBoost) CachedBoosts.insert(CachedBoosts.end(), static_cast<std::size_t>(item->Amount()), type);
        }
    }
}

}  // namespace inventory
