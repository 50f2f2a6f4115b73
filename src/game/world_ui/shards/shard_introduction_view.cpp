#include "game/world_ui/shards/shard_introduction_view.h"

#include <memory>
#include <optional>
#include <utility>

#include "engine/scene/scene_object.h"
#include "game/framework/hud_preferences.h"
#include "game/hud/world_hud_utils.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "game/world_ui/shards/shard_reward_ui_element_mono.h"
#include "game/world_ui/shards/shard_reward_ui_element_view.h"
#include "kit/foundation/scene/routine_utils.h"
#include "rules/account/shards/shard_system_service.h"

namespace world_ui {

void FVShardInventoryIntroduction::OnWillForeground() {
    rewards::FVReward::OnWillForeground();
    const hud::WorldUIArbitrationManager::Preferences off{framework::WorldHUDTypes::BackgroundFade, 0, false,
                                                          "FVShardInventoryIntroduction"};
    m_backgroundFadeOff.Add(m_services->sharedUI, {std::make_shared<presentation::WorldArbitrationPreferences>(off)});
}

void FVShardInventoryIntroduction::OnWontBeSeen() {
    rewards::FVReward::OnWontBeSeen();
    m_backgroundFadeOff.Remove();
}

void FVShardInventoryIntroduction::StateExit_Dismissing() {
    rewards::FVReward::StateExit_Dismissing();
    m_backgroundFadeOff.Remove();
}

engine::Maybe<ShardRewardUIElementView> FVShardInventoryIntroduction::AsClaimableShard(rewards::RewardUIElementView* view) const {
    auto* const shardView = dynamic_cast<ShardRewardUIElementView*>(view);
    return shardView && m_services->shardsService->CanClaim(shardView->Shard().Key()) ? shardView : nullptr;
}

// Shows a complete item as it is, no longer as an outline.
void FVShardInventoryIntroduction::RewardItemSpawned(rewards::RewardUIElementView& view) {
    const auto shardView = AsClaimableShard(&view);
    const auto type = shardView ? events::TimedInventoryItemShard::TryGetInventoryItemType(shardView->Shard()) : std::nullopt;
    if (auto sprite = type ? m_mono->InventoryAtlas->TryGetSprite(*type) : nullptr) shardView->OverrideIconImage(std::move(sprite));
}

engine::Routine FVShardInventoryIntroduction::RewardUIElementsReady() {
    co_yield foundation::RoutineUtils::Wait(*m_mono, m_mono->DelayBeforeClaimVFX);
    for (const auto& view : m_rewardUIElementViews) {
        if (const auto shardView = AsClaimableShard(view.get())) shardView->ShowClaimableVFX();
    }
}

void FVShardInventoryIntroduction::OnRewardFadeOutSequenceBegun() {
    if (m_options.UseCustomClaimAnimationForEachReward) m_mono->StartRoutine(ClaimInTurn());
}

engine::Routine FVShardInventoryIntroduction::ClaimInTurn() {
    for (std::size_t i = 0; i < ShownRewardCount(); ++i) {
        const auto shard = m_mono->RewardMonos[i]->Object().FindInChildren<ShardRewardUIElementMono>();
        if (!shard) continue;
        shard->PlayTutorialClaimAnimation();
        co_yield foundation::RoutineUtils::Wait(*m_mono, m_mono->DelayBetweenClaimAnimations);
    }
}

}  // namespace world_ui
