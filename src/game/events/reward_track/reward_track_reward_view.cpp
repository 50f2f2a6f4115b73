#include "game/events/reward_track/reward_track_reward_view.h"

#include "engine/data/fields.h"
#include "game/events/reward_track/reward_track_event.h"
#include "game/events/reward_track/reward_track_event_service.h"
#include "game/framework/flow_view_providers.h"
#include "game/hud/medallions/medallion_interfaces.h"
#include "game/hud/world_hud.h"
#include "game/rewards/streams/inventory_stream_service.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/presentation/flow/flow_spy_repeater.h"
#include "rules/account/game_account.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/events/reward_items.h"

namespace events {

static const engine::Registered<FMRewardTrackReward> s_rewardTrackReward;

void FMRewardTrackReward::Describe(engine::Fields& f) {
    FMRewardBase::Describe(f);
    f("GeneralRewardFlowViewMono", GeneralRewardFlowViewMono);
}

std::unique_ptr<framework::FlowView> FMRewardTrackReward::CreateFlowView() { return std::make_unique<FVRewardTrackReward>(*this, nullptr); }

FVRewardTrackReward::FVRewardTrackReward(FMRewardTrackReward& mono, engine::Maybe<RewardTrackEvent> event)
    : FVReward(mono), m_fmRewardTrackReward(mono), m_rewardTrackEvent(event.Get()) {}

world::WorldSceneServices& FVRewardTrackReward::World() const { return dynamic_cast<world::WorldSceneServices&>(*m_services); }

std::unique_ptr<rewards::FVReward::Sequence> FVRewardTrackReward::GetRewardSequence() {
    constexpr auto k_blocking = foundation::StepExecutionMode::Blocking;
    m_ceremonyBlocked = false;
    auto steps = std::make_unique<Sequence>("PresentAfterTheOthers", k_blocking);
    steps->Add("Await Ceremony Delay Flag", k_blocking, WaitForCeremonyDelayFlag());
    steps->Add(FVReward::GetRewardSequence());
    auto sequence = std::make_unique<Sequence>("RewardTrackReward", k_blocking);
    sequence->Add("Present unless blocked", k_blocking, Present(std::move(steps)));
    return sequence;
}

std::unique_ptr<rewards::FVReward::Sequence> FVRewardTrackReward::BuildNoChestSequence() {
    constexpr auto k_blocking = foundation::StepExecutionMode::Blocking;
    auto sequence = std::make_unique<Sequence>("PresentRewardWithoutAnyChest", k_blocking);
    sequence->Add("Animate in popup", k_blocking, PresentPopup())
        .Add("Animate in rewards", k_blocking, PlayToEnd(m_mono->PresentRewardsAnimName))
        .Add("Wait on tap to continue", k_blocking, WaitForTap(&rewards::FMRewardBase::SetTapToClaimVisibility))
        .Add("Collect rewards", k_blocking, CollectRewards())
        .Add("Delay in consuming rewards", k_blocking, DelayInConsumingRewards())
        .Add("Wait on medallion ceremony", k_blocking, WaitOnMedallionCeremony())
        .Add("dismiss popup", k_blocking, Close());
    return sequence;
}

engine::Routine FVRewardTrackReward::Present(std::unique_ptr<Sequence> steps) {
    auto& stateChanged = World().flowSpyRepeater->FlowStateFSMChangedEvent;
    stateChanged.Add(this, &FVRewardTrackReward::OnFlowStateChanged);
    for (auto run = steps->Run(); !m_ceremonyBlocked && run.Step();) co_yield engine::k_nextFrame;
    stateChanged.Remove(this, &FVRewardTrackReward::OnFlowStateChanged);
    ConsumeRewards();
    if (m_ceremonyBlocked) RestoreHUD();
    SetObjectActive(false);
}

void FVRewardTrackReward::OnFlowStateChanged(framework::FlowState& state, framework::FlowStateFSMStateEnum fsmState) {
    m_ceremonyBlocked |= fsmState == framework::FlowStateFSMStateEnum::Backgrounding && World().routes->IsIdleBoard(state);
}

bool FVRewardTrackReward::CeremonyDelaying() const {
    return m_fmRewardTrackReward->GeneralRewardFlowViewMono && m_fmRewardTrackReward->GeneralRewardFlowViewMono->IsActiveInHierarchy();
}

bool FVRewardTrackReward::IsMedallionAnimating() const { return m_rewardTrackEvent && m_rewardTrackEvent->ProgressBarAnimating; }

engine::Routine FVRewardTrackReward::WaitForCeremonyDelayFlag() {
    while (CeremonyDelaying() || World().inventoryStreamService->NumberActiveStreamSequences() > 0 || IsMedallionAnimating()) {
        co_yield engine::k_nextFrame;
    }
}

engine::Routine FVRewardTrackReward::DelayInConsumingRewards() {
    const float seconds = World().rewardTrackEventService->RewardTrackMedallionCeremonySettings().RewardTrackTokenCollectDelaySeconds;
    co_yield foundation::RoutineUtils::Wait(*m_mono, seconds);
    ConsumeRewards();
}

engine::Routine FVRewardTrackReward::WaitOnMedallionCeremony() {
    do co_yield engine::k_nextFrame;
    while (IsMedallionAnimating());
}

void FVRewardTrackReward::ConsumeRewards() {
    if (!m_rewardTrackEvent) return;
    m_rewardTrackEvent->TryConsumeProgressChangeMessage();
    const engine::List<RewardPtr> claimed = m_rewardTrackEvent->TryClaimStandardRewards();
    if (claimed.empty()) return;
    const auto unhandled = World().rewardHandler->HandleRewards(RewardToItemBaseConverter::ToItemBaseList(claimed),
                                                                account::RewardHandlingContext::RewardTrackEventContext);
    if (!unhandled.empty())
        foundation::LogUtils::WarningLog(account::InventoryUtils::ToString(unhandled, "Reward track unclaimed rewards "));
    World().accountService->Account().DeferredInventory().DeductAndRemoveAllDeferredTransactionsWithName(
        account::RewardHandlingContext::k_rewardTrackEventContext);
}

void FVRewardTrackReward::StateUpdate_Dismissing() {
    if (!IsAnimating()) FVReward::StateUpdate_Dismissing();
}

RewardTrackFlowViewProvider::RewardTrackFlowViewProvider(const framework::FlowViewMonoProviderService& providerService,
                                                         RewardTrackEvent& event)
    : m_providerService(providerService), m_rewardTrackEvent(event) {}

void RewardTrackFlowViewProvider::StartRequest() {
    if (const auto mono = m_providerService.TryGetFlowViewMono<FMRewardTrackReward>()) {
        m_status->CompleteWithView(m_view.emplace(*mono, m_rewardTrackEvent.Get()));
    } else {
        m_status->SetNotFoundError("Could not find object of type FMReward in provider.");
    }
}

}  // namespace events
