#include "game/world/prizes/tile_rewards.h"

#include "engine/app/engine.h"
#include "engine/scene/stage.h"
#include "game/account/rewards/reward_collection_ceremony.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "game/rewards/streams/inventory_stream_service.h"
#include "game/world/property/property_popup_mono.h"
#include "kit/foundation/scene/routine_utils.h"
#include "rules/account/game_account_service.h"

namespace world {

RewardIcon DrawRewardIcon(const inventory::ItemPtr& reward, rewards::RewardUIElementMono& element,
                          const rewards::InventoryItemSpriteAtlas& atlas, RewardTimeFormat timeFormat) {
    return rewards::RewardUIElementFactory::CreateView(reward, element, atlas.GetSpriteForItem(reward.get()), timeFormat);
}

engine::Routine FlyTileRewards(WorldSceneServices& services, TileRewardFlight flight) {
    if (flight.rewards.empty()) co_return;
    const auto counters = services.sharedUIService->AddBids(ShowCountersOf(flight.rewards));
    do {
        co_yield engine::k_nextFrame;
    } while (services.sharedUI->View().IsPlaying());

    account::RewardCollectionCeremony ceremony(*services.accountService, *services.inventoryStreamService, flight.deferredInventoryContext);
    if (flight.onLanded) ceremony.OnReachedDestination.Add(*flight.onLanded);
    co_yield ceremony.Play(flight.startPositions, flight.rewards, flight.settings.get());
    services.accountService->Account().DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(flight.deferredInventoryContext);
    services.sharedUIService->RemoveBids(counters);
}

}  // namespace world
