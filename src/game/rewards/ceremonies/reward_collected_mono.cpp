#include "game/rewards/ceremonies/reward_collected_mono.h"

#include <string>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace rewards {

static const engine::Registered<RewardCollectedMono> s_rewardCollected;

RewardCollectedMono::RewardCollectedMono() = default;
RewardCollectedMono::~RewardCollectedMono() = default;

void RewardCollectedMono::Describe(engine::Fields& f) {
    f("AnimationFsmMono", m_animationFsmMono)("RewardUIElementMono", m_rewardUIElementMono)("InventoryAtlas", m_inventoryAtlas);
}

void RewardCollectedMono::Init(std::shared_ptr<const inventory::ItemBase> item) {
    m_rewardUIElementView =
        RewardUIElementFactory::CreateView(item, *m_rewardUIElementMono, m_inventoryAtlas->GetSpriteForItem(item.get()));
}

void RewardCollectedMono::SetQuantity(int quantity) {
    if (m_rewardUIElementView) m_rewardUIElementView->SetQuantityText(std::to_string(quantity));
}

void RewardCollectedMono::PlayCollectedAnimation() { m_animationFsmMono->GoToState(k_collectAnimationName); }

void RewardCollectedMono::ResetCollectedAnimation() { m_animationFsmMono->SkipToStateEnd(k_collectAnimationName); }

bool RewardCollectedMono::IsCollectAnimationPlaying() const { return m_animationFsmMono->IsPlaying(); }

}  // namespace rewards
