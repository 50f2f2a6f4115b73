/*
 * Plays this game for AutobotService through the callbacks of one ClientActionMap, where a call
 * takes one small step. The step depends on what the stage and the open session show at that
 * moment, so one that fails can be tried again at the bot's next action. While moves and
 * objectives remain, the chosen mode's action plays the level; otherwise TryProgressToGameplay
 * leaves a finished level or heads for the next one. The steps share m_lastActionDescriptor, the
 * text that the bot reports as its current move.
 */
#include "app/qa/autobot/autobot_regular_progression.h"

#include "app/bootstrap/startup/permissions_popup.h"
#include "app/qa/autobot/autobot_service.h"
#include "app/qa/autobot/autobot_settings.h"
#include "app/qa/autoplay/autoplay_utility.h"
#include "app/qa/terms_acceptor.h"
#include "game/match_scene/match_game_scene_mono.h"
#include "game/match_scene/match_game_session_service.h"
#include "game/match_scene/popups/level_entry_popup.h"
#include "game/match_scene/popups/level_lost_popup.h"
#include "game/match_scene/popups/level_won_popup.h"
#include "game/match_scene/popups/lives_popups.h"
#include "game/match_scene/popups/play_on_popup.h"
#include "game/world/autobot/board_auto_bot.h"
#include "game/world/introductions/board_introductions.h"
#include "game/world/introductions/board_token_select.h"
#include "game/world/introductions/board_token_selection_view.h"
#include "game/world/world_scene_mono.h"
#include "kit/framework/flow/flow_input.h"
#include "kit/framework/flow/flow_stack.h"
#include "match3/core/objectives/objectives_progress.h"
#include "rules/account/game_account_service.h"
#include "rules/account/lives/player_lives_service.h"

