/*
 * Runs a level from its setup to its end. The first state prepares the session, makes sure that a
 * life is at stake and swaps itself for the session state. That one listens to the adapter, keeps
 * what it hears as flags, and acts on them in its active update once the grid allows it: a win
 * pushes the herald, running out of moves asks whether to play on, and a refusal leads to the lost
 * popup. After a win it stays on the stack, since the messages that lead on to hero mode or the
 * won popup are handled here.
 */
#include "match_scene/match_game_session_flow.h"

#include "account/hero_mode_service.h"
#include "account/match_game_manager_service.h"
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/grid.h"
#include "match3/core/objectives_progress.h"
#include "match_scene/heralds.h"
#include "match_scene/hero_mode.h"
#include "match_scene/hero_mode_placement.h"
#include "match_scene/level_lost_popup.h"
#include "match_scene/level_quit_popup.h"
#include "match_scene/level_won_popup.h"
#include "match_scene/lives_popups.h"
#include "match_scene/match_camera.h"
#include "match_scene/match_game_observer.h"
#include "match_scene/match_game_session_adapter.h"
#include "match_scene/match_game_settings.h"
#include "match_scene/match_hud.h"
#include "match_scene/match_start.h"

namespace match_scene {

using framework::IFlowMessage;
using framework::SceneNames;
using enum framework::MatchHUDTypes;
using enum PlayOnFlowStateResultEnum;

static const engine::Registered<FMMatchGameSession> s_matchGameSession;

void FSMatchGameInitialise::StateFirstEntry_Active() {
    FSMatchBase::StateFirstEntry_Active();
    // Must come first: the HUD and the camera are given the session and its grid right after.
    m_services.sessionService->Initialise();
    m_services.matchHUDService->Init(m_services.sessionService->Session());
    m_services.cameraService->SetGrid(m_services.sessionService->Session().Grid());
}

// Whoever has no life left waits in the world.
void FSMatchGameInitialise::StateUpdate_Active() {
    // With a life already promised, neither the check for lives nor BeginMatch is run. The retry
    // in the lost popup, for one, has called BeginMatch before this scene loads.
    if (!m_services.playerLivesService->IsLifeDeductionPromised()) {
        if (!m_services.playerLivesService->LivesRemaining()) {
            // The first pass without lives returns false here and offers the refill. If the player
            // comes back still without one, the second pass returns true and sends him to the
            // world.
            if (std::exchange(m_wasRefillOffered, true)) {
                LoadNewSceneWithTransitionFromActiveFlowState(SceneNames::k_world);
            } else {
                Stack()->Push(NewState<FSNoMoreLivesPopupMatchGame>());
            }
            return;
        }
        BeginMatch(*m_services.matchGameManagerService, *m_services.accountService, *m_services.playerLivesService,
                   *m_services.winStreakService, MatchStartReason::Default);
    }
    m_services.sessionService->Session().TrySetMode(engine::EnumName(ZELKMatchGameSessionModeEnum::WaitForFTUE));
    Stack()->Swap(NewState<FSMatchGameSession>());
}

void FSMatchGameInitialise::StateEntry_Backgrounding() {
    FSMatchBase::StateEntry_Backgrounding();
    // The popup for lives only covers this state and doesn't detach it, so the lock has to go here
    // as well, or the popup would wait behind the transition.
    m_services.transitionService->TryTearOffTransitionLock();
}

void FSMatchGameInitialise::StateEntry_Detaching() {
    FSMatchBase::StateEntry_Detaching();
    m_services.transitionService->TryTearOffTransitionLock();  // the cover may go
}

FSMatchGameSession::FSMatchGameSession(MatchGameSceneServices& services) : FSMatchBase(services) {
    m_viewProvider = std::make_unique<framework::FindMonoInSceneViewProvider<FMMatchGameSession>>(*services.stage);
}

void FSMatchGameSession::StateEntry_Attaching() {
    FSMatchBase::StateEntry_Attaching();
    MatchGameSessionAdapter& adapter = m_services.sessionService->Adapter();
    adapter.OnAllObjectivesComplete.Add(this, &FSMatchGameSession::OnAllObjectivesComplete);
    adapter.OnNotifyNoMovesRemaining.Add(this, &FSMatchGameSession::OnNoMovesRemaining);
    // The level may have ended while another state placed a boost.
    match3::IMatchGameSession& session = m_services.sessionService->Session();
    // Read from the session itself, because notices sent while this state was not listening are
    // lost to it.
    m_allObjectivesCompleteNotified = session.Objectives().IsComplete();
    m_noMovesRemainingNotified = session.Moves() == 0;
    // The state can attach more than once in a level; an observer that is already monitoring is
    // left to go on.
    if (!m_services.matchGameObserver->IsMonitoring()) m_services.matchGameObserver->StartMonitoringLevel(session);
}

void FSMatchGameSession::StateExit_Detaching() {
    FSMatchBase::StateExit_Detaching();
    MatchGameSessionAdapter& adapter = m_services.sessionService->Adapter();
    adapter.OnAllObjectivesComplete.Remove(this, &FSMatchGameSession::OnAllObjectivesComplete);
    adapter.OnNotifyNoMovesRemaining.Remove(this, &FSMatchGameSession::OnNoMovesRemaining);
}

void FSMatchGameSession::StateUpdate_Active() {
    match3::IMatchGameSession& session = m_services.sessionService->Session();
    // A win waits for the grid to settle. The outcome flag keeps the herald from being pushed
    // again when this state is active once more.
    if (m_allObjectivesCompleteNotified && !m_levelOutcomeDetermined && session.GridHasSettled()) {
        EndMatch(MatchOutcome::Won);
        Stack()->Push(NewState<FSLevelCompletedHerald>());
        return;
    }
    // Completed objectives shut this branch out, so a last move that reaches the goal wins
    // although no moves are left. Otherwise it waits while progress may still occur, as pieces in
    // motion could yet complete the level.
    if (!m_allObjectivesCompleteNotified && m_noMovesRemainingNotified && !session.ProgressMayOccur()) {
        // Cleared so that one notice brings up one herald.
        m_noMovesRemainingNotified = false;
        // Reset before the question is put, so that an older answer can't be taken for the new
        // one.
        PlayOnResult.Result = NoResult;
        Stack()->Push(NewState<FSOutOfMovesHerald>(PlayOnResult));
        return;
    }
    FSMatchBase::StateUpdate_Active();
    ActOnPlayOnResult();
}

void FSMatchGameSession::ActOnPlayOnResult() {
    // Taken and cleared in one step, so a refusal ends the match once. Any other result needs
    // nothing here, and play simply goes on.
    const PlayOnFlowStateResultEnum result = std::exchange(PlayOnResult.Result, NoResult);
    if (result != Rejected) return;
    EndMatch(MatchOutcome::Lost);
    // Swapped where the win pushes: a lost match has no more use for the session state.
    Stack()->Swap(NewState<FSLevelLostPopup>());
}

void FSMatchGameSession::EndMatch(MatchOutcome outcome) {
    // From here on the win branch is closed and the hero mode messages are accepted.
    m_levelOutcomeDetermined = true;
    m_services.matchGameObserver->RecordMatchOutcome(outcome);
    m_services.sessionService->OnMatchEnded(outcome);
}

IFlowMessage::ProcessResult FSMatchGameSession::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_settingsMessage) {
        Stack()->Push(NewState<FSMatchGameSettings>());
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    if (message.AsString() == k_debugLevelRestartButtonPressed) {
        // Tells the manager directly, without the BeginMatch that the other starts go through.
        m_services.matchGameManagerService->OnMatchStart(MatchStartReason::FromRetry);
        LoadNewSceneWithTransitionFromActiveFlowState(SceneNames::k_matchGame);
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    if (message.AsString() == k_debugLevelQuitButtonPressed) {
        Stack()->Push(NewState<FSLevelQuitPopup>());
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    const auto* const placement = dynamic_cast<const HeroModeBoostPlacementMessage*>(&message);
    // Before the outcome is determined the message is not taken here and goes on to the base.
    if (placement && m_levelOutcomeDetermined) {
        if (placement->HeroModeBoostPlacementMode.TryBegin()) {
            Stack()->Push(NewState<FSHeroModeBoostPlacement>(placement->HeroModeBoostPlacementMode));
        }
        // Reported as handled even when TryBegin refuses, so the message doesn't travel on.
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    if (dynamic_cast<const HeroModeSkipMessage*>(&message) && m_levelOutcomeDetermined) {
        // Hero mode is closed even though it was skipped, and before the won popup comes up.
        m_services.heroModeService->OnHeroModeCompleted();
        Stack()->Push(NewState<FSLevelWonPopup>());
        return IFlowMessage::ProcessResult::OK_ActionedExclusive;
    }
    return FSMatchBase::ProcessMessage(message);
}

void FMMatchGameSession::Describe(engine::Fields& f) { f("SharedButtonVariants", m_sharedButtonVariants); }

engine::List<framework::IFlowInput*> FMMatchGameSession::GetEmbeddedInputs() const {
    engine::List<framework::IFlowInput*> inputs = FlowViewMono::GetEmbeddedInputs();
    for (const auto& variants : m_sharedButtonVariants) {
        // Only the first button of each set of variants is added; a set without one is passed
        // over.
        if (const auto button = variants.GetFirst()) inputs.Add(button.Get());
    }
    return inputs;
}

std::unique_ptr<framework::FlowView> FMMatchGameSession::CreateFlowView() { return std::make_unique<FVMatchGameSession>(*this); }

FVMatchGameSession::PreferencesList FVMatchGameSession::SharedUIPrefs() const {
    // The defaults are 0 and false; the objectives and the bottom bar are the exceptions listed
    // for play.
    return framework::EnumArbitrationManager<framework::MatchHUDTypes, int, bool>::All(0, false,
                                                                                       {{Objectives, 1, true}, {MatchBottomBar, 1, true}});
}

}  // namespace match_scene
