#include "game/world_ui/shards/shard_inventory_ui_element.h"

#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/world_ui/reward_ui_element_mono.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace world_ui {

static const engine::Registered<ShardInventoryUIElement> s_shardInventoryUIElement;

void ShardInventoryUIElement::Describe(engine::Fields& f) {
    f("RewardUIElement", RewardUIElement)("Animator", m_animator)("ClaimableEffect", m_claimableEffect);
}

void ShardInventoryUIElement::PlayClaimEffect() {
    if (!m_claimableEffect) return;
    m_claimableEffect->SetActive(false);
    m_claimableEffect->SetActive(true);
}

void ShardInventoryUIElement::PlayDismissAnimation() {
    if (m_animator) m_animator->GoToState(k_dismissAnimationName);
}

void ShardInventoryUIElement::PlayIdleAnimation() {
    if (m_animator) m_animator->GoToState(k_idleAnimationName);
}

}  // namespace world_ui
