/*
 * Leads a level from its set-up to its result through states on a stack. The first state builds
 * session, HUD and camera, waits until the match can begin and then swaps itself for the playing
 * state, or for one that returns to the world if the set-up failed. In play, the adapter's
 * notifications only set flags; the update acts on them in a fixed order: a win, used-up moves, a
 * boost to place, a bought boost, the answer to the offer to play on. The view at the end fills
 * and greys the boost buttons.
 */
#include "game/match_scene/match_game_session_flow.h"

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "game/analytics/game_analytics_service.h"
#include "game/match_scene/boosts/in_game_boost_placement.h"
#include "game/match_scene/boosts/win_streak_boosts.h"
#include "game/match_scene/hero_mode/hero_mode.h"
#include "game/match_scene/hero_mode/hero_mode_placement.h"
#include "game/match_scene/hud/match_game_settings.h"
#include "game/match_scene/hud/match_hud.h"
#include "game/match_scene/match_camera.h"
#include "game/match_scene/match_game_observer.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "game/match_scene/match_start.h"
#include "game/match_scene/popups/boost_purchase_popup.h"
#include "game/match_scene/popups/heralds.h"
#include "game/match_scene/popups/level_lost_popup.h"
#include "game/match_scene/popups/level_quit_popup.h"
#include "game/match_scene/popups/level_won_popup.h"
#include "game/match_scene/popups/lives_popups.h"
#include "kit/content/tree/virtual_utils.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/net_active_time.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/commands.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/hero_mode_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/analytics/signals/match_game_signals.h"
#include "rules/inventory/play_on_service.h"
#include "rules/match_scene/boosts/boost_unlocks.h"
#include "services/content/game_content_service.h"

