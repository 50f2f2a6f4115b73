#include "game/rewards/ceremonies/tiered_reward_presentation_ceremony.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace rewards {

namespace {

const engine::Registered<ChainOfferRewardCeremonyConfig> s_tieredCeremonyConfig;

}  // namespace

void ChainOfferRewardCeremonyConfig::Describe(engine::Fields& f) {
    f("MultiRewardCellSize", MultiRewardCellSize)("ScaleMultiplier", ScaleMultiplier)("TimeBetweenMultiRewards", TimeBetweenMultiRewards);
    f("TimeBetweenTierRewards", TimeBetweenTierRewards)("MinimumCeremonyTime", MinimumCeremonyTime);
}

glm::vec2 TieredRewardPresentationCeremony::GetOffset(int index, int count, float cellSize) {
    if (count <= 1) return glm::vec2(0);
    const int rowsBelow = (count + 1) / 2 - 1 - index / 2;
    return cellSize * glm::vec2(static_cast<float>(index % 2) - 0.5f, static_cast<float>(rowsBelow));
}

engine::Routine TieredRewardPresentationCeremony::Play(RewardItems items) const {
    engine::Stage& stage = Parent->GetStage();
    engine::List<engine::Ref<RewardUIElementMono>> elements;
    for (const inventory::ItemPtr& item : items) {
        const float pause = elements.empty() ? 0 : Config->TimeBetweenMultiRewards;
        co_yield foundation::RoutineUtils::WaitUsingDeltaTime(stage.GetEngine().Time(), pause);

        RewardUIElementMono& element = *stage.Create(*Element, &*Parent).Find<RewardUIElementMono>();
        RewardUIElementFactory::CreateView(item, element, InventoryAtlas->GetSpriteForItem(item.get()),
                                           presentation::GameLocalisationService::GameTimeFormatType::Custom);
        element.Object().SetLocalPosition({GetOffset(elements.Count(), items.Count(), Config->MultiRewardCellSize), 0});
        element.Object().SetLocalScale(glm::vec3(Config->ScaleMultiplier));
        element.Animation()->GoToState("Claim");
        elements.Add(element);
    }

    const auto isPlaying = [](const auto& element) { return element && element->Animation()->IsPlayingToEnd(); };
    do {
        co_yield engine::k_nextFrame;
    } while (std::ranges::any_of(elements, isPlaying));
    for (const auto& element : elements) {
        if (element) element->Destroy();
    }
}

}  // namespace rewards
