#include "game/world_ui/post_match/post_match_rewards_view.h"

#include "game/events/core/game_brisa_event_service.h"
#include "game/framework/flow_view_providers.h"
#include "game/framework/world_scene_services.h"
#include "game/hud/world_hud.h"
#include "game/world_ui/post_match/world_startup_match_reward_provider.h"

namespace world_ui {

std::unique_ptr<rewards::FVReward::Sequence> FVPostMatchRewards::GetRewardSequence() {
    using enum foundation::StepExecutionMode;
    auto sequence = std::make_unique<Sequence>("PresentRewardWithoutAnyChest", Blocking);
    sequence->Add("Animate in popup", Blocking, PresentPopup())
        .Add("Animate in rewards", Blocking, PlayToEnd(m_mono->PresentRewardsAnimName))
        .Add("Apply Multiplier", Blocking, ApplyMultipliers())
        .Add("Start Detached Inventory Reward Sequence", Blocking, CollectRewards())
        .Add("Medallion Reward Sequence", Blocking, PlayMedallionCeremony())
        .Add("dismiss popup", Blocking, Close());
    return sequence;
}

engine::Routine FVPostMatchRewards::PlayMedallionCeremony() {
    const auto* world = dynamic_cast<const world::WorldSceneServices*>(m_services.Get());
    if (!world) co_return;
    const hud::MedallionCeremonyItems items = WorldStartupMatchRewardProvider(*world).GetMedallionCeremonyItems();
    if (items.empty()) co_return;

    world->gameBrisaEventService->ForceUpdateAllIndividualEvents();
    hud::GenericMedallionRewardCeremony& ceremony = world->worldHUDService->View().GenericMedallionRewardCeremony();
    ceremony.PlayCeremony(items);
    while (ceremony.IsPlaying()) co_yield engine::k_nextFrame;
}

void PostMatchRewardsFlowViewProvider::StartRequest() {
    if (const auto mono = m_service.TryGetFlowViewMono<rewards::FMReward>()) {
        m_status->CompleteWithView(m_view.emplace(*mono));
    } else {
        m_status->SetNotFoundError("Could not find object of type FMReward in provider.");
    }
}

}  // namespace world_ui
