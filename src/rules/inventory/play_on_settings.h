#pragma once

#include "kit/framework/services/service.h"
#include "rules/inventory/transaction_settings.h"
#include "rules/shop/shop_items.h"
#include "services/settings/overrideable_settings_provider.h"

namespace inventory {

// Where the shop's pages show a play-on offer.
struct PlayOnItemViewData {
    int DiscountPercentage = 0;
    bool VisibleInCuratedShop = false;
    int OrderInCuratedShop = 0;
    bool VisibleInFullShop = false;
    int OrderInFullShop = 0;

    void Describe(engine::Fields& f);
};

struct PlayOnBundle : shop::Bundle {};

// What is offered for money to a player who has run out of moves.
struct PlayOnItem {
    inventory::PlayOnBundle PlayOnBundle;
    framework::PrerequisiteCollection Prerequisites;
    inventory::PlayOnItemViewData PlayOnItemViewData;

    void Describe(engine::Fields& f);
};

// The boost that a reward of playing on puts into the level; none for one that is no such boost.
std::optional<account::PreGameBoostType> BoostOf(const ItemBase& reward);

struct PlayOnServiceSettings {
    using RewardSets = engine::List<engine::List<ItemPtr>>;

    // What playing on costs for the first time in a level, the second, and so on; the last entry also counts for all that follow.
    engine::List<inventory::TransactionSettings> TransactionSettings;
    // What an advert brings, entry by entry as above. The second list is for players with the second version of the offer.
    RewardSets PlayOnWithAdRewards, PlayOnWithAdV2Rewards;
    framework::PrerequisiteCollection PlayOnWithAdPrerequisites;
    // Whoever has begun the level more often than this gets more moves, up to a maximum; never fewer than are sold to all.
    int LevelEasingLevelAttemptsTrigger = 0;
    int LevelEasingNumBaseMoves = 0;
    int LevelEasingNumMovesPerLevelAttempt = 0;
    int MaxNumMoves = 0;
    engine::List<PlayOnItem> PlayOnItems;

    void Check() const;

protected:
    // Describes the settings that the app's asset and the remote model have in common.
    void DescribeCommon(engine::Fields& f);
};

class PlayOnServiceSettingsSO : public engine::Asset, public PlayOnServiceSettings {
public:
    void Describe(engine::Fields& f) override;
};

class PlayOnSettingsDataModel : public settings::GameSettingsDataModel, public PlayOnServiceSettings {
public:
    std::string_view GetTargetTypeAndVersion() const override { return "kq.playon-settings-model.v1"; }
    // Throws for a step without a price.
    void OnPostDeserialisation() override;
    void Describe(engine::Fields& f) override;

private:
    engine::List<JsonTransactionSettings> m_jsonTransactionSettings;
    engine::List<engine::List<account::JsonInventoryItem>> m_jsonPlayOnWithAdRewards, m_jsonPlayOnWithAdV2Rewards;
};

// Knows what playing on costs and gives. All of it throws for settings without any step.
class PlayOnTransactionSettingsProvider
    : public settings::OverrideableSettingsProvider<PlayOnServiceSettings, PlayOnServiceSettingsSO, PlayOnSettingsDataModel>,
      public framework::IService {
public:
    using OverrideableSettingsProvider::OverrideableSettingsProvider;

    account::InventoryItem GetPlayOnCost(int numPlayOnsPurchased) const;
    engine::List<ItemPtr> GetRewards(int numPlayOnsPurchased, int numLevelAttempts) const;
    // All bundles, on offer or not.
    engine::List<shop::ShopItemPtr> GetAllPlayOnBundles() const;
    // Advert rewards always come from the asset.
    engine::List<ItemPtr> GetAdRewards(int numPlayOnsPurchased, std::optional<int> playOnWithAdVersion) const;
};

}  // namespace inventory
