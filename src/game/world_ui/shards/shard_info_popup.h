#pragma once

#include "game/framework/world_flow_bases.h"
#include "rules/events/shard.h"

namespace events {
class Event;
}

namespace hud {
class FIEventMedallion;
}

namespace rewards {
class InventoryItemSpriteAtlas;
}

namespace world_ui {

class FSShardInventory;
class ShardInventoryUIElement;

// What the popup shows for one type of shard.
class ShardInventoryShardInfoPanel : public engine::Component {
public:
    static constexpr const char* k_defaultDescriptionLocaKey = "Info[ShardInfo_Blueprints]";

    engine::Ref<world_ui::ShardInventoryUIElement> ShardInventoryUIElement;

    void SetTitle(const std::string& key);
    // Names the event that deals the shard, in the template's own words; without one the default text stands there.
    void SetDescription(const std::optional<std::string>& sourceTitle);
    void SetButtonVisibility(bool isVisible);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<foundation::LocalisedTextLabel> m_titleLabel, m_descriptionLabel;
    std::string m_descriptionKey;
    engine::Ref<engine::SceneObject> m_checkButton;
};

class FMShardInventoryShardInfo : public world::FMArbitratedWorldPopup {
public:
    engine::Shared<rewards::InventoryItemSpriteAtlas> InventoryAtlas;

    // Shows the panel for a shard's type; the others are hidden.
    ShardInventoryShardInfoPanel& ShowPanelFor(const events::Shard& shard);
    void SetButtonLabel(const char* key);
    void SetTagLabel(const std::string& text);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<ShardInventoryShardInfoPanel> m_consumablePanel, m_inventoryPanel, m_seasonalPanel;
    engine::Ref<foundation::LocalisedTextLabel> m_buttonLabel, m_shardTypeLabel;
};

class FVShardInventoryShardInfo : public framework::FVAnimatedArbitratedUI<FMShardInventoryShardInfo, world::WorldSceneServices> {
public:
    explicit FVShardInventoryShardInfo(FMShardInventoryShardInfo& mono) : FVAnimatedArbitratedUI(mono), m_fmShardInventoryShardInfo(mono) {}

    void Init(events::Shard shard) { m_shard = std::move(shard); }
    // The event in which more of this shard can be won; if there are several, one that the player can open now.
    std::shared_ptr<events::Event> TryGetShardSource() const;
    // The button of the event's medallion; none while that refuses a tap.
    engine::Maybe<hud::FIEventMedallion> TryGetWayTo(engine::Maybe<const events::Event> source) const;

protected:
    void StateEntry_Presenting() override;

private:
    FMShardInventoryShardInfo& m_fmShardInventoryShardInfo;
    events::Shard m_shard;
};

// Tells where more of a shard can be had. The popup's button turns a whole set in, or else leads there.
class FSShardInventoryShardInfo : public framework::Screen<world::FSWorldBase, FMShardInventoryShardInfo, FVShardInventoryShardInfo> {
public:
    static constexpr const char* k_checkButtonMessage = "Check";

    FSShardInventoryShardInfo(world::WorldSceneServices& services, events::Shard shard, FSShardInventory& inventory)
        : Screen(services), m_shard(std::move(shard)), m_inventory(inventory) {}

protected:
    void OnViewProvided() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    bool TryCheck();

    const events::Shard m_shard;
    FSShardInventory& m_inventory;
};

}  // namespace world_ui
