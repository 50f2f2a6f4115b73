/*
 * Builds the item lists for the curated and the full shop page and sorts items into view masks.
 * The full page starts from all available items, the curated one from the packs of a segment that
 * fits the player. InsertOffers then works sales and play-on bundles into either list at the
 * places their view data gives.
 */
#include "game/shop/screens/shop_pages.h"

#include "game/framework/shop_scene_services.h"
#include "rules/inventory/play_on_service.h"
#include "rules/shop/sales_service.h"
#include "rules/shop/shop_service.h"

namespace shop {

namespace {

enum class Page { Curated, Full };

// A sale's bundle or one for playing on, with its place on a page.
struct PlacedOffer {
    ShopItemPtr item;
    int order = 0;
};

template <class Item, class ViewData>
void AddIfVisible(engine::List<PlacedOffer>& offers, const Item& item, const ViewData& view, Page page) {
    if (page == Page::Curated ? view.VisibleInCuratedShop : view.VisibleInFullShop)
        offers.Add({std::make_shared<Item>(item), page == Page::Curated ? view.OrderInCuratedShop : view.OrderInFullShop});
}

engine::List<PlacedOffer> SalesOn(Page page, const shop::SalesService& sales) {
    engine::List<PlacedOffer> offers;
    for (const std::string& id : sales.GetActiveSaleIds()) {
        if (const auto data = sales.TryGetSaleItemDataForActiveSegment(id))
            AddIfVisible(offers, data->SaleBundle, data->SaleItemViewData, page);
    }
    return offers;
}

void InsertOffers(engine::List<ShopItemPtr>& items, Page page, int allowance, const IShopSceneServices& services) {
    engine::List<PlacedOffer> offers = SalesOn(page, *services.salesService);
    for (const inventory::PlayOnItem& playOn : services.playOnService->GetPlayOnItems())
        AddIfVisible(offers, playOn.PlayOnBundle, playOn.PlayOnItemViewData, page);
    // Sales stand before play-on bundles in the list, so they use up the allowance first. An
    // allowance of 0 inserts nothing.
    for (const PlacedOffer& offer : offers) {
        if (allowance-- <= 0) return;
        // A place counts in the list as it has grown so far, earlier offers included. The clamp
        // puts order 10 at the end of a list of 4, and order -1 at the front.
        items.insert(items.begin() + std::clamp(offer.order, 0, items.Count()), offer.item);
    }
}

}  // namespace

ShopItemViewMaskEnum GetMaskFromShopItem(const ShopItem& item) {
    // Bundle is tested after the three narrower types, so an item that is both gets the narrower
    // mask. What matches none counts as a coin pack.
    if (dynamic_cast<const StarterBundle*>(&item)) return ShopItemViewMaskEnum::StarterBundle;
    if (dynamic_cast<const SaleBundle*>(&item)) return ShopItemViewMaskEnum::Sales;
    if (dynamic_cast<const inventory::PlayOnBundle*>(&item)) return ShopItemViewMaskEnum::PlayOnBundles;
    return dynamic_cast<const Bundle*>(&item) ? ShopItemViewMaskEnum::Bundles : ShopItemViewMaskEnum::CoinPacks;
}

engine::List<ShopItemPtr> GetCuratedShopItems(const IShopSceneServices& services) {
    const ShopService& shop = *services.shopService;
    const CuratedShopConfiguration& configuration = shop.GetShopSettingsModel().curatedShopConfiguration;
    // The first segment whose prerequisites are met wins, so their order in the configuration
    // matters.
    const auto segment =
        std::ranges::find_if(configuration.segments, [&](const auto& one) { return shop.ArePrerequisitesMet(one.prerequisites); });

    engine::List<ShopItemPtr> items;
    if (segment != configuration.segments.end()) {
        const engine::List<ShopItemPtr> available = shop.GetAllAvailableShopItems();
        const bool isSaleVisible = !SalesOn(Page::Curated, *services.salesService).empty();
        for (std::string_view id : segment->packIDs) {
            // With a sale visible on this page "*PackA" is left out; otherwise the star is cut off
            // and "PackA" is looked up.
            const bool givesWayToSales = id.starts_with('*');
            if (givesWayToSales && isSaleVisible) continue;
            if (givesWayToSales) id.remove_prefix(1);
            const auto item = std::ranges::find_if(available, [&](const ShopItemPtr& one) { return one->packID == id; });
            if (item != available.end()) items.Add(*item);
        }
    }
    // Runs even when no segment fits, and the page then holds offers alone.
    InsertOffers(items, Page::Curated, configuration.maxSales, services);
    return items;
}

engine::List<ShopItemPtr> GetFullShopItems(const IShopSceneServices& services) {
    engine::List<ShopItemPtr> items = services.shopService->GetAllAvailableShopItems();
    // The full page sets no practical limit to its offers.
    InsertOffers(items, Page::Full, std::numeric_limits<int>::max(), services);
    return items;
}

}  // namespace shop
