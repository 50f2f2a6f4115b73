#include "game/world/property/board_complete.h"

#include <limits>
#include <utility>

#include "engine/animation/clip_player.h"
#include "engine/data/type_registry.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/end_of_content/end_of_content_popups.h"
#include "game/rewards/ceremonies/reward_popup_provider.h"
#include "game/world/city/building_marker_service.h"
#include "game/world/flow/small_popups.h"
#include "game/world/introductions/board_introductions.h"
#include "game/world/introductions/initial_property_ceremony.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/analytics/signals/board_signals.h"
#include "rules/board/board_info_service.h"
#include "rules/board/runtime/board_service.h"

namespace world {

using account::RewardHandlingContext;

namespace {

const engine::Registered<FMBoardComplete> s_boardCompletePopup;

constexpr float k_distanceFromAnchor = 0.01f;

WorldHUDBids FadeBehindBoardComplete() { return {{framework::WorldHUDTypes::BackgroundFade, 3, true, "FVBoardComplete"}}; }

}  // namespace

void FSBoardComplete::StateEntry_Attaching() {
    rewards::GrantRewards(m_services, m_rewards, RewardHandlingContext::BoardCompleteContext);
    m_services.signalProvider->Fire(analytics::BoardCompletedSignal{*m_services.accountService, *m_services.boardService});
    const int board = m_services.accountService->Account().Board().GetBoardIndex();
    m_shouldGoToNextBoard = m_services.boardService->TryLeaveCompletedBoard();
    const int next = m_services.accountService->Account().Board().GetBoardIndex();
    if (next != board && m_services.boardInfoService->IsBoardIndexFirstBoard(next)) ResetFirstBoardTutorial();

    View()->SetRewards(m_rewards, m_shouldGoToNextBoard);
    FSWorldBase::StateEntry_Attaching();
}

void FSBoardComplete::ResetFirstBoardTutorial() {
    account::GameAccount& account = m_services.accountService->Account();
    for (const char* tag : {FSBoardIntroduction::k_gameAccountSeenTag, FSInitialPropertyCeremony::k_gameAccountSeenTag})
        account.SetTag(tag, false);
    account.Strings().TryRemove("BoardToken");
    for (const char* key : {"FTUEDiceSeq", "FTUEChanceSeq", "FTUEJailCardPickSeq", "FTUERailroadSeq", "FTUEGoSpinnerSeq"})
        account.Ints().TryRemove(key);
}

void FSBoardComplete::StateUpdate_Active() {
    if (m_isChestOpened) {
        Leave();
    } else {
        FSWorldBase::StateUpdate_Active();
    }
}

// The chest's ceremony lies on top, not in this state's place, so that a pouch in it is opened before the scene ends.
FSWorldBase::ProcessResult FSBoardComplete::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "Close") return FSWorldBase::ProcessMessage(message);
    if (m_rewards.size() > 1) {
        m_isChestOpened = true;
        Stack()->Push(NewState<FSRewardBoardComplete>(m_rewards, View()->ChestType(), m_shouldGoToNextBoard));
    } else {
        Leave();
    }
    return ProcessResult::OK_ActionedExclusive;
}

void FSBoardComplete::Leave() {
    const auto league = m_services.gameBrisaEventService->GetEarliestEventByType<events::EndOfContentEvent>();
    if (m_shouldGoToNextBoard) {
        Stack()->Swap(NewState<FSTravelToNextBoard>());
    } else if (m_services.endOfContentService->IsInEndOfContent() && league &&
               league->StateCategory() == events::EventStateCategory::Active) {
        Stack()->Swap(NewState<events::FSEndOfContentStartPopup>(events::StartPopupVariant::Start, *league));
    } else {
        Stack()->Swap(NewState<FSBoardsContentCompleted>());
    }
}

FSRewardBoardComplete::FSRewardBoardComplete(WorldSceneServices& services, rewards::RewardItems rewards, std::string chestType,
                                             bool isGoingToNextBoard)
    : FSRewardBase(services,
                   {RewardHandlingContext::k_boardCompleteContext,
                    RewardHandlingContext::k_boardCompleteContext,
                    {},
                    account::CurrencyChangeReason::Award},
                   rewards::RewardPopupOfType(*services.stage, rewards::RewardPopupType::BoardComplete), std::move(rewards)) {
    Options.ChestType = std::move(chestType);
    Options.PresentAnimation = rewards::RewardFlowViewAnimationEnum::Odd_Even;
    Options.PresentInstantly = true;
    Options.PreserveArbitrationContestantsUponDismissal = isGoingToNextBoard;
}

