#include "game/world/property/property_popup_mono.h"

#include "kit/framework/conditions/prerequisite.h"
#include "rules/account/rewards/inventory_items.h"

namespace world {
namespace {

using enum framework::WorldHUDTypes;

// Boosts land on the level's button, which stands beside the dice.
framework::WorldHUDTypes CounterOf(const inventory::ItemBase& reward) {
    const auto* const item = dynamic_cast<const account::IInventoryItem*>(&reward);
    switch (item ? item->InventoryType() : account::InventoryTypeEnum::Dice) {
        case account::InventoryTypeEnum::Money: return Currency;
        case account::InventoryTypeEnum::Lives: return Lives;
        case account::InventoryTypeEnum::Shard: return BottomBar;
        default: return DiceAndRollButtons;
    }
}

}  // namespace

void FMWorldVariant::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("Prerequisites", m_prerequisites);
}

WorldHUDBids ShowCountersOf(const engine::List<inventory::ItemPtr>& rewards) {
    constexpr int k_bid = 5;
    WorldHUDBids bids;
    for (const framework::WorldHUDTypes counter : {Currency, Lives, BottomBar, DiceAndRollButtons}) {
        if (std::ranges::any_of(rewards, [&](const auto& reward) { return CounterOf(*reward) == counter; }))
            bids.Add({counter, k_bid, true});
    }
    return bids;
}

}  // namespace world
