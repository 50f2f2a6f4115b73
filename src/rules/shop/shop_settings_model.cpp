#include "rules/shop/shop_settings_model.h"

#include "engine/data/fields.h"

namespace shop {

void CuratedShopConfigurationSegment::Describe(engine::Fields& f) { f("name", name)("prerequisites", prerequisites)("packIDs", packIDs); }

void CuratedShopConfiguration::Describe(engine::Fields& f) { f("maxSales", maxSales)("segments", segments); }

engine::List<ShopItemPtr> ShopSettingsModel::GetAllShopItems() const {
    engine::List<ShopItemPtr> items;
    for (const Bundle& bundle : bundles) items.Add(std::make_shared<Bundle>(bundle));
    for (const ShopItem& pack : packs) items.Add(std::make_shared<ShopItem>(pack));
    return items;
}

// Drops items that the game can't grant, as settings may come from the studio.
void ShopSettingsModel::OnPostDeserialisation() {
    const auto isLost = [](const ShopItem& item) { return !item.CanBeGranted(); };
    std::erase_if(bundles, isLost);
    std::erase_if(packs, isLost);
}

void ShopSettingsModel::Describe(engine::Fields& f) {
    GameSettingsDataModel::Describe(f);
    f("bundles", bundles)("packs", packs)("curatedShopConfiguration", curatedShopConfiguration);
}

}  // namespace shop
