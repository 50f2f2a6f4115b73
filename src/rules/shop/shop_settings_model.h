#pragma once

#include "rules/shop/shop_items.h"
#include "services/settings/game_settings_data_model.h"

namespace shop {

// The shop's first page for one kind of player.
struct CuratedShopConfigurationSegment {
    std::string name;
    framework::PrerequisiteCollection prerequisites;
    engine::List<std::string> packIDs;  // a pack with a "*" in front is left out while a sale is shown

    void Describe(engine::Fields& f);
};

struct CuratedShopConfiguration {
    int maxSales = 0;
    engine::List<CuratedShopConfigurationSegment> segments;  // the first whose conditions are met counts

    void Describe(engine::Fields& f);
};

// What the shop sells.
class ShopSettingsModel : public settings::GameSettingsDataModel {
public:
    engine::List<Bundle> bundles;
    engine::List<ShopItem> packs;
    CuratedShopConfiguration curatedShopConfiguration;

    // Everything that is sold: the bundles, then the packs.
    engine::List<ShopItemPtr> GetAllShopItems() const;

    std::string_view GetTargetTypeAndVersion() const override { return "kq.shop-settings-model.v2"; }
    void OnPostDeserialisation() override;
    std::vector<settings::EntryList> IndependentEntries() const override { return {{"bundles", "packID"}, {"packs", "packID"}}; }
    void Describe(engine::Fields& f) override;
};

}  // namespace shop
