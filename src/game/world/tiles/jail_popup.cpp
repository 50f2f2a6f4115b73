#include "game/world/tiles/jail_popup.h"

#include <fmt/format.h>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "game/rewards/streams/currency_stream_settings.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/routine_utils.h"
#include "kit/framework/widgets/scene_widgets.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "rules/account/game_account_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/board/rewards/corner_rewards.h"
#include "rules/board/runtime/board_service.h"

namespace world {

static const engine::Registered<FMGoToJailTilePopup> s_jailPopup;

void FMGoToJailTilePopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("JailPickerMono", JailPickerMono)("DismissDelaySeconds", DismissDelaySeconds);
    f("RewardStreamSettings", RewardStreamSettings)("RewardUITransforms", RewardUITransforms);
    f("PositiveParticleEffect", PositiveParticleEffect)("RewardAmountLabel", m_rewardAmountLabel);
    f("CardOutcomeReactionAnimator", CardOutcomeReactionAnimator)("AnimationEventTrigger", AnimationEventTrigger);
}

void FMGoToJailTilePopup::SetRewardAmountLabel(std::string text) { m_rewardAmountLabel->SetText(std::move(text)); }

std::unique_ptr<framework::FlowView> FMGoToJailTilePopup::CreateFlowView() { return std::make_unique<FVGoToJailTilePopup>(*this); }

FVGoToJailTilePopup::FVGoToJailTilePopup(FMGoToJailTilePopup& mono)
    : FVWorldBase(mono), m_popup(mono), m_cardPicker(*mono.JailPickerMono), m_jailRewardViews(mono.JailPickerMono->RewardMonos) {
    mono.AnimationEventTrigger->TryGetEvent("LockNextReward")->Add(this, &FVGoToJailTilePopup::UpdateLockedRewardVisibility);
    m_cardPicker.PickedBadCard.Add(this, &FVGoToJailTilePopup::OnPickedBadCard);
    m_cardPicker.StateChanged().Add(this, &FVGoToJailTilePopup::OnPickerStateChanged);
}

void FVGoToJailTilePopup::Init(TileRewards rewards) {
    m_pendingRewards = std::move(rewards);
    m_wonRewards.clear();
    m_cardPicker.GameAccountService = *m_services->accountService;
    m_cardPicker.Reset();
    m_popup.JailPickerMono->SetInteractability(false);  // no card can be picked until the flow state listens for the outcome
    m_jailRewardViews.SetRewards(0);
    UpdateLockedRewardVisibility();
    m_services->accountService->Account().Board().SetIsInJail(false);
}

void FVGoToJailTilePopup::StateEntry_Interactive() {
    FVWorldBase::StateEntry_Interactive();
    m_popup.JailPickerMono->SetInteractability(m_cardPicker.CurrentState() == JailPickerView::StateEnum::Normal);
}

void FVGoToJailTilePopup::StateExit_Interactive() {
    FVWorldBase::StateExit_Interactive();
    m_popup.JailPickerMono->SetInteractability(false);
}

void FVGoToJailTilePopup::OnPickedBadCard() {
    m_jailRewardViews.LockNextReward();
    m_popup.CardOutcomeReactionAnimator->SkipCurrentState();
    m_popup.CardOutcomeReactionAnimator->GoToState("Negative");
}

void FVGoToJailTilePopup::UpdateLockedRewardVisibility() {
    m_jailRewardViews.UpdateLockedRewardVisibility();
    int amount = 0;
    for (int index = m_jailRewardViews.NumberLockedRewards(); index < m_pendingRewards.Count(); ++index) {
        if (const auto* item = dynamic_cast<const inventory::ItemAmount*>(m_pendingRewards[index].get())) amount += item->Amount();
    }
    m_popup.SetRewardAmountLabel(std::to_string(amount));
}

void FVGoToJailTilePopup::OnPickerStateChanged(JailPickerView::StateEnum state) {
    if (state == JailPickerView::StateEnum::Lost) {
        SendMessageToParentFlowState(std::make_shared<framework::StringFlowMessage>(FSGoToJailTilePopup::k_lostMessage));
    } else if (state == JailPickerView::StateEnum::Win) {
        SendMessageToParentFlowState(std::make_shared<framework::StringFlowMessage>(FSGoToJailTilePopup::k_wonMessage));
        m_popup.PositiveParticleEffect->SetActive(true);  // comes last, so that an error in it keeps nobody in jail
    }
}

engine::Routine FVGoToJailTilePopup::DismissSequence() {
    return foundation::RoutineUtils::Together(
        DismissPopup(), FlyTileRewards(*m_services, TileRewardFlight{m_wonRewards, account::RewardHandlingContext::k_jailEscapeContext,
                                                                     m_popup.RewardUITransforms, m_popup.RewardStreamSettings}));
}

engine::Routine FVGoToJailTilePopup::DismissPopup() {
    if (!m_wonRewards.empty()) {
        co_yield foundation::RoutineUtils::Wait(m_popup, m_popup.DismissDelaySeconds);
    }
    GoToAnimation(DismissAnimName());
    co_yield FVWorldBase::DismissSequence();
    RemoveSharedUIContestants();

    const auto jail = m_services->boardService->BoardPresenter().GetTile(board::BoardUtils::k_jailTileIndex);
    const engine::Task<> opening = jail->Trigger(board::Behaviours::JailExit);
    while (!opening.IsCompleted()) co_yield engine::k_nextFrame;
}

void FVGoToJailTilePopup::StateExit_Dismissing() {
    m_popup.CardOutcomeReactionAnimator->Stop();
    m_popup.PositiveParticleEffect->SetActive(false);
    m_jailRewardViews.Reset();
    m_cardPicker.Reset();
    FVWorldBase::StateExit_Dismissing();
}

void FSGoToJailTilePopup::StateEntry_Attaching() {
    FVGoToJailTilePopup& view = *View();
    m_pendingRewards = m_services.jailRewardsSettingsProviderService->GetSettings().Rewards;
    view.Init(m_pendingRewards);
    view.CardPicker().PickedBadCard.Add(this, &FSGoToJailTilePopup::OnPickedBadCard);
    FSWorldBase::StateEntry_Attaching();
}

void FSGoToJailTilePopup::StateEntry_Detaching() {
    if (m_view) View()->CardPicker().PickedBadCard.Remove(this, &FSGoToJailTilePopup::OnPickedBadCard);
    FSWorldBase::StateEntry_Detaching();
}

void FSGoToJailTilePopup::OnPickedBadCard() {
    if (!m_pendingRewards.empty()) m_pendingRewards.RemoveAt(0);
}

FSWorldBase::ProcessResult FSGoToJailTilePopup::ProcessMessage(const IFlowMessage& message) {
    const std::string outcome = message.AsString();
    if (outcome != k_wonMessage && outcome != k_lostMessage) return FSWorldBase::ProcessMessage(message);
    if (outcome == k_wonMessage) GrantPendingRewards();
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

void FSGoToJailTilePopup::GrantPendingRewards() {
    const TileRewards unhandled =
        m_services.rewardHandler->HandleRewards(m_pendingRewards, account::RewardHandlingContext::JailFeatureContext);
    if (!unhandled.empty()) foundation::LogUtils::WarningLog(fmt::format("{} unhandled Jail Rewards", unhandled.size()));
    for (const inventory::ItemPtr& reward : unhandled) m_pendingRewards.Remove(reward);
    View()->SetWonRewards(m_pendingRewards);
}

}  // namespace world
