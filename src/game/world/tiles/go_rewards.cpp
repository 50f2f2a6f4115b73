#include "game/world/tiles/go_rewards.h"

#include <fmt/format.h>

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/framework/flow_view_providers.h"
#include "game/rewards/ceremonies/reward_flow_state_builder.h"
#include "game/rewards/ceremonies/reward_view.h"
#include "game/rewards/elements/inventory_item_sprite_atlas.h"
#include "game/rewards/elements/reward_ui_element_mono.h"
#include "kit/foundation/log_utils.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/board/rewards/corner_rewards.h"

namespace world {
namespace {

const engine::Registered<FMGoReward> s_goReward;
const engine::Registered<FMGoPopup> s_goPopup;

constexpr const auto& k_goContext = account::RewardHandlingContext::GoTileContext;

}  // namespace

std::unique_ptr<framework::FlowView> FMGoReward::CreateFlowView() { return std::make_unique<rewards::FVReward>(*this); }

framework::FlowState& FSGoRewardFactory::Create(rewards::IRewardServicesPackage& services) {
    return rewards::RewardFlowStateBuilder::Create(services, k_goContext, services.passedGoRewardsProviderService->GetSettings()->Rewards)
        .WithViewProvider([&services] {
            return std::make_unique<framework::RequestFromServiceViewProvider<FMGoReward>>(*services.flowViewMonoProviderService);
        })
        .RequireTapToOpen(true)
        .FlowStateTransitionBlocked(true)
        .OverrideTitleText(k_titleText)
        .HandlesInventoryRewarding(true)
        .Build();
}

std::unique_ptr<framework::FlowView> FMGoPopup::CreateFlowView() { return std::make_unique<FVGoPopup>(*this); }

void FVGoPopup::Init(const account::WeightedJsonInventoryItemCollection& bundles) {
    TileRewards prizes;
    for (const auto& bundle : bundles.Items()) prizes.Add(bundle.Items().empty() ? nullptr : bundle.Items()[0]);
    ShowPrizes(prizes);
    m_popup.SpinButton->SetActive(true);
}

FSGoPopup::FSGoPopup(WorldSceneServices& services)
    : Screen(services), m_untilSeen(*services.sharedUIService, HideWorldHUDBehindFade(1, 2)) {
    m_untilSeen.PresentBids();
}

void FSGoPopup::StateEntry_Active() {
    m_untilSeen.RetractBids();
    FSWorldBase::StateEntry_Active();
}

void FSGoPopup::OnViewProvided() {
    FSWorldBase::OnViewProvided();
    m_bundles = m_services.goSpinnerRewardsProviderService->TryGetRewards();
    if (!m_bundles || m_bundles->Items().empty()) foundation::LogUtils::ErrorLog("Could not obtain go spinner rewards");
    View()->Init(*m_bundles);
    m_state = StateEnum::WaitingForSpin;
}

void FSGoPopup::StateUpdate_Active() {
    if (m_state == StateEnum::None) {
        Stack()->Pop();
        return;
    }
    if (m_state != StateEnum::Spun) return FSWorldBase::StateUpdate_Active();
    Stack()->Swap(rewards::RewardFlowStateBuilder::Create(m_services, k_goContext, m_rewards)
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
    // The draw always finds a prize: without any, the wheel doesn't wait for a spin.
    const auto& drawn = *m_bundles->TryGetRandomItem(m_services.stage->GetEngine().Random());
    m_rewards = drawn.Items();
    if (const auto refused = m_services.rewardHandler->HandleRewards(m_rewards, k_goContext); !refused.empty()) {
        foundation::LogUtils::WarningLog(account::InventoryUtils::ToString(refused, "Unhandled go spinner rewards"));
    }
    m_services.accountService->Account().SettleExchange();
    m_services.accountService->Account().SaveOnDevice();
    View()->Spin(m_bundles->IndexOf(drawn), {this, &FSGoPopup::OnSpinCompleted});
}

}  // namespace world
