/*
 * Decides which mode a match session goes to next. OpenPlay is the hub: it hands over to a
 * shuffle, to the placing of boosts or, once the objectives are complete, to the hero mode, while
 * the in-game placement and the shuffle lead back to it. A switch can be refused, so the Update
 * methods keep no memory of a wish to switch and test the state of the grid afresh at each call.
 */
#include "game/match_scene/session_modes.h"

#include "engine/base/enum_names.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/dynamics/moves/hint_service.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace match_scene {

using enum ZELKMatchGameSessionModeEnum;
using match3::ShuffleStatusEnum;

// The base gets the enum value's name as its key. TrySetMode passes the same text to the session,
// so the two stay in step when a value is renamed.
ZELKMatchGameSessionModeBase::ZELKMatchGameSessionModeBase(ZELKMatchGameSessionModeEnum mode,
                                                           engine::Maybe<match3::IGridInputCommandTranslator> translator)
    : MatchGameSessionModeBase(std::string(engine::EnumName(mode)), translator), m_mode(mode) {}

bool ZELKMatchGameSessionModeBase::TrySetMode(ZELKMatchGameSessionModeEnum mode) { return Session().TrySetMode(engine::EnumName(mode)); }

// A chosen shuffle boost is no piece to be placed, so it has a flag of its own beside Placeable().
bool ZELKMatchGameSessionModeBase::IsBoostChosen() const {
    const match3::IGrid& grid = Session().Grid();
    return grid.Placeable() || grid.ShuffleBoostSelected();
}

void ZELKMatchGameSessionModeBase::GoToNextMode() {
    const bool isShuffleRequested = Session().Grid().ShuffleStatus() == ShuffleStatusEnum::Requested;
    // A requested shuffle goes before a chosen boost; OpenPlay is what remains when there is
    // neither.
    TrySetMode(isShuffleRequested ? Shuffle : IsBoostChosen() ? InGameBoostPlacement : OpenPlay);
}

void MatchGameWaitForFTUEMode::Update() {
    if (m_matchGameManagerService.HoldForFTUE.Value()) return;
    if (!TrySetMode(PreGameBoostPlacement)) TrySetMode(OpenPlay);
}

void MatchGameSessionOpenPlayMode::Update() {
    // The win is tested first and ends the update even if the switch is refused, so no shuffle,
    // boost or hint starts on a finished level.
    if (Session().Objectives().IsComplete()) {
        TrySetMode(HeroModeSpecialPlacement);
        return;
    }
    const ShuffleStatusEnum shuffle = Session().Grid().ShuffleStatus();
    const bool hasMoves = Session().Moves() != 0;  // without moves, a shuffle waits until the player has bought some
    // A shuffle that is refused, or that has to wait for moves, doesn't block the boosts: the
    // condition goes on to TryPlaceBoosts.
    if ((shuffle == ShuffleStatusEnum::Requested && hasMoves && TrySetMode(Shuffle)) || TryPlaceBoosts()) return;
    // A chosen boost keeps hints away, even while the switch to its placement is refused.
    if (IsBoostChosen()) {
        TrySetMode(InGameBoostPlacement);
    } else if (Session().GridHasSettled() && hasMoves && shuffle == ShuffleStatusEnum::Ready && !m_highlighting.Highlighting()) {
        m_hintService.TryRequestHint();
    }
}

bool MatchGameSessionOpenPlayMode::TryPlaceBoosts() {
    const match3::IGrid& grid = Session().Grid();
    // The requests are only read here. If one mode refuses, the next request gets its turn, and
    // the first switch that succeeds ends the chain.
    return (grid.requestPlacePreGameBoosts && TrySetMode(PreGameBoostPlacement)) ||
           (grid.requestPlacePlayOnBoosts && TrySetMode(PlayOnBoostPlacement)) ||
           (grid.requestPlaceWinStreakBoosts && TrySetMode(WinStreakBoostPlacement));
}

void MatchGameInGameBoostPlacementMode::Update() {
    match3::IGrid& grid = Session().Grid();
    // The level is won or the moves are used up, so the chosen boost is put back.
    if (Session().Objectives().IsComplete() || Session().Moves() == 0) {
        // IsBoostChosen looks at both kinds of choice, so both are dropped; one that stayed would
        // hold the session in this mode.
        grid.SetShuffleBoostSelected(false);
        grid.TrySetPendingPlaceable(nullptr);
    }
    if (!IsBoostChosen()) TrySetMode(OpenPlay);
}

bool MatchGameShuffleMode::CanActivate() { return Session().Grid().ReadyToShuffle(); }

void MatchGameShuffleMode::OnActivation() { m_shuffleStartedSuccessfully = Session().Grid().TryShuffle(true); }

void MatchGameShuffleMode::Update() {
    match3::IGrid& grid = Session().Grid();
    if (m_shuffleStartedSuccessfully) grid.ReportActivity(match3::GridActivityLevelEnum::Positive, match3::GridActivityFlags::None);
    // A shuffle that didn't start is left at the first Update, one that did as soon as its status
    // is no longer Shuffling.
    if (!m_shuffleStartedSuccessfully || grid.ShuffleStatus() != ShuffleStatusEnum::Shuffling) TrySetMode(OpenPlay);
}

}  // namespace match_scene
