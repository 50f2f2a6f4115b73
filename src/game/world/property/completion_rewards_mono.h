#pragma once

#include <memory>
#include <string>

#include "engine/ui/event_list.h"
#include "game/world_ui/rewards/reward_ceremony_options.h"
#include "game/world_ui/rewards/reward_chest.h"

namespace presentation {
class InventoryItemSpriteAtlas;
class RewardUIElementView;
}  // namespace presentation
namespace world_ui {
class CurrencyStreamSettingsProvider;
class RewardUIElementMono;
}  // namespace world_ui

namespace world {

struct WorldSceneServices;

// The prize on the popup of a finished collection or board: one reward stands there as it is, several come in a chest.
class CompletionRewardsMono : public engine::Component {
public:
    CompletionRewardsMono();
    ~CompletionRewardsMono() override;

    void Show(const world_ui::RewardItems& rewards, const std::string& chestType);
    void DestroyChest();
    // A single reward flies to the HUD; then nothing is held back under the context's name.
    engine::Routine Collect(WorldSceneServices& services, world_ui::RewardItems rewards, std::string deferredInventoryContext);

    void Describe(engine::Fields& f) override;

private:
    std::shared_ptr<presentation::InventoryItemSpriteAtlas> m_inventoryAtlas;
    engine::Ref<world_ui::RewardUIElementMono> m_rewardElement;
    engine::Ref<presentation::AnimationFSMMono> m_rewardElementAnimation;  // "Idle", "FadeOut"
    std::shared_ptr<world_ui::CurrencyStreamSettingsProvider> m_rewardStreamSettings;
    engine::List<world_ui::RewardChest> m_chestTypes;
    engine::Ref<engine::SceneObject> m_chestRoot;

    std::unique_ptr<presentation::RewardUIElementView> m_rewardView;
    engine::Ref<world_ui::RewardChestMono> m_rewardChest;
};

}  // namespace world
