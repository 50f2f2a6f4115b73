#pragma once

#include "rules/account/game_account_provider.h"
#include "rules/inventory/play_on_settings.h"

namespace config {
class GameConfigurationService;
}

namespace match3 {
class IMatchGameSession;
}

namespace shop {
class GameAdService;
class ShopService;
}  // namespace shop

namespace inventory {

// Lets the player go on when the moves are used up: for coins or an advert there are more moves, and boosts with them.
class PlayOnService : public engine::Living, public framework::IService {
public:
    PlayOnService(account::GameAccountProvider& gameAccountService, shop::GameAdService& gameAdService,
                  const config::GameConfigurationService& configuration, const shop::ShopService& shop,
                  const PlayOnTransactionSettingsProvider& settings)
        : m_gameAccountService(gameAccountService),
          m_gameAdService(gameAdService),
          m_gameConfigurationService(configuration),
          m_shopService(shop),
          m_transactionSettingsProvider(settings) {}

    const PlayOnServiceSettings& Settings() const { return m_transactionSettingsProvider.GetSettings(); }
    account::InventoryItem GetPurchaseCost() const { return m_transactionSettingsProvider.GetPlayOnCost(NumPlayOnsPurchased()); }
    engine::List<ItemPtr> GetPlayOnRewards() const;
    // Takes the coins and lets the player go on with these rewards. When they can't pay, it is false, and nothing happens. The caller saves
    // the account.
    bool TryPurchase(match3::IMatchGameSession& session, const engine::List<ItemPtr>& rewards);

    bool IsPlayOnWithAdFeatureActiveAndAdReady() const {
        return IsPlayOnWithAdFeatureActive() && ArePlayOnWithAdFeaturePrerequisitesMet() && IsAdReady();
    }
    engine::List<ItemPtr> GetPlayOnWithAdRewards() const;

    // The offers for money that this store has, and whose conditions the player meets.
    engine::List<PlayOnItem> GetPlayOnItems() const;
    // Finds an offer, whether or not it can be had now.
    engine::Maybe<const PlayOnItem> TryGetPlayOnItem(std::string_view packID) const;

    // Grants what playing on brings: moves are added at once; boosts take the place of those that wait.
    void HandleRewards(match3::IMatchGameSession& session, const engine::List<ItemPtr>& rewards);
    // Boosts that came with a purchase and wait for their place on the board.
    engine::List<account::PreGameBoostType> CachedBoosts;

private:
    bool IsPlayOnWithAdFeatureActive() const;
    bool ArePlayOnWithAdFeaturePrerequisitesMet() const;
    bool IsAdReady() const;
    int NumPlayOnsPurchased() const;

    account::GameAccountProvider& m_gameAccountService;
    shop::GameAdService& m_gameAdService;
    const config::GameConfigurationService& m_gameConfigurationService;
    const shop::ShopService& m_shopService;
    const PlayOnTransactionSettingsProvider& m_transactionSettingsProvider;
};

}  // namespace inventory
