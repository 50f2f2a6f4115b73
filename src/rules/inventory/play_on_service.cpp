#include "rules/inventory/play_on_service.h"

#include "match3/core/session/session.h"
#include "rules/account/game_account.h"
#include "rules/config/game_configuration_service.h"
#include "rules/shop/game_ad_service.h"
#include "rules/shop/shop_service.h"

namespace inventory {

using Statistic = account::CurrentMatchGameLevelStatsEnum;

int PlayOnService::NumPlayOnsPurchased() const {
    return m_gameAccountService.Account().CurrentMatchLevelStatsCounter().GetStat(Statistic::NumPlayOnsPurchased);
}

bool PlayOnService::IsPlayOnWithAdFeatureActive() const {
    return m_gameConfigurationService.TryGetValue(config::GameConfigurationBoolEnum::PlayOnWithAdFeatureAvailable).value_or(true);
}

bool PlayOnService::ArePlayOnWithAdFeaturePrerequisitesMet() const {
    return m_shopService.ArePrerequisitesMet(Settings().PlayOnWithAdPrerequisites);
}

bool PlayOnService::IsAdReady() const { return m_gameAdService.IsPlacementReady(shop::AdPlacements::k_playOn); }

engine::List<ItemPtr> PlayOnService::GetPlayOnWithAdRewards() const {
    const auto version = m_gameConfigurationService.TryGetValue(config::GameConfigurationIntEnum::PlayOnWithAdVersion);
    return m_transactionSettingsProvider.GetAdRewards(NumPlayOnsPurchased(), version);
}

engine::List<ItemPtr> PlayOnService::GetPlayOnRewards() const {
    const int attempts = m_gameAccountService.Account().CurrentMatchLevelStatsCounter().GetStat(Statistic::NumLevelAttempts);
    return m_transactionSettingsProvider.GetRewards(NumPlayOnsPurchased(), attempts);
}

engine::List<PlayOnItem> PlayOnService::GetPlayOnItems() const {
    engine::List<PlayOnItem> items = Settings().PlayOnItems;
    std::erase_if(items, [this](const PlayOnItem& item) {
        return !m_shopService.CanBeBought(m_shopService.ProductID(item.PlayOnBundle)) ||
               !m_shopService.ArePrerequisitesMet(item.Prerequisites);
    });
    return items;
}

engine::Maybe<const PlayOnItem> PlayOnService::TryGetPlayOnItem(std::string_view packID) const {
    for (const PlayOnItem& item : Settings().PlayOnItems) {
        if (item.PlayOnBundle.packID == packID) return item;
    }
    return {};
}

bool PlayOnService::TryPurchase(match3::IMatchGameSession& session, const engine::List<ItemPtr>& rewards) {
    account::GameAccount& account = m_gameAccountService.Account();
    const account::InventoryItem cost = GetPurchaseCost();
    const account::CurrencyTransactionInfo info{account::CurrencyChangeReason::Purchase, "play_on", 1};
    if (!account.Inventory().TrySpendQuantity(cost.InventoryType(), cost.Amount(), info)) return false;
    HandleRewards(session, rewards);
    account.CurrentMatchLevelStatsCounter().IncrementStat(Statistic::CurrencyUsed, cost.Amount());
    account.CurrentMatchLevelStatsCounter().IncrementStat(Statistic::NumPlayOnsPurchased);
    return true;
}

void PlayOnService::HandleRewards(match3::IMatchGameSession& session, const engine::List<ItemPtr>& rewards) {
    CachedBoosts.clear();
    for (const ItemPtr& reward : rewards) {
        if (const auto* const moves = dynamic_cast<const ExtraMovesItem*>(reward.get())) {
            session.SetMoves(session.Moves() + moves->Amount());
        } else if (const auto boost = BoostOf(*reward)) {
            const int count = dynamic_cast<const ItemAmount&>(*reward).Amount();
            CachedBoosts.insert(CachedBoosts.end(), static_cast<std::size_t>(std::max(count, 0)), *boost);
        }
    }
}

}  // namespace inventory
