#pragma once

#include <string>

#include "kit/framework/conditions/prerequisite.h"
#include "services/inventory/items.h"

namespace foundation {
enum class StoreVendor;
}

namespace shop {

// One thing that an item of the shop grants.
struct ShopItemPayout {
    std::string currency;  // the name of an inventory type
    int quantity = 0;      // seconds when it is timed
    bool timed = false;

    // An error for an unknown currency.
    inventory::ItemPtr ToItemBase() const;
    void Describe(engine::Fields& f);
};

// Something that is sold for money.
struct ShopItem {
    std::string packID;
    std::string productID_IOS, productID_GP, productID_ZENDRY;
    std::string packType;  // "CoinPack", "Bundle" or "SaleBundle"
    std::string mainPayoutPrefab;
    std::string style;
    framework::PrerequisiteCollection prerequisites;
    engine::List<ShopItemPayout> payouts;  // the coins first

    // As that store knows it.
    const std::string& ProductID(foundation::StoreVendor vendor) const;
    engine::Maybe<const ShopItemPayout> FirstPayout() const { return payouts.empty() ? nullptr : &payouts.front(); }

    void Describe(engine::Fields& f);
};

struct Bundle : ShopItem {
    std::string bundleTitleKey;
    std::string marqueeKey;  // empty for most

    void Describe(engine::Fields& f);
};

struct SaleBundle : Bundle {
    std::string discountPercentageText;

    void Describe(engine::Fields& f);
};

}  // namespace shop
