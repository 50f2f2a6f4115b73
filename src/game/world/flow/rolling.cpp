#include "game/world/flow/rolling.h"

#include "engine/app/engine.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/camera/world_player_provider.h"
#include "game/world/flow/avatar_move.h"
#include "game/world/flow/double_roll.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/account/game_account_service.h"
#include "rules/analytics/signals/board_signals.h"
#include "rules/board/actions/board_action_service.h"
#include "rules/board/board_info_service.h"
#include "rules/board/data/board_settings.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/game_configuration_service.h"

namespace world {

void FVPlayerTokenFocus::StateEntry_Presenting() {
    FVSharedUI::StateEntry_Presenting();
    WorldCameraService& camera = *m_services->cameraService;
    m_cameraTweenModule.SetTween(
        m_services->cameraSettingsProvider->FlightToPlayer(camera.WorldCamera(), m_services->worldPlayerProvider->CameraFocusPosition()));
    camera.ControlArbitrator().AddContestant(m_cameraTweenContestant);
}

void FVPlayerTokenFocus::StateUpdate_Presenting() {
    if (m_cameraTweenModule.Completed()) FVSharedUI::StateUpdate_Presenting();
}

void FVPlayerTokenFocus::StateExit_Dismissing() {
    m_services->cameraService->ControlArbitrator().RemoveContestant(m_cameraTweenContestant);
    FVSharedUI::StateExit_Dismissing();
}

FSRolling::FSRolling(WorldSceneServices& services) : Screen(services) {
    services.boardService->DiceRoller().SetNumDice(services.numDiceProviderService->GetNumDice());
}

void FSRolling::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    // the idle board sets this when it is left, but an introduction may roll before there was an idle board
    m_services.boardService->PlayerMoveInProgress = true;
    m_services.boardService->IsTurnInProgress = true;
    const board::BoardService& board = *m_services.boardService;
    m_rollWaitDuration = board.DiceRoller().MaximumRollDuration() * board.BoardTravelSettings().RollWaitMultiplier;
    m_waitingForRoll = true;
    board.MainController().TriggerRoll();
}

void FSRolling::StateUpdate_Active() {
    if (!m_waitingForRoll) return;
    m_rollWaitDuration -= m_services.stage->GetEngine().Time().Delta();
    const board::BiasableDiceRoller& roller = m_services.boardService->DiceRoller();
    const auto& request = roller.CurrentRollRequest();
    if (m_rollWaitDuration > 0 || !request || !request->IsCompleted()) return;

    m_waitingForRoll = false;
    // A roll that failed is logged and costs nothing, and the board waits for the next.
    if (!engine::Guarded("Rolling the dice", [&] { request->Result(); })) {
        m_services.boardService->RollActionPurchaseHandler().RefundRollActionPurchase();
        Stack()->Pop();
        return;
    }
    OnDiceRollComplete(roller.DiceRollsIdentical());
}

void FSRolling::OnDiceRollComplete(bool doubleRolled) {
    const board::BoardService& board = *m_services.boardService;
    const board::IBoardInfo& boardInfo = *board.CurrentBoardInfo();
    const int tileOffset = board.DiceRoller().RolledAmount();
    const board::ITileInfo& destination = *boardInfo.GetTileInfo(boardInfo.GetIndexOfOffsetTile(board.AvatarModel().TileId, tileOffset));
    CountRoll(destination, doubleRolled);
    // The third die is used up, also when the feature that gave it is no more.
    if (const auto opponents = board.BoardActionService().Opponents()) opponents->SetExtraDieAvailable(false);
    m_services.signalProvider->Fire(analytics::DiceRollSignal{tileOffset, destination, doubleRolled});

    if (doubleRolled &&
        m_services.gameConfigurationService->TryGetValue(config::GameConfigurationBoolEnum::DoubleRollsAwardDice).value_or(true)) {
        Stack()->Swap(NewState<FSDoubleRoll>(true));
    } else {
        Stack()->Swap(NewState<FSAvatarMove>(tileOffset));
    }
}

void FSRolling::CountRoll(const board::ITileInfo& destination, bool doubleRolled) const {
    account::GameAccount& account = m_services.accountService->Account();
    account.StatsCounter().IncrementStat(account::GameStatsEnum::TotalLifetimeDiceRolls);
    const auto tile = destination.As<board::IPropertyTileInfo>();
    const auto level = tile ? account.PropertyPortfolio().TryGetPropertyLevel(tile->Property()) : std::nullopt;
    const bool hasHotel = level && *level >= m_services.boardInfoService->GlobalBoardSettings().HousesRequiredForHotel();
    if (!hasHotel) account.Board().Stats.IncrementStat(account::CurrentActiveBoardStatsEnum::TileTypeVisitationCadenceCounter);
    account.Board().IncrementDiceRolls(doubleRolled);
}

void FSMoveTo::StateUpdate_Active() {
    const board::BoardService& board = *m_services.boardService;
    Stack()->Swap(
        NewState<FSAvatarMove>(CalculateMovementRequired(board.AvatarModel().TileId, m_targetTile, board.CurrentBoardInfo()->TileCount())));
}

}  // namespace world
