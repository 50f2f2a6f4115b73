#pragma once

#include "rules/shop/shop_items.h"

namespace shop {

struct IShopSceneServices;

// The kinds of item that a screen shows, as flags.
enum class ShopItemViewMaskEnum { None = 0, CoinPacks = 1, Bundles = 2, Sales = 4, StarterBundle = 8, PlayOnBundles = 16, All = 31 };

ShopItemViewMaskEnum GetMaskFromShopItem(const ShopItem& item);

// The items of the short first page, picked for this kind of player, with a few of the offers that run.
engine::List<ShopItemPtr> GetCuratedShopItems(const IShopSceneServices& services);
// All items that can be had now. An offer whose place lies beyond the end comes last.
engine::List<ShopItemPtr> GetFullShopItems(const IShopSceneServices& services);

}  // namespace shop