namespace match_scene {

using account::InGameBoostType;
using framework::IFlowMessage;
using framework::SceneNames;
using enum framework::MatchHUDTypes;
using enum PlayOnFlowStateResultEnum;

namespace {

// No code below uses this object; constructing it at program start is what registers the type.
const engine::Registered<FMMatchGameSession> s_matchGameSession;

// The names by which the match engine knows the boosts.
constexpr std::pair<InGameBoostType, const char*> k_inGameBoostEntities[] = {
    {InGameBoostType::DamageSingle, FVInGameBoostPlacement::k_inGameBoostSingleHitID},
    {InGameBoostType::DamageRow, FVInGameBoostPlacement::k_inGameBoostRowID},
    {InGameBoostType::DamageColumn, FVInGameBoostPlacement::k_inGameBoostColumnID},
    {InGameBoostType::Shuffle, FSMatchGameBoostPlacement::k_inGameBoostShuffle}};

}  // namespace

void FSMatchGameInitialise::StateFirstEntry_Active() {
    FSMatchBase::StateFirstEntry_Active();
    // A failure anywhere in here leaves the flag false, and the next update swaps to
    // FSLeaveUnplayableLevel instead of playing a half-built level. The session comes first,
    // because the HUD is given the session and the camera its grid.
    m_isPlayable = engine::Guarded(typeid(*this), [this] {
        m_services.sessionService->Initialise();
        m_services.matchHUDService->Init(m_services.sessionService->Session());
        m_services.cameraService->SetGrid(m_services.sessionService->Session().Grid());
    });
}

void FSMatchGameInitialise::StateUpdate_Active() {
    if (!m_isPlayable) {
        Stack()->Swap(NewState<FSLeaveUnplayableLevel>());
        return;
    }
    // Tried on each update until it succeeds. The first failure finds m_wasRefillOffered false and
    // opens the popup; once that has closed, this state is active again and tries anew. A second
    // failure finds the flag true and leads to the world, so the popup can't come up endlessly.
    if (!TryBeginMatchWithoutPopup(m_services)) {
        // A player who has no life left, and buys none, waits on the board.
        if (std::exchange(m_wasRefillOffered, true)) {
            LoadNewSceneWithTransitionFromActiveFlowState(SceneNames::k_world);
        } else {
            // Pushed, not swapped: this state has to stay below in order to try again.
            Stack()->Push(NewState<FSNoMoreLivesPopupMatchGame>());
        }
        return;
    }
    // Leaves the WaitForHerald mode, which the session service makes active when it adds the
    // modes. Modes are addressed by the enum's name as text.
    m_services.sessionService->Session().TrySetMode(engine::EnumName(ZELKMatchGameSessionModeEnum::WaitForFTUE));
    Stack()->Swap(NewState<FSMatchGameSession>());
}

// The lives popup sends this state to the background without detaching it, so the cover has to go
// here too, or it would stay while the popup is open.
void FSMatchGameInitialise::StateEntry_Backgrounding() {
    FSMatchBase::StateEntry_Backgrounding();
    m_services.transitionService->TryTearOffTransitionLock();
}

void FSMatchGameInitialise::StateEntry_Detaching() {
    FSMatchBase::StateEntry_Detaching();
    m_services.transitionService->TryTearOffTransitionLock();  // lets the transition's cover go
    // The measuring of active time is ended only if the event was sent by this call; otherwise it
    // runs on.
    if (m_services.analyticsService->TrySendNewSessionEvent()) m_services.netActiveTimeSinceStartupProvider->End();
}

// Undoes what starting the level has set in motion, then saves. It runs once, on the first entry;
// the update below only waits to leave.
void FSLeaveUnplayableLevel::StateFirstEntry_Active() {
    const auto levels = m_services.matchGameManagerService->CurrentLevelParameterProvider();
    foundation::LogUtils::ErrorLog("The level can't be played: " + levels->GetLevelParameters().levelID, true);
    // the game's own files serve again: one from a content pack may be at fault, and then the next try goes well
    content::VirtualUtils::ReturnToOwnFiles(m_services.gameContentService->CAS());
    // The set-up can fail before the match has begun, and then there is nothing to cancel.
    if (HasMatchBegun(m_services)) m_services.matchGameManagerService->OnMatchCancelled();
    // These two promises and the boosts given back below keep the rule that such a level costs
    // nothing: no life is taken and no winning streak ends.
    m_services.playerLivesService->ResetLifeDeductionPromise(false);
    m_services.winStreakService->ResetWinStreakResetPromise(false);
    // Each entry gives back one piece, so a list of three boosts adds three to the stock. The cast
    // needs PreGameBoostType to share its numbers with InventoryTypeEnum.
    for (const account::PreGameBoostType boost : levels->TakeBackPreGameBoosts()) {
        m_services.accountService->Account().Inventory().ModifyQuantity(static_cast<account::InventoryTypeEnum>(boost), 1,
                                                                        {account::CurrencyChangeReason::NoChange, "unplayable", 1});
    }
    // Saved before the scene changes, so that the returned boosts aren't lost if the game is
    // closed on the way.
    m_services.accountService->Account().SaveOnDevice();
    m_services.transitionService->TryTearOffTransitionLock();
}

void FSLeaveUnplayableLevel::StateUpdate_Active() {
    // The transition that brought the player here may still be loading; the next one starts only
    // when it is done.
    if (!m_services.transitionService->IsLoading()) LoadNewSceneWithTransitionFromActiveFlowState(SceneNames::k_world);
}

void FSMatchGameSession::StateEntry_Attaching() {
    FSMatchBase::StateEntry_Attaching();
    MatchGameSessionAdapter& adapter = m_services.sessionService->Adapter();
    // Each listener added here is removed in StateExit_Detaching. Keep the two lists alike, or the
    // adapter would go on calling a state that has left the stack.
    adapter.OnAllObjectivesComplete.Add(this, &FSMatchGameSession::OnAllObjectivesComplete);
    adapter.OnNotifyNoMovesRemaining.Add(this, &FSMatchGameSession::OnNoMovesRemaining);
    m_services.sessionService->UnlimitedInGameBoostsChanged.Add(this, &FSMatchGameSession::BindBoostButtons);
    // Asks the session itself: the level may have been won, or its moves used up, while another state placed a boost.
    match3::IMatchGameSession& session = m_services.sessionService->Session();
    m_allObjectivesCompleteNotified = session.Objectives().IsComplete();
    m_noMovesRemainingNotified = session.Moves() == 0;
    // This state swaps itself out for the placing of a boost, so a later one may find the observer
    // already at work. It then neither starts the observation again nor fires GameReadySignal a
    // second time.
    m_beginsLevel = !m_services.matchGameObserver->IsMonitoring();
    if (m_beginsLevel) m_services.matchGameObserver->StartMonitoringLevel(session);
}

void FSMatchGameSession::StateFirstEntry_Active() {
    if (m_beginsLevel) m_services.signalProvider->Fire(analytics::GameReadySignal{analytics::GameplayType::Match3});
    FSMatchBase::StateFirstEntry_Active();
}

void FSMatchGameSession::StateExit_Detaching() {
    FSMatchBase::StateExit_Detaching();
    MatchGameSessionAdapter& adapter = m_services.sessionService->Adapter();
    adapter.OnAllObjectivesComplete.Remove(this, &FSMatchGameSession::OnAllObjectivesComplete);
    adapter.OnNotifyNoMovesRemaining.Remove(this, &FSMatchGameSession::OnNoMovesRemaining);
    m_services.sessionService->UnlimitedInGameBoostsChanged.Remove(this, &FSMatchGameSession::BindBoostButtons);
}

// The order of the checks matters: each of the first three opens another state and returns, so at
// most one of them acts in an update, and a win goes before used-up moves.
void FSMatchGameSession::StateUpdate_Active() {
    match3::IMatchGameSession& session = m_services.sessionService->Session();
    // The exchange stores the new value and yields the old one, so the view hears only of a
    // change: false to true greys the boosts, true to false, as after extra moves, frees them.
    if (const bool isOver = IsBoardOver(); std::exchange(m_areBoostsResting, isOver) != isOver) View()->RestInGameBoosts(isOver);
    // The last objective may be met while pieces still fall, so the win waits for the grid to
    // settle. This state stays below the herald, and m_levelOutcomeDetermined keeps it from ending
    // the match again when it is next active.
    if (m_allObjectivesCompleteNotified && !m_levelOutcomeDetermined && session.GridHasSettled()) {
        EndMatch(MatchOutcome::Won);
        Stack()->Push(NewState<FSLevelCompletedHerald>());
        return;
    }
    // With no moves left, what still happens on the board may complete the objectives, so the
    // offer waits until no more progress is possible.
    if (!m_allObjectivesCompleteNotified && m_noMovesRemainingNotified && !session.ProgressMayOccur()) {
        // Clearing the flag opens the offer once for each notification. If extra moves are used up
        // too, the adapter notifies again and a new offer follows.
        m_noMovesRemainingNotified = false;
        // An answer left from an earlier offer must not count for this one.
        PlayOnResult.Result = NoResult;
        Stack()->Push(NewState<FSOutOfMovesHerald>(PlayOnResult));
        return;
    }
    // The mode shows that the session has taken up the command given in ActivateInGameBoost, which
    // also noted the boost in m_selectedInGameBoost.
    if (m_services.sessionService->IsActiveMode(ZELKMatchGameSessionModeEnum::InGameBoostPlacement)) {
        InGameBoost& boost = *m_inGameBoostButtons.At(m_selectedInGameBoost);
        boost.TrySelect();
        Stack()->Swap(NewState<FSMatchGameBoostPlacement>(boost.FreeUseActive));
        return;
    }
    if (m_purchasedInGameBoost) ActivatePurchasedBoost();
    FSMatchBase::StateUpdate_Active();
    ActOnPlayOnResult();
}

// Takes the answer out and leaves NoResult, so that it acts once although this runs on each
// update. A rejection is dropped if the objectives have been met meanwhile; the check for a win in
// a later update then ends the match as won.
void FSMatchGameSession::ActOnPlayOnResult() {
    const PlayOnFlowStateResultEnum result = std::exchange(PlayOnResult.Result, NoResult);
    if (result == Accepted || result == AcceptedWithAd) HandleAcceptedPlayOn();
    // Pieces that were still falling when the moves were used up may have won the level since.
    if (result != Rejected || m_allObjectivesCompleteNotified) return;
    EndMatch(MatchOutcome::Lost);
    Stack()->Swap(NewState<FSLevelLostPopup>());
}

void FSMatchGameSession::HandleAcceptedPlayOn() {
    // Without boosts there is nothing to place, and the session keeps its mode.
    if (m_services.playOnService->CachedBoosts.empty()) return;
    match3::IMatchGameSession& session = m_services.sessionService->Session();
    // While this request stands, the session service doesn't count the board as free and holds
    // back telling the tutorial that it is the player's turn.
    session.Grid().requestPlacePlayOnBoosts = true;  // the board places them as soon as it can
    session.TrySetMode(engine::EnumName(ZELKMatchGameSessionModeEnum::PlayOnBoostPlacement));
}

// Makes the boosts before binding them, because the binding looks each button's boost up by its
// type.
void FSMatchGameSession::OnViewProvided() {
    FSMatchBase::OnViewProvided();
    MatchGameBoostUnlockService& unlocks = *m_services.matchGameBoostUnlockService;
    const inventory::BoostPurchaseSettings& prices = m_services.boostPurchaseSettingsProviderService->GetSettings();
    for (const InGameBoostType type : engine::EnumValues<InGameBoostType>()) {
        // The cast needs InGameBoostType and InventoryTypeEnum to share their numbers;
        // OnBoostPurchased casts the other way.
        const bool isForSale = prices.IsForSale(static_cast<account::InventoryTypeEnum>(type));
        m_inGameBoostButtons.Set(type, std::make_unique<InGameBoost>(*m_services.accountService, type, unlocks, isForSale));
    }
    BindBoostButtons();
}

void FSMatchGameSession::BindBoostButtons() {
    // A change of the unlimited boosts can call this while there is no view. Nothing is lost then,
    // as OnViewProvided binds the buttons later.
    const auto view = View();
    if (view) view->InitInGameBoosts(m_inGameBoostButtons, *m_services.matchGameBoostUnlockService);
}

bool FSMatchGameSession::IsBoardOver() const {
    // Asks for the moves themselves, as m_noMovesRemainingNotified is cleared when the offer
    // opens. With 0 moves the board is over; once extra moves are added it is open again, unless
    // the objectives are met.
    return m_allObjectivesCompleteNotified || m_services.sessionService->Session().Moves() == 0;
}

// The result tells ProcessMessage whether the press was acted on. A locked boost shows its tooltip
// but still counts as ignored.
bool FSMatchGameSession::TryUseBoost(const FIInGameBoostBtn::FIInGameBoostButtonMessage& message) {
    const auto* const found = m_inGameBoostButtons.Find(message.InGameBoostType());
    if (!found || IsBoardOver()) return false;
    InGameBoost& boost = **found;
    if (boost.Locked) {
        boost.InvokeLockedTooltip();
        return false;
    }
    // With 0 in stock the boost is offered for sale; with 0 but free use, or with 2 in stock, it
    // is activated. Nothing is taken from the stock here.
    if (boost.Quantity() < 1 && !boost.FreeUseActive) {
        OfferBoost<FSMatchGameBoostPurchasePopup>(*Stack(), m_services, boost.InventoryType(),
                                                  {this, &FSMatchGameSession::OnBoostPurchased});
    } else {
        ActivateInGameBoost(boost.Type(), message.AsString());
    }
    return true;
}

void FSMatchGameSession::ActivateInGameBoost(InGameBoostType type, const std::string& entityType) {
    match3::IMatchGameSession& session = m_services.sessionService->Session();
    match3::IGrid& grid = session.Grid();
    grid.TrySetPendingPlaceable(nullptr);  // gives up a boost that was chosen before
    m_selectedInGameBoost = type;
    // The shuffle isn't put on a cell, so its command gets only the grid: no entity name, and no
    // listener that would call OnInGameBoostPlaced.
    if (type == InGameBoostType::Shuffle) {
        session.TryAddExternalCommand(std::make_unique<match3::SelectShuffleCommand>(grid));
    } else {
        // The listener goes along with the command so that the boost is paid for when it has been
        // placed; one that is chosen and given up costs nothing.
        session.TryAddExternalCommand(std::make_unique<match3::SelectPlaceableCommand>(
            entityType, engine::Listener<const std::string&>(this, &FSMatchGameSession::OnInGameBoostPlaced), grid));
    }
}

// Notes the boost that was bought. It is activated later, as the popup still holds the board.
void FSMatchGameSession::OnBoostPurchased(account::InventoryTypeEnum type) { m_purchasedInGameBoost = static_cast<InGameBoostType>(type); }

void FSMatchGameSession::ActivatePurchasedBoost() {
    // The caller has checked that a boost is noted; dereferencing an empty optional would be
    // undefined. Emptying the member first makes the purchase count once.
    const InGameBoostType purchased = *std::exchange(m_purchasedInGameBoost, std::nullopt);
    // A purchase brings only the type, while a button's message carries the entity's name itself,
    // so the name is looked up here. A type missing from the table would activate nothing.
    for (const auto& [boost, entityType] : k_inGameBoostEntities) {
        if (boost == purchased) ActivateInGameBoost(boost, entityType);
    }
}

// Takes the boost from the player's stock once it has been placed. This state has left the stack by then.
void FSMatchGameSession::OnInGameBoostPlaced(const std::string& entityType) {
    // Goes the other way through the table, from the name to the type. The comparison is by text,
    // since one side is a std::string. A boost in free use is neither spent nor counted.
    for (const auto& [boost, placedType] : k_inGameBoostEntities) {
        if (placedType != entityType || m_inGameBoostButtons.At(boost)->FreeUseActive) continue;
        InGameBoostUse::Spend(m_services, boost, engine::EnumName(boost));
        InGameBoostUse::Count(m_services, boost);
    }
    m_services.accountService->Account().SaveOnDevice();
}

void FSMatchGameSession::EndMatch(MatchOutcome outcome) {
    // Besides guarding against a second win, this lets TryHandlePlacement accept the messages of
    // the finale.
    m_levelOutcomeDetermined = true;
    // The observer has the outcome before OnMatchEnded banks the events' progress, saves the
    // account and sends the scores.
    m_services.matchGameObserver->RecordMatchOutcome(outcome);
    m_services.sessionService->OnMatchEnded(outcome);
}

IFlowMessage::ProcessResult FSMatchGameSession::ProcessMessage(const IFlowMessage& message) {
    using enum IFlowMessage::ProcessResult;
    // The cast gives null for another kind of message, so one kind is tried after another: boost
    // button, named button, placement, and last the base class. While pre-game boosts are being
    // placed, a boost button isn't acted on at once but runs on down this chain.
    const auto* const boost = dynamic_cast<const FIInGameBoostBtn::FIInGameBoostButtonMessage*>(&message);
    if (boost && !m_services.sessionService->IsActiveMode(ZELKMatchGameSessionModeEnum::PreGameBoostPlacement))
        return TryUseBoost(*boost) ? OK_ActionedExclusive : OK_Ignored;
    const bool isHandled = TryHandleButton(message.AsString()) || TryHandlePlacement(message);
    return isHandled ? OK_ActionedExclusive : FSMatchBase::ProcessMessage(message);
}

bool FSMatchGameSession::TryHandleButton(const std::string& name) {
    if (name == k_settingsMessage) {
        Stack()->Push(NewState<FSMatchGameSettings>());
    } else if (name == k_debugLevelRestartButtonPressed) {
        // The manager is told before the scene loads again, so that the new scene finds a match
        // already started as a retry.
        m_services.matchGameManagerService->OnMatchStart(MatchStartReason::FromRetry);
        LoadNewSceneWithTransitionFromActiveFlowState(SceneNames::k_matchGame);
    } else if (name == k_debugLevelQuitButtonPressed) {
        Stack()->Push(NewState<FSLevelQuitPopup>());
    } else {
        return false;
    }
    return true;
}

// Opens the placement of boosts that come by themselves: those of a winning streak, and those of the finale, which the player may
// skip.
bool FSMatchGameSession::TryHandlePlacement(const IFlowMessage& message) {
    const auto* const streak = dynamic_cast<const WinStreakBoostPlacementMessage*>(&message);
    // Outside its mode the message isn't handled here; it fits none of the checks below and ends
    // at the base class.
    if (streak && m_services.sessionService->IsActiveMode(ZELKMatchGameSessionModeEnum::WinStreakBoostPlacement)) {
        Stack()->Push(NewState<FSWinStreakBoostPlacement>(streak->WinStreakBoostPlacementMode()));
        return true;
    }
    // The finale comes after the match has ended, so until EndMatch has run its messages are left
    // to the base class.
    if (!m_levelOutcomeDetermined) return false;
    if (const auto* const finale = dynamic_cast<const HeroModeBoostPlacementMessage*>(&message)) {
        auto& placement = finale->HeroModeBoostPlacementMode;
        // If TryBegin refuses, no state is pushed, yet the message counts as handled and goes no
        // further.
        if (placement.TryBegin()) Stack()->Push(NewState<FSHeroModeBoostPlacement>(placement));
        return true;
    }
    if (!dynamic_cast<const HeroModeSkipMessage*>(&message)) return false;
    // Skipping counts as completing the finale, and this is noted before the popup for the won
    // level opens.
    m_services.heroModeService->OnHeroModeCompleted();
    Stack()->Push(NewState<FSLevelWonPopup>());
    return true;
}

void FMMatchGameSession::Describe(engine::Fields& f) { f("SharedButtonVariants", m_sharedButtonVariants); }

// Adds the first button of each variant field to the base class's inputs; a field without one is
// passed over. The view goes through this list both to bind and to grey the boosts, so a button
// missing from it gets neither.
engine::List<framework::IFlowInput*> FMMatchGameSession::GetEmbeddedInputs() const {
    engine::List<framework::IFlowInput*> inputs = FlowViewMono::GetEmbeddedInputs();
    for (const auto& variants : m_sharedButtonVariants) {
        if (const auto button = variants.GetFirst()) inputs.Add(button.Get());
    }
    return inputs;
}

// The view keeps a reference to this object, which therefore has to outlive it.
std::unique_ptr<framework::FlowView> FMMatchGameSession::CreateFlowView() { return std::make_unique<FVMatchGameSession>(*this); }

// The list is const, but it holds pointers, so FreeUseActive and Locked are changed on the boosts
// themselves, and TryUseBoost goes by them later. Locked is worked out from FreeUseActive, which
// must be set first: a boost not yet unlocked but free to use ends up with Locked false.
void FVMatchGameSession::InitInGameBoosts(const InGameBoosts& boosts, const MatchGameBoostUnlockService& boostUnlockService) {
    for (framework::IFlowInput* input : m_mono.GetEmbeddedInputs()) {
        const auto* const inputMono = dynamic_cast<const FIInGameBoostBtn*>(input);
        const auto button = inputMono ? inputMono->Object().Find<InGameBoostButtonMono>() : nullptr;
        const auto* const boost = button ? boosts.Find(button->InGameBoostType()) : nullptr;
        // Null here covers three cases: the input is no boost button, its object has no
        // InGameBoostButtonMono, or its type has no boost.
        if (!boost) continue;
        (*boost)->FreeUseActive = m_services->sessionService->IsUnlimitedInGameBoostTypeActive((*boost)->Type());
        // A boost that can be used freely isn't locked: a lesson may come before the level that unlocks it.
        (*boost)->Locked = !(*boost)->FreeUseActive && !boostUnlockService.IsInGameBoostUnlocked((*boost)->Type());
        // Comes last, so that the button receives the boost with both values up to date.
        button->SetInGameBoost(**boost);
    }
}

// Touches only the boost buttons, so others, such as the settings, keep their state. On waking, a
// locked boost becomes Interactive as well, since a press on it has to bring its tooltip.
void FVMatchGameSession::RestInGameBoosts(bool areResting) {
    for (framework::IFlowInput* input : m_mono.GetEmbeddedInputs()) {
        if (dynamic_cast<const FIInGameBoostBtn*>(input))
            input->SetLocalState(areResting ? framework::FlowInputState::Grey : framework::FlowInputState::Interactive);
    }
}

FVMatchGameSession::PreferencesList FVMatchGameSession::SharedUIPrefs() const {
    // Each part of the HUD gets 0 and false, except Objectives and MatchBottomBar, which get 1 and
    // true.
    return framework::EnumArbitrationManager<framework::MatchHUDTypes, int, bool>::All(0, false,
                                                                                       {{Objectives, 1, true}, {MatchBottomBar, 1, true}});
}

}  // namespace match_scene
