#include "game/world/flow/avatar_move.h"

#include "game/hud/world_hud.h"
#include "game/world/board/avatar_view.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/flow/tile_action_feature_junction.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/facets/property_portfolio.h"
#include "rules/board/runtime/board_service.h"

namespace world {

using VisitContext = account::GameAccountPropertyPortfolio::Context;

void FVAvatarMove::StateExit_Presenting() {
    FVSharedUI::StateExit_Presenting();
    m_services->worldHUDService->View().RestPlayButtons();
}

void FVAvatarMove::StateEntry_Dismissing() {
    m_services->worldHUDService->View().WakePlayButtons();
    FVSharedUI::StateEntry_Dismissing();
}

FSAvatarTravel::FSAvatarTravel(WorldSceneServices& services, int cameraBid)
    : Screen(services),
      m_followModule(services.cameraSettingsProvider->FollowCameraSettings, *services.worldPlayerProvider),
      m_worldCameraFollowContestant(BidForCamera(m_followModule, cameraBid, WorldCameraUtils::k_followCameraContestantName)) {}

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
        m_services.boardService->RollActionPurchaseHandler().RefundRollActionPurchase();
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

engine::Maybe<board::OpponentAvatarPresenter> FSAvatarTravel::OpponentOn(int tileIndex) const {
    return m_services.opponentEncounters ? m_services.opponentEncounters->TryGetOpponentOnTile(tileIndex) : nullptr;
}

engine::Task<> FSAvatarMove::Travel() {
    const board::BoardService& board = *m_services.boardService;
    m_playerAvatarSourceTile = board.AvatarModel().TileId;
    const auto host = OpponentOn(board.CurrentBoardInfo()->GetIndexOfOffsetTile(m_playerAvatarSourceTile, m_moveAmount));
    dynamic_cast<AvatarView&>(board.PlayerAvatarPresenter().View()).ProhibitFinishMoveJump = static_cast<bool>(host);
    co_await board.MainController().MoveAvatarAsync(m_moveAmount);
}

void FSAvatarMove::StateEntry_Active() {
    m_services.boardService->BoardTraversalStrategy().SetPauseState(!m_followUps.empty());
    FSAvatarTravel::StateEntry_Active();
}

void FSAvatarMove::OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType) {
    // Go reports twice that it has been passed; only the first report counts.
    if (behaviourType == board::Behaviours::Passed && m_followUps.empty()) {
        if (const auto followUp = TileActionFeatureJunction::TryCreatePassingFlow(m_services, tile)) Interrupt(*followUp);
    }
    FSAvatarTravel::OnTileInteracted(tile, behaviourType);
    if (m_services.opponentEncounters) MeetOpponents(tile.IndexOnBoard(), behaviourType);
}

void FSAvatarMove::MeetOpponents(int tileIndex, const std::string& behaviourType) {
    if (behaviourType == board::Behaviours::Entered) return MakeWayForOpponents(tileIndex);
    const bool hasReached = behaviourType == board::Behaviours::Stopped ||
                            (behaviourType == board::Behaviours::Exited && tileIndex != m_playerAvatarSourceTile);
    const auto opponent = OpponentOn(tileIndex);
    if (!hasReached || !opponent || !MayOvertake()) return;
    ++m_numOvertakeInteractionsThisRoll;
    Interrupt(m_services.opponentEncounters->Overtake(*opponent));
}

