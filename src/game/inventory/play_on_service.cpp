#include "game/inventory/play_on_service.h"

#include "engine/base/enum_names.h"
#include "game/account/game_account.h"
#include "game/conditions/prerequisite_package_provider_service.h"
#include "game/config/game_configuration_service.h"
#include "game/shop/game_ad_service.h"
#include "match3/core/session/session.h"

namespace inventory {

using account::PreGameBoostType;
using Statistic = account::CurrentMatchGameLevelStatsEnum;

// The one for so many purchases; the last one goes on for ever.
template <class Offer>
static const Offer& OfferAfter(int purchases, const engine::List<Offer>& offers) {
    return offers[std::min(static_cast<std::size_t>(purchases), offers.size() - 1)];
}

int PlayOnService::NumPlayOnsPurchased() const {
    return m_gameAccountService.Account().CurrentMatchLevelStatsCounter().GetStat(Statistic::NumPlayOnsPurchased);
}

const TransactionSettings& PlayOnService::Offer() const { return OfferAfter(NumPlayOnsPurchased(), Settings().TransactionSettings); }

bool PlayOnService::IsPlayOnWithAdFeatureActive() const {
    return m_gameConfigurationService.TryGetValue(config::GameConfigurationBoolEnum::PlayOnWithAdFeatureAvailable).value_or(true);
}

bool PlayOnService::ArePlayOnWithAdFeaturePrerequisitesMet() const {
    return Settings().PlayOnWithAdPrerequisites.CheckPrerequisites(m_prerequisitePackageProviderService.DefaultPackage());
}

bool PlayOnService::IsAdReady() const { return m_gameAdService.IsPlacementReady(shop::AdPlacements::PlayOn); }

const engine::List<ItemPtr>& PlayOnService::GetPlayOnWithAdRewards() const {
    const bool isV2 = m_gameConfigurationService.TryGetValue(config::GameConfigurationIntEnum::PlayOnWithAdVersion) == 2;
    return OfferAfter(NumPlayOnsPurchased(), isV2 ? Settings().PlayOnWithAdV2Rewards : Settings().PlayOnWithAdRewards);
}

int PlayOnService::EasedMoves(int moves) const {
    const int attempts = m_gameAccountService.Account().CurrentMatchLevelStatsCounter().GetStat(Statistic::NumLevelAttempts);
    const int further = attempts - Settings().LevelEasingLevelAttemptsTrigger;
    if (further <= 0) return moves;
    return std::min(Settings().LevelEasingNumBaseMoves + Settings().LevelEasingNumMovesPerLevelAttempt * further, Settings().MaxNumMoves);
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
    account::GameAccount& account = m_gameAccountService.Account();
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
