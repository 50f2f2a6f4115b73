#pragma once

namespace rewards {
class InventoryItemSpriteAtlas;
}

namespace events {
class Shard;
}
namespace world {
struct WorldSceneServices;
}

namespace world_ui {

class ShardInventoryUIElement;

// Fills the tile of a stack of shards: a bar while it is short, a button when it is whole, a tick for a figure that the player has.
struct ShardInventoryUIElementInitialiser {
    static void Initialise(ShardInventoryUIElement& tile, const events::Shard& shard, const rewards::InventoryItemSpriteAtlas& atlas,
                           const world::WorldSceneServices& services, bool isLocked);
    static void InitialiseTimedInventoryItem(ShardInventoryUIElement& tile, int seconds, const world::WorldSceneServices& services);
    // Prepares the tile's ceremony for the item that the player gets for so many full sets of shards.
    static void InitialiseRewardCollectedCeremony(ShardInventoryUIElement& tile, const events::Shard& shard,
                                                  const world::WorldSceneServices& services, int quantity);
};

}  // namespace world_ui
