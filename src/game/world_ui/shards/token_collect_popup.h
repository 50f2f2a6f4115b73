#pragma once

#include "game/framework/flow_view_providers.h"
#include "game/framework/world_flow_bases.h"
#include "rules/events/shard.h"

namespace rewards {
class InventoryItemSpriteAtlas;
}

namespace engine {
class Image;
}

namespace world_ui {

// The popup's component. Each part may be missing from the template.
class FMTokenCollectPopup : public world::FMArbitratedWorldPopup {
public:
    static constexpr const char* k_casPath = "FEATURES/METAGAME/FMTokenCollectPopup.prefab";

    void ShowToken(const events::Shard& shard, int countRequirement);
    void SetButtonVisibility(bool isVisible);

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Shared<rewards::InventoryItemSpriteAtlas> m_inventoryAtlas;
    engine::Ref<foundation::LocalisedTextLabel> m_titleLabel, m_shardTypeLabel, m_descriptionLabel, m_progressLabel;
    engine::Ref<engine::Image> m_iconImage;
    engine::Ref<engine::SceneObject> m_checkButton;
};

class FVTokenCollectPopup : public framework::FVAnimatedArbitratedUI<FMTokenCollectPopup, world::WorldSceneServices> {
public:
    static constexpr const char* k_equipAnimationName = "Equip";

    explicit FVTokenCollectPopup(FMTokenCollectPopup& mono) : FVAnimatedArbitratedUI(mono), m_derivedFlowMono(mono) {}

    void Init(events::Shard shard) { m_shard = std::move(shard); }
    void OnContinuePressed() { m_isEquiping = false; }
    void OnEquipPressed() { m_isEquiping = true; }

protected:
    void StateEntry_Presenting() override;
    void StateEntry_Dismissing() override;
    engine::Routine DismissSequence() override;

private:
    FMTokenCollectPopup& m_derivedFlowMono;
    events::Shard m_shard;
    bool m_isEquiping = false;
};

// Shows a figure that the player has put together, and lets him play with it at once.
class FSTokenCollectPopup
    : public framework::Screen<world::FSWorldBase, framework::LoadedWhenNeeded<FMTokenCollectPopup>, FVTokenCollectPopup> {
public:
    static constexpr const char* k_equipButtonMessage = "Equip";

    FSTokenCollectPopup(world::WorldSceneServices& services, events::Shard shard) : Screen(services), m_shard(std::move(shard)) {}

protected:
    void OnViewProvided() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void Equip();

    const events::Shard m_shard;
};

}  // namespace world_ui