namespace qa {

using framework::SceneNames;
using match_scene::MatchGameSessionService;

// The session service of the open level, once its board stands; none elsewhere.
static engine::Maybe<MatchGameSessionService> FindSessionService() {
    const auto scene = match_scene::MatchGameSceneMono::Instance();
    const auto service = scene ? scene->Services().sessionService : nullptr;
    // A service that isn't initialised yet counts as none, so callers reach Session() only once it
    // is ready.
    return service && service->IsInitialised() ? service : nullptr;
}

// Services is copied, but it holds references: the stage and both services must outlive this
// object, just as the settings must.
AutobotRegularProgression::AutobotRegularProgression(const AutobotSettings& settings, const Services& services)
    : m_settings(settings), m_services(services), m_bestMovePlayer(settings) {}

// The callbacks capture `this`, so this object must outlive every copy of the map and stay where
// it is in memory. Only BestMove and Skip have an action here, and the service looks its mode up
// in that list once a level is in play. captureLevelAttempt is left empty, which the service takes
// as "no attempt to report".
ClientActionMap AutobotRegularProgression::CreateActionMap() {
    return {.id = m_settings.RegularProgression.Name,
            .description = m_settings.RegularProgression.Description,
            .setLevel = [this](int index) { SetLevel(index); },
            .tryProgressToGameplay = [this] { TryProgressToGameplay(); },
            .getCurrentLevel = [this] { return GetLevel(); },
            .modeToActionMap = {{AutobotGameplayMode::BestMove, [this] { PerformBestMove(); }},
                                {AutobotGameplayMode::Skip, [this] { PerformDebugWin(); }}},
            .inGameplay = [this] { return InGameplay(); },
            .inBootflow = [this] { return InBootFlow(); },
            .tryResolvebootflow = [this] { TryResolveBootFlow(); },
            .getCurrentMoveDescriptor = [this] { return m_lastActionDescriptor; },
            .isResultDue = [this] { return IsResultDue(); },
            .canUpdateLevels = true};
}

int AutobotRegularProgression::GetLevel() const { return m_services.gameAccountService.Account().MatchGameProgress().GetLevelIndex(); }

// Writes the same index that GetLevel reads, so a level chosen by the bot takes the place of the
// account's own progress.
void AutobotRegularProgression::SetLevel(int index) { m_services.gameAccountService.Account().MatchGameProgress().SetLevelIndex(index); }

bool AutobotRegularProgression::InBootFlow() const { return IsSceneActive(m_services.stage, SceneNames::k_startup); }

// The text is set whether or not the terms could be accepted; the service calls this again at
// later actions for as long as the startup scene is active.
void AutobotRegularProgression::TryResolveBootFlow() {
    m_lastActionDescriptor = "UI Navigation: Booting into Main Scene";
    TermsAcceptor::TryAccept(m_services.stage, m_settings.LauncherSceneInputs.LandingScreenPermissionsAccept);
}

// With 0 moves left or all objectives met this is false although the level is still open. The
// service then turns to TryProgressToGameplay, which answers the popups at the level's end.
bool AutobotRegularProgression::InGameplay() const {
    const auto service = FindSessionService();
    return service && service->Session().Moves() >= 1 && !service->Session().Objectives().IsComplete();
}

// Does more than ask: it switches off the tutorial service at each call and may press a popup
// away. Until the session is in OpenPlay it answers false, and the calling action gives up its
// turn and tries again at the next one.
bool AutobotRegularProgression::HasGameplayStarted(const MatchGameSessionService& service) {
    world::BoardAutoBot::DisableGameFTUEService();
    if (service.IsActiveMode(match_scene::ZELKMatchGameSessionModeEnum::OpenPlay)) return true;
    m_lastActionDescriptor = "Waiting for Gameplay to start";
    // The popup closes by itself only when all lives are back, but one life is enough to go on.
    if (GetServiceOfType<account::PlayerLivesService>()->LivesRemaining()) {
        TryPressButtonOnFlowView<match_scene::FMNoMoreLivesPopup>(match_scene::FSNoMoreLivesPopupMatchGame::k_dismissPopupButtonID);
    }
    return false;
}

void AutobotRegularProgression::PerformDebugWin() {
    const auto service = FindSessionService();
    if (!service || !HasGameplayStarted(*service)) return;
    // Ends the level through the session itself, without making moves. The popups that follow are
    // left to LeaveLevel.
    service->Session().Win();
    m_lastActionDescriptor = "Action: Debug Win";
}

void AutobotRegularProgression::PerformBestMove() {
    const auto service = FindSessionService();
    if (!service || !HasGameplayStarted(*service)) return;
    // No forecast comes back while the board is still evaluating its moves or has none to offer.
    // The previous text then stays, and the next action asks again.
    if (const auto forecast = m_bestMovePlayer.TryPlayMove(service->Session())) m_lastActionDescriptor = forecast->GetDescription();
}

// The service holds back its choice of level while this is true. The play-on popup isn't among the
// checks: while it alone is open, the result still counts as due.
bool AutobotRegularProgression::IsResultDue() const {
    return IsSceneActive(m_services.stage, SceneNames::k_matchGame) &&
           !GetFlowViewOfTypeInScene<match_scene::FMLevelWonPopup>(m_services.stage) &&
           !GetFlowViewOfTypeInScene<match_scene::FMLevelLostPopup>(m_services.stage);
}

void AutobotRegularProgression::TryProgressToGameplay() {
    // Pressing buttons has to wait until the transition is over. After that the active scene
    // decides the step; in a scene other than these two nothing happens until a later action.
    if (m_services.gameTransitionService.IsLoading()) return;
    if (IsSceneActive(m_services.stage, SceneNames::k_matchGame)) LeaveLevel();
    if (IsSceneActive(m_services.stage, SceneNames::k_world)) GoToNextLevel();
}

void AutobotRegularProgression::LeaveLevel() {
    m_lastActionDescriptor = "UI Navigation: End Game Popups";
    const AutobotSettings::GameSceneInputIDs& buttons = m_settings.GameSceneInputs;
    // The chain stops at the first button that could be pressed, so a step dismisses at most one
    // popup. If the player ran out of moves, for example, one step turns down the play-on offer
    // and a later one closes the lost popup.
    TryPressButtonOnFlowView<match_scene::FMLevelWonPopup>(buttons.LevelWonPopupDismissButton) ||
        TryPressButtonOnFlowView<match_scene::FMPlayOnPopup>(buttons.PlayOnPopupDismissButton) ||
        TryPressButtonOnFlowView<match_scene::FMLevelLostPopup>(buttons.LevelLostPopupDismissButton);
}

// Tries the screens in a fixed order and returns after the first press that works, so that the
// next action sees what the press has changed. Introductions come before the play button, and
// LeaveOtherScreen is the last resort when nothing known could be pressed.
void AutobotRegularProgression::GoToNextLevel() {
    m_lastActionDescriptor = "UI Navigation: World Scene UI";
    world::BoardAutoBot::DisableGameFTUEService();

    const AutobotSettings::WorldSceneInputIDs& buttons = m_settings.WorldSceneInputs;
    if (TryPressButtonOnFlowView<world::FMBoardIntroduction>(buttons.BoardIntroductionFTUEButton)) return;
    if (TryPressButtonOnFlowView<world::FMPropertyIntroduction>(buttons.PropertyIntroductionFTUEButton)) return;
    if (GetFlowViewOfTypeInScene<world::FMBoardTokenSelect>(m_services.stage)) {
        const auto tokens = GetFlowViewOfTypeInScene<world::BoardTokenSelectionView>(m_services.stage);
        // If the selection view isn't there or no token could be picked, the attempt goes on with
        // the buttons below.
        if (tokens && tokens->TryDebugSelectAToken()) return;
    }
    if (TryPressButton(buttons.MainHudPlayButton)) return;
    // The level entry popup gets its turn only when the play button of the main HUD couldn't be
    // pressed.
    if (TryPressButtonOnFlowView<match_scene::FMLevelEntryPopup>(buttons.LevelEntryPopupPlayButton)) return;

    LeaveOtherScreen();
}

// Leaves a screen as the board's bot would or, if that doesn't know the screen, with the phone's back key.
void AutobotRegularProgression::LeaveOtherScreen() {
    const auto scene = world::WorldSceneMono::Instance();
    const auto top = scene ? scene->GetFlowStack().Top() : nullptr;
    // A screen that isn't in its Active state is left alone; a later action looks again.
    if (!top || top->CurrentState() != framework::FlowState::State::Active) return;
    if (world::BoardAutoBot::TryAnswerScreen(*top)) return;
    // Screens below the top one have back buttons as well, which can't be pressed now; the first that works is taken.
    for (const framework::FIButtonEscapeShortcut* back : m_services.stage.FindAll<framework::FIButtonEscapeShortcut>()) {
        // The shortcut only marks the object. The press goes by the name of the FIButton on that
        // same object, so the two must be placed together.
        if (back->IsActiveAndEnabled() && TryPressButton(back->Object().Find<framework::FIButton>()->Name())) return;
    }
}

template <class View>
bool AutobotRegularProgression::TryPressButtonOnFlowView(std::string_view button) const {
    // The view is checked first so that a button with the same ID on some other screen isn't
    // pressed by mistake.
    return GetFlowViewOfTypeInScene<View>(m_services.stage) && TryPressButton(button);
}

bool AutobotRegularProgression::TryPressButton(std::string_view button) const {
    return TryPressFIButtonInSceneByID(m_services.stage, button);
}

}  // namespace qa
