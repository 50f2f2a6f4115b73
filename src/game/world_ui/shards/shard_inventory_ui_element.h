#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace presentation {
class AnimationFSMMono;
}

namespace world_ui {

class RewardUIElementMono;

// The tile of one kind of shard. Each part may be missing from the template.
class ShardInventoryUIElement : public engine::Component {
public:
    static constexpr const char* k_dismissAnimationName = "TabOut";
    static constexpr const char* k_idleAnimationName = "Idle";

    engine::Ref<RewardUIElementMono> RewardUIElement;  // for what lasts a while

    void PlayClaimEffect();
    void PlayDismissAnimation();
    void PlayIdleAnimation();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_animator;
    engine::Ref<engine::SceneObject> m_claimableEffect;  // plays when it is switched on
};

}  // namespace world_ui
