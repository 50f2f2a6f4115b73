/*
 * Turns a stack of shards and the state of the account into calls on a tile. Initialise picks the
 * icon and background by kind of shard, then works out whether the item is owned or claimable and
 * sets tick, bar and buttons from that. It keeps nothing between calls and sets each of these
 * parts anew, so it can be run again on the same tile whenever the count changes.
 */
#include "game/world_ui/shards/shard_inventory_ui_element_initialiser.h"

#include <fmt/format.h>

#include "game/framework/world_scene_services.h"
#include "game/rewards/ceremonies/reward_collected_mono.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/world_ui/shards/shard_inventory_ui_element.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/shards/shard_system_service.h"

namespace world_ui {
namespace {

// A missing sprite is passed on as null, which leaves the tile without an icon but with its
// background.
void ShowTokenOnTile(ShardInventoryUIElement& tile, const events::Shard& shard, const rewards::InventoryItemSpriteAtlas& atlas) {
    tile.SetConsumableIconImage(atlas.TryGetSprite(shard.ItemName()));
    shard.Themed() ? tile.SetSeasonalBackgroundImageVisible() : tile.SetCommonBackgroundImageVisible();
}

// Shows on the tile what its shards make: an outline until they are complete, then the item itself.
void ShowBlueprintOnTile(ShardInventoryUIElement& tile, const events::Shard& shard, const rewards::InventoryItemSpriteAtlas& atlas,
                         const world::WorldSceneServices& services) {
    // The choice follows CanClaim at this moment, so a tile changes from outline to item only when
    // it is initialised again.
    const std::string key = services.shardsService->CanClaim(shard.Key()) ? events::ShardSpriteKey::GetSpriteKey(shard)
                                                                          : events::ShardSpriteKey::GetBlueprintSpriteKey(shard);
    const auto sprite = atlas.TryGetSprite(key);
    if (!sprite) foundation::LogUtils::WarningLog("Couldn't find sprite for shard: " + key);
    if (events::TimedInventoryItemShard::IsTimedInventoryItem(shard)) {
        // The order matters: this call hides the icon's image, and SetTimedInventoryIconImage then
        // shows it with the sprite. For these items the key's Value is the duration in seconds.
        ShardInventoryUIElementInitialiser::InitialiseTimedInventoryItem(tile, shard.Key().Value, services);
        tile.SetTimedInventoryIconImage(sprite);
    } else {
        tile.SetInventoryIconImage(sprite);
    }
    tile.SetBlueprintBackgroundImageVisible();
}

}  // namespace

void ShardInventoryUIElementInitialiser::Initialise(ShardInventoryUIElement& tile, const events::Shard& shard,
                                                    const rewards::InventoryItemSpriteAtlas& atlas,
                                                    const world::WorldSceneServices& services, bool isLocked) {
    const bool isToken = shard.ShardType() == events::ShardTypeEnum::Consumable;
    tile.SetLockedView(isLocked);
    // The tile may have shown a timed item before. Only the branch for timed items turns this
    // element on again.
    if (tile.RewardUIElement) tile.RewardUIElement->SetVisibility(false);
    isToken ? ShowTokenOnTile(tile, shard, atlas) : ShowBlueprintOnTile(tile, shard, atlas, services);

    // Ownership counts for tokens alone. Other items can be won again and again, so they never get
    // the tick.
    const bool isOwned = isToken && services.accountService->Account().PlayerToken().HasPlayerToken(shard.ItemName());
    const bool isClaimable = !isOwned && services.shardsService->CanClaim(shard.Key());
    const int requirement = services.shardsService->GetCountRequirement(shard.Key());
    tile.SetTickVisibility(isOwned);
    tile.SetSlider(shard.Count(), requirement);
    // The bar shows progress towards a set, so it gives way to the tick, the lock or the claim
    // button.
    tile.SetSliderVisibility(!isOwned && !isLocked && !isClaimable);
    tile.SetClaimButtonVisibility(isClaimable);
    // Must follow SetClaimButtonVisibility, which enables the info button whenever there is
    // nothing to claim. An owned token would otherwise keep a working info button.
    tile.SetInfoButtonInteractibility(!isOwned && !isClaimable);

    // Whole sets only: 25 shards at 10 a set give 2 and the text ends in "x2", while 10 to 19 give
    // 1 and no number. A requirement of 0 counts as no sets and avoids a division by zero.
    const int sets = requirement > 0 ? shard.Count() / requirement : 0;
    const std::string claim = services.localisationService->GetLocalisedTextFromKey("Prompt[Reward_Claim]");
    tile.SetClaimButtonText(sets > 1 ? fmt::format("{} x{}", claim, sets) : claim);
}

void ShardInventoryUIElementInitialiser::InitialiseTimedInventoryItem(ShardInventoryUIElement& tile, int seconds,
                                                                      const world::WorldSceneServices& services) {
    if (!tile.RewardUIElement) return;
    rewards::RewardUIElementMono& icon = *tile.RewardUIElement;
    icon.SetImageVisibility(false);
    icon.SetIsInfinite(true);
    icon.SetInfiniteStyleVisibility(true, /*isCentred*/ true);
    icon.SetTimerLabel(services.localisationService->LocaliseTimeSpan(engine::TimeSpan::Seconds(seconds),
                                                                      presentation::GameLocalisationService::GameTimeFormatType::Default));
    icon.SetGreenRibbonVisibility(true);
    icon.SetVisibility(true);
}

// The count of the given shard is ignored. The reward is converted from a stack of exactly the
// claimed size, so 2 sets at 10 shards each become 20. If no item comes out, the ceremony is left
// as it was.
void ShardInventoryUIElementInitialiser::InitialiseRewardCollectedCeremony(ShardInventoryUIElement& tile, const events::Shard& shard,
                                                                           const world::WorldSceneServices& services, int quantity) {
    const account::ShardSystemService& shards = *services.shardsService;
    const events::Shard claimed(shard.ShardType(), shard.Key(), quantity * shards.GetCountRequirement(shard.Key()));
    const inventory::ItemPtr item = shards.ShardToRewardItemConverter().ConvertToRewardableItem(claimed);
    if (item && tile.RewardCollectedCeremony) tile.RewardCollectedCeremony->Init(item);
}

}  // namespace world_ui