void FMBoardComplete::Describe(engine::Fields& f) {
    FMWorldVariant::Describe(f);
    f("CameraFocus", CameraFocus)("Animation", Animation)("CameraFocusSpeed", CameraFocusSpeed)("CameraFocusEase", CameraFocusEase);
    f("LandmarkViewStartedChanging", LandmarkViewStartedChanging)("RotationCameraModuleStart", RotationCameraModuleStart);
    f("RotationCameraModuleEnd", RotationCameraModuleEnd)("ViewPresented", ViewPresented)("Rewards", Rewards)("ChestType", ChestType);
}

std::unique_ptr<framework::FlowView> FMBoardComplete::CreateFlowView() { return std::make_unique<FVBoardComplete>(*this); }

void FVBoardComplete::SetRewards(rewards::RewardItems rewards, bool isGoingToNextBoard) {
    m_rewards = std::move(rewards);
    m_goingToNextBoard = isGoingToNextBoard;
}

engine::Routine FVBoardComplete::PresentSequence() {
    SetObjectActive(true);
    co_yield FlyToAnchor();

    // Attaches the camera to the popup's anchor, where it stays until the scene ends.
    m_services->cameraService->ControlArbitrator().RemoveAllContestants();
    m_services->cameraService->WorldCamera().CameraTransform().SetParent(m_popup.CameraFocus.Get());

    m_popup.LandmarkViewStartedChanging.Raise();
    // The landmark jumps for joy, and then its square is decked out with all that it hasn't got yet.
    m_services->buildingMarkerService->RequestLandmarkViewChange();
    m_popup.Animation->SetEnabled(true);
    m_popup.Animation->Play();
    m_popup.RotationCameraModuleStart.Raise();
    BuildingMarkerService& sites = *m_services->buildingMarkerService;
    while (sites.NumberActiveControllers() > 0) co_yield engine::k_nextFrame;
    sites.RequestBuildingViewIndexSpawn(static_cast<int>(board::PropertyGroupColorEnum::None), {1, 2, 3});
    while (m_popup.Animation->IsPlaying()) co_yield engine::k_nextFrame;
    m_popup.RotationCameraModuleEnd.Raise();

    m_popup.Rewards->Show(m_rewards, m_popup.ChestType);
    m_services->sharedUIService->AddContestants(FadeBehindBoardComplete());
    co_yield FVWorldBase::PresentSequence();
    m_popup.ViewPresented.Raise();
}

engine::Routine FVBoardComplete::FlyToAnchor() {
    const glm::vec3 angles = m_popup.CameraFocus->Euler();
    const WorldCameraPosition end{
        .FocusPosition = m_popup.CameraFocus->Position(), .Distance = k_distanceFromAnchor, .Pitch = -angles.x, .Yaw = angles.y};
    TweenSpecification flight{.CameraEasingFunction = m_popup.CameraFocusEase,
                              .FocusEasingFunction = m_popup.CameraFocusEase,
                              .RateMode = TweenRateMode::Rate,
                              .RateParameter = m_popup.CameraFocusSpeed};
    m_worldCameraTweenControlModule.SetTweenRoundBoard(m_services->cameraService->WorldCamera(), end, flight);
    m_services->cameraService->ControlArbitrator().AddContestant(
        BidForCamera(m_worldCameraTweenControlModule, std::numeric_limits<int>::max() - 1));
    do {
        co_yield engine::k_nextFrame;
    } while (!m_worldCameraTweenControlModule.Completed());

    flight.Set(end);  // the same picture, but with the focus at the camera itself
    m_worldCameraTweenControlModule.SetTween(flight);
    m_worldCameraTweenControlModule.Skip();
}

// Fades the popup out while the chest's ceremony comes in over it.
void FVBoardComplete::StateEntry_Backgrounding() {
    FVWorldBase::StateEntry_Backgrounding();
    GoToAnimation(DismissAnimName());
}

void FVBoardComplete::StateEntry_Foregrounding() {
    SetObjectActive(false);
    QueueTransition(Transition::CompleteForegrounding);
}

engine::Routine FVBoardComplete::DismissSequence() {
    GoToAnimation("DimissClaimButton");
    engine::Routine collecting = m_popup.Rewards->Collect(*m_services, m_rewards, RewardHandlingContext::k_boardCompleteContext);
    while (collecting.Step() || IsAnimating()) co_yield engine::k_nextFrame;
    if (m_goingToNextBoard) co_return;
    GoToAnimation(DismissAnimName());
    while (IsAnimating()) co_yield engine::k_nextFrame;
}

// On the way to the next board the popup stays as it is until the cover of the scene change has come over it.
void FVBoardComplete::StateExit_Dismissing() {
    m_popup.Rewards->DestroyChest();
    if (m_goingToNextBoard) return;
    m_services->sharedUIService->RemoveContestants(FadeBehindBoardComplete());
    FVWorldBase::StateExit_Dismissing();
}

}  // namespace world
