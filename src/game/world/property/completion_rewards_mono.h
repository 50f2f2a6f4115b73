#pragma once

#include <memory>
#include <string>

#include "engine/ui/event_list.h"
#include "game/rewards/ceremonies/reward_ceremony_options.h"
#include "game/rewards/ceremonies/reward_chest.h"

namespace rewards {
class InventoryItemSpriteAtlas;
class RewardUIElementView;
class CurrencyStreamSettingsProvider;
class RewardUIElementMono;
}  // namespace rewards

namespace world {

struct WorldSceneServices;

// The prize on the popup of a finished collection or board: one reward stands there as it is, several come in a chest.
class CompletionRewardsMono : public engine::Component {
public:
    CompletionRewardsMono();
    ~CompletionRewardsMono() override;

    void Show(const rewards::RewardItems& rewards, const std::string& chestType);
    void DestroyChest();
    // Lets a single reward fly to the HUD; then nothing is held back under the context's name.
    engine::Routine Collect(WorldSceneServices& services, rewards::RewardItems rewards, std::string deferredInventoryContext);

    void Describe(engine::Fields& f) override;

private:
    engine::Shared<rewards::InventoryItemSpriteAtlas> m_inventoryAtlas;
    engine::Ref<rewards::RewardUIElementMono> m_rewardElement;
    engine::Ref<presentation::AnimationFSMMono> m_rewardElementAnimation;  // has the states "Idle" and "FadeOut"
    engine::Shared<rewards::CurrencyStreamSettingsProvider> m_rewardStreamSettings;
    engine::List<rewards::RewardChest> m_chestTypes;
    engine::Ref<engine::SceneObject> m_chestRoot;

    std::unique_ptr<rewards::RewardUIElementView> m_rewardView;
    engine::Ref<rewards::RewardChestMono> m_rewardChest;
};

}  // namespace world
