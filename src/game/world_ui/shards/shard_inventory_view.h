#pragma once

#include "game/hud/tab_page.h"
#include "rules/events/shard.h"

namespace rewards {
class InventoryItemSpriteAtlas;
}

namespace engine {
class Button;
class GridLayout;
class ScrollView;
class Template;
}  // namespace engine

namespace world_ui {

class ShardInventoryUIElement;

// The tabs of the inventory: all shards, and one for each type.
enum class ShardInventoryTab { All = -1, Consumable, InventoryItem };

// What a tile tells the inventory.
class ShardInteractionFlowMessage : public framework::StringFlowMessage {
public:
    static constexpr const char* k_shardClaimMessage = "shardClaimMesg";
    static constexpr const char* k_shardInfoRequestMessage = "shardInfoMesg";
    static constexpr const char* k_shardLockedMessage = "shardLockedMesg";

    ShardInteractionFlowMessage(events::ShardKey shardKey, std::string message)
        : StringFlowMessage(std::move(message)), ShardKey(std::move(shardKey)) {}

    const events::ShardKey ShardKey;
};

class FMShardInventory : public world::FMArbitratedWorldPopup {
public:
    struct TabButton {
        engine::Ref<framework::FIButton> Button;
        engine::Ref<engine::SceneObject> Selected, Deselected;

        void Describe(engine::Fields& f);
    };

    engine::Shared<engine::Template> ShardInventoryElement;
    engine::Ref<engine::SceneObject> ShardInventoryContainer;
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;
    engine::Ref<presentation::AnimationFSMMono> LockedTileToolTipAnimMono;

    void FocusTab(ShardInventoryTab tab);
    // Shows or hides the text that stands in place of the list until the player can have shards.
    void SetPrerequisitesUnmetVisibility(bool isVisible);
    void ShowUnlockLevel(int level);
    void ZeroScrollViewPosition();
    void SetScrollable(bool isScrollable);
    // Makes the list high enough for so many tiles, with room below them for the bottom bar. Without any it says where shards come from.
    void UpdateScrollViewContentHeight(int count);
    // How many tiles are in sight, wholly or in part, before the player scrolls.
    int TilesInSight() const;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    float BottomRoom() const;

    engine::OrderedMap<ShardInventoryTab, TabButton> m_tabs;
    engine::Ref<engine::GridLayout> m_gridLayout;
    engine::Ref<engine::ScrollView> m_scrollView;
    engine::Ref<engine::SceneObject> m_nothingYet;
    float m_defaultBottomPadding = 0;
    engine::Ref<engine::SceneObject> m_prerequisitesUnmetPanel;
    engine::Ref<foundation::LocalisedTextLabel> m_prerequisitesUnmetText;
    engine::List<engine::Ref<engine::SceneObject>> m_prerequisitesMetConditionalObjects;
};

// Shows a tile for each kind of shard: the nearest to a whole first, then the figures of which the player has nothing yet. At the first
// visit the player can do nothing but claim the first tile.
class FVShardInventory : public hud::FVTabScreen {
public:
    static constexpr float k_initialItemPresentationDelay = 0.05f;
    static constexpr float k_delayBetweenDisplayItemPresentation = 0.05f;

    explicit FVShardInventory(FMShardInventory& mono);

    void ShowAll() { Show(ShardInventoryTab::All); }
    void ShowOnlyTokens() { Show(ShardInventoryTab::Consumable); }
    void ShowOnlyBlueprints() { Show(ShardInventoryTab::InventoryItem); }
    void RefreshView();
    void ShowLockedTileToolTip();
    // Called when shards were claimed; `shard` is what is left of their stack.
    void OnShardClaimed(const events::Shard& shard, int quantityCollected);

protected:
    void StateEntry_Presenting() override;
    engine::Routine PresentSequence() override;
    void StateEntry_Interactive() override;
    void StateUpdate_Interactive() override;
    void StateEntry_Dismissing() override;
    void StateExit_Dismissing() override;

private:
    // Passes the taps of one tile on with its key.
    struct Tile : engine::Living {
        Tile(FVShardInventory& view, ShardInventoryUIElement& element, events::ShardKey key, bool isLocked);
        void OnClaimPressed() { view.OnShardClaimButtonPressed(*this); }
        void OnInfoPressed() { view.OnShardInfoButtonPressed(*this); }

        FVShardInventory& view;
        const engine::Ref<ShardInventoryUIElement> element;
        const events::ShardKey key;
        const bool isLocked;
    };

    void Show(ShardInventoryTab tab) {
        m_currentShardTab = tab;
        RefreshView();
    }
    bool IsOfTab(const events::Shard& shard) const;
    engine::List<events::Shard> CountedShards() const;
    engine::List<events::Shard> LockedShards() const;
    // Makes the tile of the next shard that has none yet. Each is made as its turn comes to appear: all together take longer than a frame
    // may.
    bool TryAddTile();
    void ClearElements();
    engine::Maybe<ShardInventoryUIElement> TryGetElement(const events::ShardKey& key) const;
    // Lets the tiles appear one by one, as many as are in sight. The others are made once the player can tap, so that he needn't
    // wait for them.
    engine::Routine RevealTiles();

    // Shows shards that arrive while the screen is open: a trade is settled only when its backend has answered.
    void OnShardAdded(const events::Shard& shard, account::CurrencyChangeReason, const std::string&);
    void OnShardClaimButtonPressed(const Tile& tile);
    void OnShardInfoButtonPressed(const Tile& tile);
    engine::Task<> WaitForCollection(engine::Ref<ShardInventoryUIElement> element);

    FMShardInventory& m_mono;
    struct ShownShard {
        events::Shard shard;
        bool isLocked;
    };

    ShardInventoryTab m_currentShardTab = ShardInventoryTab::All;
    engine::List<ShownShard> m_shownShards;  // those of the current tab
    engine::List<std::unique_ptr<Tile>> m_activeShardElements;
    engine::Ref<ShardInventoryUIElement> m_tutorialTile;  // the tile that the tutorial wants claimed; none afterwards
    events::ShardKey m_lastClaimedShard;
};

}  // namespace world_ui
