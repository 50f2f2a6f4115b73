#include "game/shop/shop_items.h"

#include "engine/data/fields.h"
#include "game/account/rewards/inventory_items.h"
#include "kit/foundation/build/build_data.h"

namespace shop {

inventory::ItemPtr ShopItemPayout::ToItemBase() const {
    const account::InventoryTypeEnum type = account::InventoryUtils::GetTypeEnumForString(currency);
    if (timed && type != account::InventoryTypeEnum::SweepStakeCurrency)
        return std::make_shared<account::TimedInventoryItem>(type, quantity);
    return std::make_shared<account::InventoryItem>(type, quantity);
}

void ShopItemPayout::Describe(engine::Fields& f) { f("currency", currency)("quantity", quantity)("timed", timed); }

const std::string& ShopItem::ProductID(foundation::StoreVendor vendor) const {
    if (vendor == foundation::StoreVendor::GooglePlay) return productID_GP;
    return vendor == foundation::StoreVendor::BrowserZENDRY ? productID_ZENDRY : productID_IOS;
}

void ShopItem::Describe(engine::Fields& f) {
    f("packID", packID)("productID_IOS", productID_IOS)("productID_GP", productID_GP)("productID_ZENDRY", productID_ZENDRY);
    f("packType", packType)("mainPayoutPrefab", mainPayoutPrefab)("style", style)("prerequisites", prerequisites)("payouts", payouts);
}

void Bundle::Describe(engine::Fields& f) {
    ShopItem::Describe(f);
    f("bundleTitleKey", bundleTitleKey)("marqueeKey", marqueeKey);
}

void SaleBundle::Describe(engine::Fields& f) {
    Bundle::Describe(f);
    f("discountPercentageText", discountPercentageText);
}

}  // namespace shop
