#include "game/world/flow/avatar_move.h"

#include "game/account/facets/property_portfolio.h"
#include "game/board/actions/board_action_service.h"
#include "game/board/runtime/board_service.h"
#include "game/world/board/avatar_view.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/flow/tile_action_feature_junction.h"
#include "kit/framework/signals/signal_service.h"

namespace world {

using VisitContext = account::GameAccountPropertyPortfolio::Context;

FSAvatarTravel::FSAvatarTravel(WorldSceneServices& services, int cameraBid)
    : FSWorldBase(services),
      m_followModule(services.cameraSettingsProvider->FollowCameraSettings, *services.worldPlayerProvider),
      m_worldCameraFollowContestant(BidForCamera(m_followModule, cameraBid, WorldCameraUtils::k_followCameraContestantName)) {
    m_viewProvider = std::make_unique<framework::NewFlowViewProvider<FVAvatarMove>>();
}

void FSAvatarTravel::StateEntry_Active() {
    m_services.tileInteractionListenerService->TileInteractionEvent.Add(this, &FSAvatarTravel::OnTileInteracted);
    WorldCameraControlArbitrator& camera = m_services.cameraService->ControlArbitrator();
    if (!m_travel) camera.RemoveAllContestants();
    camera.AddContestant(m_worldCameraFollowContestant);
    FSWorldBase::StateEntry_Active();
    if (!m_travel) m_travel = Travel();
}

void FSAvatarTravel::StateUpdate_Active() {
    if (m_travel && !m_travel->IsCompleted()) return;
    if (m_travel && engine::Guarded("Moving the token", [this] { m_travel->Result(); })) {
        OnArrived();
    } else {
        Stack()->Pop();
    }
}

void FSAvatarTravel::StateExit_Active() {
    m_services.tileInteractionListenerService->TileInteractionEvent.Remove(this, &FSAvatarTravel::OnTileInteracted);
}

void FSAvatarTravel::OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType) {
    if (behaviourType == board::Behaviours::Stopped) m_stoppedOnTile = tile;
    m_services.signalProvider->Fire(board::OnTileInteractedSignal{tile, behaviourType});
}

engine::Task<> FSAvatarMove::Travel() {
    const board::BoardService& board = *m_services.boardService;
    const int destination = board.CurrentBoardInfo()->GetIndexOfOffsetTile(board.AvatarModel().TileId, m_moveAmount);
    const auto opponents = board.BoardActionService().Opponents();
    dynamic_cast<AvatarView&>(board.PlayerAvatarPresenter().View()).ProhibitFinishMoveJump =
        opponents && opponents->IsActive() && opponents->OpponentTileIndices().Contains(destination);
    co_await board.MainController().MoveAvatarAsync(m_moveAmount);
}

void FSAvatarMove::StateEntry_Active() {
    m_services.boardService->BoardTraversalStrategy().SetPauseState(!m_followUps.empty());
    FSAvatarTravel::StateEntry_Active();
}

void FSAvatarMove::OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType) {
    // Go tells twice that it has been passed.
    if (behaviourType == board::Behaviours::Passed && m_followUps.empty()) {
        if (const auto followUp = TileActionFeatureJunction::TryCreatePassingFlow(m_services, tile)) Interrupt(*followUp);
    }
    FSAvatarTravel::OnTileInteracted(tile, behaviourType);
}

void FSAvatarMove::Interrupt(FlowState& followUp) {
    m_services.boardService->BoardTraversalStrategy().SetPauseState(true);
    m_followUps.Add(&followUp);
}

void FSAvatarMove::StateUpdate_Active() {
    if (m_followUps.empty()) return FSAvatarTravel::StateUpdate_Active();
    FlowState& followUp = *m_followUps.front();
    m_followUps.RemoveAt(0);
    Stack()->Push(m_services.boardService->IsBlockingTileActions() ? NewState<FSWaitForTileActionBlockers>(followUp) : followUp);
}

void FSAvatarMove::OnArrived() {
    if (m_services.boardService->IsBlockingTileActions()) {
        Stack()->Push(NewState<FSWaitForTileActionBlockers>(nullptr));
    } else {
        Stack()->Swap(TileActionFeatureJunction::Create(m_services, m_stoppedOnTile, VisitContext::k_stoppedOnProperty, true, true));
    }
}

engine::Task<> FSAvatarTeleport::Travel() {
    const board::BoardService& board = *m_services.boardService;
    co_await board.MainController().TeleportAvatarAsync(*board.BoardPresenter().GetTile(m_targetTileIndex));
}

void FSAvatarTeleport::OnArrived() {
    Stack()->Swap(TileActionFeatureJunction::Create(m_services, m_stoppedOnTile, VisitContext::k_teleportedToProperty, false, false));
}

void FSWaitForTileActionBlockers::StateUpdate_Active() {
    if (m_services.boardService->IsBlockingTileActions()) return;
    if (m_nextFlowState) {
        Stack()->Swap(*m_nextFlowState);
    } else {
        Stack()->Pop();
    }
}

}  // namespace world
