#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace inventory {
class ItemBase;
}
namespace presentation {
class AnimationFSMMono;
}  // namespace presentation

namespace rewards {

class InventoryItemSpriteAtlas;
class RewardUIElementView;

class RewardUIElementMono;

// A reward that leaps up where it was collected, and is gone.
class RewardCollectedMono : public engine::Component {
public:
    static constexpr const char* k_collectAnimationName = "Collect";

    RewardCollectedMono();
    ~RewardCollectedMono() override;

    void Init(std::shared_ptr<const inventory::ItemBase> item);
    void SetQuantity(int quantity);

    void PlayCollectedAnimation();
    void ResetCollectedAnimation();
    bool IsCollectAnimationPlaying() const;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_animationFsmMono;
    engine::Ref<RewardUIElementMono> m_rewardUIElementMono;
    engine::Shared<InventoryItemSpriteAtlas> m_inventoryAtlas;
    std::unique_ptr<RewardUIElementView> m_rewardUIElementView;
};

}  // namespace rewards