void FSAvatarMove::MakeWayForOpponents(int enteredTileIndex) const {
    using Token = board::GameAvatarPresenter;
    constexpr float k_sidestep = 0.2f;  // seconds
    const board::BoardService& board = *m_services.boardService;
    const auto ahead = OpponentOn(enteredTileIndex);
    const bool stepsAside = ahead && !MayOvertake();
    if (stepsAside) {
        board.PlayerAvatarPresenter().MoveLaneAsync(Token::k_leftLaneOffset, k_sidestep);
        ahead->MoveLaneAsync(Token::k_rightLaneOffset, k_sidestep);
    } else if (ahead) {
        ahead->PlayAsyncAnim(AvatarView::k_reverse);
    }
    if (const auto behind = OpponentOn(board.CurrentBoardInfo()->GetIndexOfOffsetTile(enteredTileIndex, -1))) {
        if (!stepsAside) board.PlayerAvatarPresenter().MoveLaneAsync(Token::k_centreLaneOffset, k_sidestep);
        behind->MoveLaneAsync(Token::k_centreLaneOffset, k_sidestep);
    }
}

bool FSAvatarMove::MayOvertake() const {
    return m_numOvertakeInteractionsThisRoll < m_services.opponentEncounters->MaxNumberOfOvertakeInteractionsPerRoll();
}

void FSAvatarMove::Interrupt(FlowState& followUp) {
    m_services.boardService->BoardTraversalStrategy().SetPauseState(true);
    m_followUps.Add(&followUp);
}

void FSAvatarMove::StateUpdate_Active() {
    if (m_followUps.empty()) return FSAvatarTravel::StateUpdate_Active();
    FlowState& followUp = *m_followUps.front();
    m_followUps.RemoveAt(0);
    // Straightens the token: at the end of a hop it is bent for the next one.
    m_services.boardService->PlayerAvatarPresenter().PlayAsyncAnim(AvatarView::k_jumpEnd);
    Stack()->Push(m_services.boardService->IsBlockingTileActions() ? NewState<FSWaitForTileActionBlockers>(followUp) : followUp);
}

void FSAvatarMove::OnArrived() {
    if (m_services.boardService->IsBlockingTileActions() && !std::exchange(m_hasWaitedAtTheEnd, true)) {
        Stack()->Push(NewState<FSWaitForTileActionBlockers>(nullptr));
    } else {
        Stack()->Swap(TileActionFeatureJunction::Create(m_services, m_stoppedOnTile, VisitContext::k_stoppedOnProperty, /*saveLocal*/ true,
                                                        /*saveRemote*/ true));
    }
}

engine::Task<> FSAvatarTeleport::Travel() {
    const board::BoardService& board = *m_services.boardService;
    constexpr float k_flightSeconds = 0.9f;
    co_await board.MainController().TeleportAvatarAsync(*board.BoardPresenter().GetTile(m_targetTileIndex),
                                                        [this] { return m_cameraFlight.Fly(m_services, k_flightSeconds); });
}

void FSAvatarTeleport::StateExit_Active() {
    m_cameraFlight.GiveCameraBack(m_services);
    FSAvatarTravel::StateExit_Active();
}

void FSAvatarTeleport::OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType) {
    FSAvatarTravel::OnTileInteracted(tile, behaviourType);
    const auto opponent = OpponentOn(tile.IndexOnBoard());
    if (opponent && behaviourType == board::Behaviours::Entered) opponent->PlayAsyncAnim(AvatarView::k_reverse);
}

void FSAvatarTeleport::OnArrived() {
    framework::FlowStack& stack = *Stack();
    stack.Swap(TileActionFeatureJunction::Create(m_services, m_stoppedOnTile, VisitContext::k_teleportedToProperty, /*saveLocal*/ false,
                                                 /*saveRemote*/ false));
    // The meeting with the opponent goes on top of the flow stack, so it is shown before what the tile does.
    if (const auto opponent = OpponentOn(m_targetTileIndex)) stack.Push(m_services.opponentEncounters->Overtake(*opponent));
}

void FSWaitForTileActionBlockers::StateUpdate_Active() {
    m_secondsWaited += m_services.stage->GetEngine().Time().UnscaledDelta();
    if (m_services.boardService->IsBlockingTileActions() && m_secondsWaited < k_longestWaitSeconds) return;
    if (m_nextFlowState) {
        Stack()->Swap(*m_nextFlowState);
    } else {
        Stack()->Pop();
    }
}

}  // namespace world
