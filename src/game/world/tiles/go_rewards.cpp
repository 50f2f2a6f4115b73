#include "game/world/tiles/go_rewards.h"

#include <fmt/format.h>

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/account/game_account_service.h"
#include "game/account/rewards/reward_handler.h"
#include "game/board/rewards/corner_rewards.h"
#include "game/framework/flow_view_providers.h"
#include "game/presentation/rewards/inventory_item_sprite_atlas.h"
#include "game/world_ui/reward_ui_element_mono.h"
#include "game/world_ui/rewards/reward_flow_state_builder.h"
#include "game/world_ui/rewards/reward_view.h"
#include "kit/foundation/log_utils.h"

namespace world {
namespace {

const engine::Registered<FMGoReward> s_goReward;
const engine::Registered<FMGoPopup> s_goPopup;

constexpr const auto& k_goContext = account::RewardHandlingContext::GoTileContext;
constexpr float k_secondsOnWinningSlice = 1;

}  // namespace

std::unique_ptr<framework::FlowView> FMGoReward::CreateFlowView() { return std::make_unique<world_ui::FVReward>(*this); }

framework::FlowState& FSGoRewardFactory::Create(world_ui::IRewardServicesPackage& services) {
    return world_ui::RewardFlowStateBuilder::Create(services, k_goContext, services.passedGoRewardsProviderService->GetSettings()->Rewards)
        .WithViewProvider([&services] {
            return std::make_unique<framework::RequestFromServiceViewProvider<FMGoReward>>(*services.flowViewMonoProviderService);
        })
        .RequireTapToOpen(true)
        .FlowStateTransitionBlocked(true)
        .OverrideTitleText(k_titleText)
        .HandlesInventoryRewarding(true)
        .Build();
}

void FMGoPopup::Slice::Describe(engine::Fields& f) {
    f("RewardUIElementMono", RewardUIElementMono)("SliceSelectedAnimation", SliceSelectedAnimation);
}

void FMGoPopup::Describe(engine::Fields& f) {
    FMGoWheelBase::Describe(f);
    f("Slices", Slices)("FullRevolutionsToSpin", FullRevolutionsToSpin)("InventoryAtlas", InventoryAtlas);
}

std::unique_ptr<framework::FlowView> FMGoPopup::CreateFlowView() { return std::make_unique<FVGoPopup>(*this); }

void FVGoPopup::Init() {
    const auto bundles = m_services->goSpinnerRewardsProviderService->TryGetRewards();
    if (!bundles) foundation::LogUtils::ErrorLog("Could not obtain go spinner rewards");
    m_prizes.clear();
    for (int slice = 0; slice < k_numRewards; ++slice) {
        m_prizes.Add(DrawRewardIcon(bundles->Items()[slice].Items()[0], *m_popup.Slices[slice].RewardUIElementMono, *m_popup.InventoryAtlas,
                                    RewardTimeFormat::Custom));
    }
}

void FVGoPopup::Spin(int selectedSliceIndex, engine::Listener<> onSpinCompleted) {
    m_popup.SpinButton->SetActive(false);
    m_spin = SpinSequence(selectedSliceIndex, onSpinCompleted);
}

engine::Routine FVGoPopup::SpinSequence(int selectedSliceIndex, engine::Listener<> onSpinCompleted) {
    // A table may be longer than the wheel; its prize is shown by the ceremony all the same.
    const int slice = selectedSliceIndex % m_popup.Slices.Count();
    const int numberSpins = slice + m_popup.FullRevolutionsToSpin * m_popup.Slices.Count();
    for (auto spin = m_popup.Spin(numberSpins, *m_popup.Slices[slice].SliceSelectedAnimation); spin.Step();) co_yield engine::k_nextFrame;
    for (auto pause = LetSecondsPass(*m_services, k_secondsOnWinningSlice); pause.Step();) co_yield engine::k_nextFrame;
    onSpinCompleted();
}

void FVGoPopup::StateEntry_Presenting() {
    FVWorldBase::StateEntry_Presenting();
    m_spin = {};
    m_popup.SpinButton->SetActive(true);
}

void FVGoPopup::StateUpdate_Presenting() {
    FVWorldBase::StateUpdate_Presenting();
    m_popup.ApplyColours();
}

void FVGoPopup::StateExit_Dismissing() {
    FVWorldBase::StateExit_Dismissing();
    m_popup.ResetWheel();
}

FSGoPopup::FSGoPopup(WorldSceneServices& services) : FSWorldBase(services) {
    m_viewProvider = std::make_unique<framework::FindMonoInSceneViewProvider<FMGoPopup>>(*services.stage);
}

void FSGoPopup::OnViewProvided() {
    FSWorldBase::OnViewProvided();
    m_state = StateEnum::WaitingForSpin;
    DerivedView().Init();
}

void FSGoPopup::StateUpdate_Active() {
    if (m_state != StateEnum::Spun) return FSWorldBase::StateUpdate_Active();
    Stack()->Swap(world_ui::RewardFlowStateBuilder::Create(m_services, k_goContext, m_rewards)
                      .RequireTapToOpen(true)
                      .HandlesInventoryRewarding(false)
                      .Build());
}

FSWorldBase::ProcessResult FSGoPopup::ProcessMessage(const IFlowMessage& message) {
    if (m_state != StateEnum::WaitingForSpin || message.AsString() != FMGoPopup::k_spinMessage) return ProcessResult::OK_Ignored;
    Spin();
    return ProcessResult::OK_ActionedExclusive;
}

void FSGoPopup::Spin() {
    m_state = StateEnum::Spinning;
    const auto bundles = m_services.goSpinnerRewardsProviderService->TryGetRewards();
    const auto drawn = bundles ? bundles->TryGetRandomItem(m_services.stage->GetEngine().Random()) : nullptr;
    if (!drawn) {
        foundation::LogUtils::ErrorLog("Cannot obtain go spinner rewards", true);
        Stack()->Pop();
        return;
    }

    m_rewards = drawn->Items();
    if (const auto refused = m_services.rewardHandler->HandleRewards(m_rewards, k_goContext); !refused.empty()) {
        foundation::LogUtils::WarningLog(account::InventoryUtils::ToString(refused, "Unhandled go spinner rewards"));
    }
    m_services.accountService->Account().RequestSave(true, false);
    DerivedView().Spin(bundles->IndexOf(*drawn), {this, &FSGoPopup::OnSpinCompleted});
}

}  // namespace world
