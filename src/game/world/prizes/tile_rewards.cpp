#include "game/world/prizes/tile_rewards.h"

#include "engine/app/engine.h"
#include "engine/scene/stage.h"
#include "game/hud/world_hud.h"
#include "game/rewards/ceremonies/reward_collection_ceremony.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "game/rewards/streams/inventory_stream_service.h"
#include "kit/foundation/scene/routine_utils.h"
#include "rules/account/game_account_service.h"

namespace world {

namespace {

using enum framework::WorldHUDTypes;

// The part of the HUD on which a reward lands. Boosts land on the level's button, which stands beside the dice.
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

RewardIcon DrawRewardIcon(const inventory::ItemPtr& reward, rewards::RewardUIElementMono& element,
                          const rewards::InventoryItemSpriteAtlas& atlas, RewardTimeFormat timeFormat) {
    return rewards::RewardUIElementFactory::CreateView(reward, element, atlas.GetSpriteForItem(reward.get()), timeFormat);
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

engine::Routine FlyTileRewards(WorldSceneServices& services, TileRewardFlight flight) {
    if (flight.rewards.empty()) co_return;
    // greys out the buttons for playing, which may appear together with the counters
    services.worldHUDService->View().RestPlayButtons();
    const auto counters = services.sharedUIService->AddBids(ShowCountersOf(flight.rewards));
    do {
        co_yield engine::k_nextFrame;
    } while (services.sharedUI->View().IsPlaying());

    rewards::RewardCollectionCeremony ceremony(*services.accountService, *services.inventoryStreamService, flight.deferredInventoryContext);
    if (flight.onLanded) ceremony.OnReachedDestination.Add(*flight.onLanded);
    co_yield ceremony.Play(flight.startPositions, flight.rewards, flight.settings.get());
    services.accountService->Account().DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(flight.deferredInventoryContext);
    services.sharedUIService->RemoveBids(counters);
}

}  // namespace world
