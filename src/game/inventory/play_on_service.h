#pragma once

#include "game/account/game_account_provider.h"
#include "game/inventory/purchase_settings.h"
#include "kit/framework/conditions/prerequisite.h"

namespace config {
class GameConfigurationService;
}
namespace conditions {
class PrerequisitePackageProviderService;
}

namespace match3 {
class IMatchGameSession;
}

namespace shop {
class GameAdService;
}

namespace inventory {

// More moves for the level that is played.
class ExtraMovesItem : public ItemAmount {
public:
    explicit ExtraMovesItem(int amount = 0) : ItemAmount(amount) {}
    std::string ItemName() const override { return "ExtraMoves"; }
};

class PlayOnServiceSettingsSO : public engine::Asset {
public:
    // For the first time in a level, the second, and so on; the last one also for all that follow.
    engine::List<inventory::TransactionSettings> TransactionSettings;
    // The same for an advert. The second list is for players with the second version of the offer.
    engine::List<engine::List<ItemPtr>> PlayOnWithAdRewards, PlayOnWithAdV2Rewards;
    framework::PrerequisiteCollection PlayOnWithAdPrerequisites;
    // Whoever has begun the level more often than that gets more moves, up to a maximum.
    int LevelEasingLevelAttemptsTrigger = 0;
    int LevelEasingNumBaseMoves = 0;
    int LevelEasingNumMovesPerLevelAttempt = 0;
    int MaxNumMoves = 0;

    void Describe(engine::Fields& f) override;
};

// Lets the player go on when the moves are used up: for coins or an advert there are more moves, and boosts with them.
class PlayOnService : public engine::Living, public framework::IService {
public:
    PlayOnService(account::GameAccountProvider& gameAccountService, const shop::GameAdService& gameAdService,
                  const config::GameConfigurationService& configuration, conditions::PrerequisitePackageProviderService& prerequisites,
                  std::shared_ptr<const PlayOnServiceSettingsSO> settings)
        : m_gameAccountService(gameAccountService),
          m_gameAdService(gameAdService),
          m_gameConfigurationService(configuration),
          m_prerequisitePackageProviderService(prerequisites),
          m_settings(std::move(settings)) {}

    const PlayOnServiceSettingsSO& Settings() const { return *m_settings; }
    const account::InventoryItem& GetPurchaseCost() const { return Offer().Cost; }
    engine::List<ItemPtr> GetPlayOnRewards() const;
    // False, and nothing happens, when the player can't pay. The caller saves the account.
    bool TryPurchase(match3::IMatchGameSession& session);

    bool IsPlayOnWithAdFeatureActiveAndAdReady() const {
        return IsPlayOnWithAdFeatureActive() && ArePlayOnWithAdFeaturePrerequisitesMet() && IsAdReady();
    }
    const engine::List<ItemPtr>& GetPlayOnWithAdRewards() const;
    // The player has seen it to its end.
    void HandlePlayOnAdWatched(match3::IMatchGameSession& session) { HandleRewards(session, GetPlayOnWithAdRewards()); }

    // Came with a purchase and wait for their place on the board.
    engine::List<account::PreGameBoostType> CachedBoosts;

private:
    bool IsPlayOnWithAdFeatureActive() const;
    bool ArePlayOnWithAdFeaturePrerequisitesMet() const;
    bool IsAdReady() const;
    int NumPlayOnsPurchased() const;
    const TransactionSettings& Offer() const;
    int EasedMoves(int moves) const;
    void HandleRewards(match3::IMatchGameSession& session, const engine::List<ItemPtr>& rewards);

    account::GameAccountProvider& m_gameAccountService;
    const shop::GameAdService& m_gameAdService;
    const config::GameConfigurationService& m_gameConfigurationService;
    conditions::PrerequisitePackageProviderService& m_prerequisitePackageProviderService;
    const std::shared_ptr<const PlayOnServiceSettingsSO> m_settings;
};

}  // namespace inventory
