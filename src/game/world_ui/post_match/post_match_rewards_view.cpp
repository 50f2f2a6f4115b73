#include "game/world_ui/post_match/post_match_rewards_view.h"

#include "game/events/game_brisa_event_service.h"
#include "game/framework/flow_view_providers.h"
#include "game/world/flow/avatar_move.h"
#include "game/world/flow/rolling.h"
#include "game/world/flow/world_idle.h"
#include "game/world/world_scene_mono.h"
#include "game/world_ui/hud/world_hud.h"
#include "game/world_ui/post_match/world_startup_match_reward_provider.h"

namespace world_ui {

std::unique_ptr<FVReward::Sequence> FVPostMatchRewards::GetRewardSequence() {
    using enum foundation::StepExecutionMode;
    auto sequence = std::make_unique<Sequence>("PresentRewardWithoutAnyChest", Blocking);
    sequence->Add("Animate in popup", Blocking, PresentPopup())
        .Add("Animate in rewards", Blocking, PlayToEnd(m_mono->PresentRewardsAnimName))
        .Add("Apply Multiplier", Blocking, ApplyMultipliers())
        .Add("Start Detached Inventory Reward Sequence", Blocking, CollectUnlessPlayerHasGoneOn())
        .Add("Medallion Reward Sequence", Blocking, PlayMedallionCeremony())
        .Add("dismiss popup", Blocking, Close());
    return sequence;
}

// He may also roll the dice.
bool FVPostMatchRewards::HasPlayerGoneOn() const {
    const auto scene = world::WorldSceneMono::Instance();
    if (!scene || m_options.FlowStateTransitionBlocking) return false;
    const framework::FlowState* const top = scene->GetFlowStack().Top().Get();
    const bool isBoard = dynamic_cast<const world::FSWaitForWorldSceneInput*>(top) || dynamic_cast<const world::FSRolling*>(top) ||
                         dynamic_cast<const world::FSAvatarMove*>(top);
    return top && top->View() && !isBoard;
}

engine::Routine FVPostMatchRewards::CollectUnlessPlayerHasGoneOn() {
    if (HasPlayerGoneOn()) co_return;
    for (auto collecting = CollectRewards(); collecting.Step();) co_yield engine::k_nextFrame;
}

engine::Routine FVPostMatchRewards::PlayMedallionCeremony() {
    const auto* world = dynamic_cast<const world::WorldSceneServices*>(m_services.Get());
    if (!world) co_return;
    const MedallionCeremonyItems items = WorldStartupMatchRewardProvider(*world).GetMedallionCeremonyItems();
    if (items.empty()) co_return;

    world->gameBrisaEventService->ForceUpdateAllIndividualEvents();
    if (HasPlayerGoneOn()) {
        for (const auto& item : items) {
            if (const auto* progress = dynamic_cast<const MedallionCeremonyEventItem*>(item.get())) progress->Arrive();
        }
        co_return;
    }
    GenericMedallionRewardCeremony& ceremony = world->worldHUDService->View().GenericMedallionRewardCeremony();
    ceremony.PlayCeremony(items);
    while (ceremony.IsPlaying()) co_yield engine::k_nextFrame;
}

void PostMatchRewardsFlowViewProvider::StartRequest() {
    if (const auto mono = m_service.TryGetFlowViewMono<FMReward>()) {
        m_status->CompleteWithView(m_view.emplace(*mono));
    } else {
        m_status->SetNotFoundError("Could not find object of type FMReward in provider.");
    }
}

}  // namespace world_ui
