#include "game/world/property/building_ceremony.h"

#include "engine/app/engine.h"
#include "engine/data/type_registry.h"
#include "game/world/board/tile_attachments.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/camera/world_player_provider.h"
#include "game/world/city/building_marker_service.h"
#include "game/world/startup/world_startup_feature_junction.h"
#include "kit/foundation/scene/routine_utils.h"
#include "rules/account/game_account_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/framework/game_message_service.h"

namespace world {

static const engine::Registered<FMBuilding> s_buildingPopup;

void FMBuilding::Describe(engine::Fields& f) {
    FMWorldVariant::Describe(f);
    f("MinimumBuildingCeremonyDuration", MinimumBuildingCeremonyDuration)("MrParcelloAnimationFSMMono", MrParcelloAnimationFSMMono);
}

std::unique_ptr<framework::FlowView> FMBuilding::CreateFlowView() { return std::make_unique<FVBuilding>(*this); }

void FVBuilding::Init(const board::IPropertyTileInfo& tile, Config config) {
    m_propertyTileInfo = tile;
    m_flowViewConfig = config;
    if (!m_popup.MrParcelloAnimationFSMMono) m_flowViewConfig.ShowMrParcello = false;
}

engine::Routine FVBuilding::PresentSequence() {
    m_services->tileAttachmentSystem->HideAllAttachments();
    FlyToSite();
    SetObjectActive(true);
    GoToAnimation(PresentAnimName());
    do {
        co_yield engine::k_nextFrame;
    } while (!m_cameraTweenModule.Completed() || SharedUIAnimator().IsPlaying());

    BuildingMarkerService& sites = *m_services->buildingMarkerService;
    const int level = m_services->accountService->Account().PropertyPortfolio().GetBoardLevel(m_propertyTileInfo->Board()) + 1;
    sites.RequestBuildingViewChangeForPropertyLevel(MarkerID(), level);
    auto lingering = foundation::RoutineUtils::Wait(m_popup, m_popup.MinimumBuildingCeremonyDuration);
    while (lingering.Step() || sites.NumberActiveControllers() > 0) co_yield engine::k_nextFrame;

    if (!m_flowViewConfig.ShowMrParcello) co_return;
    presentation::AnimationFSMMono& mascot = *m_popup.MrParcelloAnimationFSMMono;
    mascot.Object().SetActive(true);
    mascot.GoToState("Appear");
    while (mascot.IsPlayingToEnd()) co_yield engine::k_nextFrame;
}

void FVBuilding::FlyToSite() {
    m_presentTweenSpecification = m_services->cameraSettingsProvider->DefaultBuildingTransitionSettings->TweenSpecification;
    glm::vec3 site{0};
    if (!m_services->buildingMarkerService->TryApplyCameraTweenSpecificationForMarker(MarkerID(), m_presentTweenSpecification, site)) {
        m_presentTweenSpecification.FocusPosition = site;
    }
    FlyRoundBoard(m_presentTweenSpecification);
    m_services->cameraService->ControlArbitrator().AddContestant(m_presentCameraTweenContestant);
}

// Flies to the site round the board, since it may lie at the other end.
void FVBuilding::FlyRoundBoard(const TweenSpecification& flight) {
    const WorldCamera& camera = m_services->cameraService->WorldCamera();
    const float pitch = flight.Pitch.value_or(camera.CurrentPitch), yaw = flight.Yaw.value_or(camera.CurrentYaw);
    const glm::vec3 end =
        camera.SetCurrentPositionFromFocusOffset(*flight.FocusPosition, flight.Distance.value_or(camera.CurrentDistance), pitch, yaw);
    m_cameraTweenModule.SetTweenRoundBoard(camera, {.FocusPosition = end, .Pitch = pitch, .Yaw = yaw}, flight);
}

void FVBuilding::FlyToPlayer() {
    m_flightBack = m_services->cameraSettingsProvider->FlightToPlayer(m_services->cameraService->WorldCamera(),
                                                                      m_services->worldPlayerProvider->CameraFocusPosition());
    m_flightBack.RateMode = m_presentTweenSpecification.RateMode;
    m_flightBack.RateParameter = m_presentTweenSpecification.RateParameter;
    FlyRoundBoard(m_flightBack);
    m_services->cameraService->ControlArbitrator().AddContestant(m_dismissCameraTweenContestant);
}

void FVBuilding::StateEntry_Dismissing() {
    FVWorldBase::StateEntry_Dismissing();
    m_services->tileAttachmentSystem->ShowAllAttachments();
    if (m_flowViewConfig.ShowMrParcello) m_popup.MrParcelloAnimationFSMMono->GoToState("Disappear");

    WorldCameraControlArbitrator& camera = m_services->cameraService->ControlArbitrator();
    if (m_flowViewConfig.DismissCamera) {
        FlyToPlayer();
        RemoveSharedUIContestants();
    } else {
        // Holds the camera until the finished board's ceremony removes all contestants.
        camera.AddContestant(m_passiveCameraContestant);
    }
    camera.RemoveContestant(m_presentCameraTweenContestant);
}

engine::Routine FVBuilding::DismissSequence() {
    do {
        co_yield engine::k_nextFrame;
    } while (m_cameraTweenModule.Tweening() || IsAnimating() || SharedUIAnimator().IsPlaying());
    if (!m_flowViewConfig.DismissCamera) co_return;
    // The picture stays the same, but the camera's focus goes back to where the module that follows the token has it.
    m_cameraTweenModule.SetTween(m_flightBack);
    m_cameraTweenModule.Skip();
}

void FVBuilding::StateExit_Dismissing() {
    m_services->cameraService->ControlArbitrator().RemoveContestant(m_dismissCameraTweenContestant);
    if (m_flowViewConfig.ShowMrParcello) m_popup.MrParcelloAnimationFSMMono->Object().SetActive(false);
    FVWorldBase::StateExit_Dismissing();
}

void FSBuilding::OnViewProvided() {
    View()->Init(m_propertyTileInfo, m_flowViewConfig);
    FSWorldBase::OnViewProvided();
}

void FSBuilding::StateFirstEntry_Active() { m_services.gameMessageService->ReceiveCeremonyEndedMessage("Building"); }

void FSBuilding::StateUpdate_Active() {
    if (m_view && View()->WaitsForClose()) {
        FSWorldBase::StateUpdate_Active();
    } else {
        Stack()->Pop();
    }
}

FSWorldBase::ProcessResult FSBuilding::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "Close") return FSWorldBase::ProcessMessage(message);
    account::GameAccount& account = m_services.accountService->Account();
    const bool wasSeen = account.Tags().Contains(k_gameAccountSeenTag);
    account.SetTag(k_gameAccountSeenTag, true);
    if (wasSeen || !m_services.gameConfigurationService->IsMatchLevelFirstIntroConfigured()) {
        Stack()->Pop();
    } else {  // shows the screens that have waited for the first buildings
        Stack()->Swap(WorldStartupFeatureJunction::Create(m_services, std::make_shared<framework::PopFlowFeature>(0)));
    }
    return ProcessResult::OK_ActionedExclusive;
}

}  // namespace world
