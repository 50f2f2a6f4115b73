#pragma once

#include "game/inventory/purchase_settings.h"
#include "game/shop/shop_items.h"

namespace inventory {

struct PlayOnItemViewData {
    int DiscountPercentage = 0;
    bool VisibleInCuratedShop = false;
    int OrderInCuratedShop = 0;
    bool VisibleInFullShop = false;
    int OrderInFullShop = 0;

    void Describe(engine::Fields& f);
};

// A bundle that is offered for money when the moves are used up.
struct PlayOnItem {
    shop::Bundle PlayOnBundle;
    framework::PrerequisiteCollection Prerequisites;
    inventory::PlayOnItemViewData PlayOnItemViewData;

    void Describe(engine::Fields& f);
};

// What playing on costs and brings.
struct PlayOnServiceSettings {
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

    engine::List<PlayOnItem> PlayOnItems;

    // All but the offers, which have two forms.
    void DescribeSettings(engine::Fields& f);
};

class PlayOnServiceSettingsSO : public engine::Asset, public PlayOnServiceSettings {
public:
    void Describe(engine::Fields& f) override;
};

class PlayOnSettingsDataModel : public settings::GameSettingsDataModel, public PlayOnServiceSettings {
public:
    engine::List<inventory::JsonTransactionSettings> JsonTransactionSettings;
    engine::List<engine::List<JsonItemAmount>> JsonPlayOnWithAdRewards, JsonPlayOnWithAdV2Rewards;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.playon-settings-model.v1"; }
    void OnPostDeserialisation() override;
    void Describe(engine::Fields& f) override;
};

using PlayOnTransactionSettingsProvider =
    settings::OverrideableSettingsProvider<PlayOnServiceSettings, PlayOnServiceSettingsSO, PlayOnSettingsDataModel>;

}  // namespace inventory
