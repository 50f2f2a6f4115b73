#include "game/match_scene/match_game_session_service.h"

#include <limits>

#include "game/events/core/deferred_event_services.h"
#include "game/match_scene/boosts/boost_placement_modes.h"
#include "game/match_scene/boosts/win_streak_boosts.h"
#include "game/match_scene/entity_debug_view.h"
#include "game/match_scene/hero_mode/hero_mode.h"
#include "game/match_scene/match_game_observer.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "kit/framework/flow/flow_service.h"
#include "match3/core/grid/grid.h"
#include "match3/core/session/commands.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/framework/game_message_service.h"

namespace match_scene {

using Mode = ZELKMatchGameSessionModeEnum;

MatchGameSessionService::MatchGameSessionService(match3::MatchLife& match, MatchGameSessionAdapter& adapter,
                                                 const match_scene::LevelParameters& levelParameters, const Services& services)
    : m_match(match),
      m_adapter(adapter),
      m_levelParameters(levelParameters),
      m_services(services),
      m_session(match.New<match3::MatchGameSession>(match, adapter, services.debugDrawer,
                                                    match3::RNG(match.Random().Int(std::numeric_limits<int>::max())))) {
    const auto flags = services.gameConfigurationService.TryGetValue(config::GameConfigurationStringEnum::TilvexConfiguration);
    m_session.SetConfiguration(match3::MatchGameConfiguration(flags.value_or(std::string(match3::MatchGameConfiguration::k_Fix2266))));
    m_session.AddCommandFilter(m_services.matchGameManagerService.CommandFilterList);
    m_session.ModeChangedEvent.Add(this, &MatchGameSessionService::OnModeChanged);
    m_session.CommandProcessedEvent.Add(this, &MatchGameSessionService::OnCommandProcessed);
}

void MatchGameSessionService::OnModeChanged(engine::Maybe<match3::IMatchGameSessionMode>) {
    m_isModeTold = false;
    TellMode();
}

// Tells the tutorial which mode the board is in. Modes in which it is the player's turn are told only once the board is free, and
// again when a screen that covered it has closed.
void MatchGameSessionService::TellMode() {
    const bool isHisTurn = IsActiveMode(Mode::WaitForFTUE) || IsActiveMode(Mode::OpenPlay);
    const bool canBeTold = m_session.Mode() && (!isHisTurn || IsBoardFree());
    if (std::exchange(m_isModeTold, canBeTold) || !canBeTold) return;
    m_services.gameMessageService.ReceiveMatchGameSessionModeChangedMessage(m_session.Mode()->Key(), m_levelParameters);
}

// Whether the player can play on the board at once: no boosts wait to be placed, and no screen lies over the board or is about to.
bool MatchGameSessionService::IsBoardFree() const {
    const match3::IGrid& grid = m_session.Grid();
    const framework::FlowStack& screens = m_services.flowService.Stack();
    const auto top = screens.Top();
    return !grid.requestPlacePreGameBoosts && !grid.requestPlacePlayOnBoosts && !grid.requestPlaceWinStreakBoosts && !screens.UnderTop() &&
           (!top || top->CurrentState() == framework::FlowStateFSMStateEnum::Active);
}

void MatchGameSessionService::OnCommandProcessed(const match3::IGridCommand& command) {
    // Pressing down has the same text as a tap, but a player who then drags the finger away hasn't done the tap that a tutorial
    // waits for.
    if (dynamic_cast<const match3::PressDownCommand*>(&command)) return;
    m_services.gameMessageService.ReceiveMatchGameCommandProcessedMessage(command.ToText());
}

void MatchGameSessionService::Initialise() {
    m_session.Initialise();
    m_session.Grid().requestPlacePreGameBoosts = !m_levelParameters.activePreGameBoosts.empty();
    AddModes();
    SetUpBackground();
    if (m_entityDebugView) m_entityDebugView->SetGrid(m_session.Grid());
    m_sessionFrames = -1;
}

void MatchGameSessionService::SetUpBackground() {
    const MatchGameBackground& usual = m_services.backgrounds.ForBoard(m_services.gameAccountService.Account().Board().GetBoardIndex());
    m_backgroundArbitrator.AddContestant(std::make_shared<MatchGameBackgroundArbitrationContestant>(usual.Priority, usual));
    m_services.backgroundHandler.ApplyBackground(m_backgroundArbitrator.CurrentValue());
}

void MatchGameSessionService::AddModes() {
    const auto add = [this](match3::IMatchGameSessionMode& mode, bool isActive = false) { m_session.TryAddMode(mode, isActive); };
    const Services& s = m_services;
    add(m_match.New<MatchGameWaitForHeraldMode>(), true);
    add(m_match.New<MatchGameWaitForFTUEMode>(s.matchGameManagerService));
    add(m_match.New<MatchGamePreGameBoostPlacementMode>(m_session, m_levelParameters.activePreGameBoosts, s.gameAccountService));
    add(m_match.New<MatchGameSessionOpenPlayMode>(s.matchGameHintService, s.highlighting));
    add(m_match.New<MatchGameInGameBoostPlacementMode>());
    add(m_match.New<MatchGameShuffleMode>());
    add(m_match.New<MatchGamePlayOnBoostPlacementMode>(m_session, s.playOnService));
    add(m_match.New<MatchGameWinStreakBoostPlacementMode>(m_session, s.winStreakService, s.matchGameObserver, s.flowService));
    add(m_match.New<MatchGameHeroModeBoostPlacementMode>(m_session, s.heroModeService, s.matchGameManagerService, s.flowService));
    add(m_match.New<MatchGameHeroModeBoostActivationMode>(s.heroModeService, s.flowService));
}

bool MatchGameSessionService::IsActiveMode(Mode mode) const {
    const auto* const active = dynamic_cast<const ZELKMatchGameSessionModeBase*>(m_session.Mode().Get());
    return active && active->IsSessionMode(mode);
}

void MatchGameSessionService::Update() {
    if (!m_sessionFrames) return;
    // Only after the HUD's first frame do its counters stand in their places.
    if ((*m_sessionFrames)++ == 0) m_session.OnUIReady();
    m_session.Update(m_match.Time().Delta() * m_timeScale);
    TellMode();
}

void MatchGameSessionService::OnMatchEnded(MatchOutcome outcome) {
    engine::Guarded("A level's result", [&] { m_services.gameMessageService.ReceiveMatchGameResultMessage(outcome); });
    m_services.matchGameManagerService.OnMatchResult({outcome, m_levelParameters.difficulty});
    m_services.postMatchGameObservationReactor.CollectAndBankEventProgress();
    m_services.gameAccountService.Account().SaveOnDevice();
    m_services.scoreSender.SendScoresToLeaderboard();
    // The player may have gone on meanwhile on another device. Then he chooses between the two games before he is shown what this
    // level has brought.
    m_services.conflicts.LookAtBackend();
}

}  // namespace match_scene
