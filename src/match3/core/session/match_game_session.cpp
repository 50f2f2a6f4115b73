/*
 * Runs a level frame by frame. Initialise builds the objectives, board, clock, input and move
 * tracker from the adapter, so it must come before Update, which drives them in a fixed order.
 * Commands collected from the input act on the board before it updates; the board's activity then
 * feeds the frame counters. From these counters, the moves left and the objectives follow whether
 * moves are evaluated, a shuffle is requested or the level is lost. Modes are swapped by
 * TryMakeCurrent, which also hands the new mode's translator to the grid input.
 */
#include "match3/core/session/match_game_session.h"

#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "match3/core/basics/debug_draw.h"
#include "match3/core/entities/linked_groups.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/core/session/moves_tracker.h"
#include "match3/core/session/touch_grid_input.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/moves/move_options.h"

namespace match3 {

namespace {

using Leg = MatchGameSessionProfilerLegEnum;

constexpr int k_positiveInactivityThresholdFrames = 3;
// A move acts on a board that may have been quiet for long, so the quiet frames alone would call
// it settled at once. This threshold keeps progress possible through the following frame as well.
constexpr int k_positiveMoveThresholdFrames = 2;
constexpr int k_shuffleCheckThresholdFrames = 63;

// Ticks of 100 ns. The evaluation of moves gets what is left of the frame, within limits.
constexpr std::int64_t k_targetTickBudgetForFrame = 80'000;
// In milliseconds the frame's target is 8 and the limits are 0.1 and 1. With 75,000 ticks used,
// 5,000 are left and granted; with 20,000 used, the 60,000 left are cut to 10,000; with 95,000
// used, the negative rest is raised to 1,000, so the evaluation still advances in a slow frame.
constexpr std::int64_t k_minTickBudgetForMoveOptions = 1'000;
constexpr std::int64_t k_maxTickBudgetForMoveOptions = 10'000;
constexpr int k_maxMoveEvaluationsPerFrame = 1'000'000;

constexpr int k_gridIndex = 0;  // a level's first grid is played

}  // namespace

void MGSTRealtime::Update(Number dt) {
    ++m_frame;
    m_delta = dt;
    m_time += dt;
}

MatchGameSession::MatchGameSession(MatchLife& match, IMatchGameSessionAdapter& adapter, Maybe<IDebugDrawer> debugDrawer, match3::RNG rng)
    : m_match(match), m_adapter(adapter), m_debugDrawer(debugDrawer), m_rng(rng), m_profiler(match) {}

void MatchGameSession::Initialise() {
    const TargetingSettings targeting{m_adapter.TargetingPriorities(), m_adapter.TargetingBehaviours(),
                                      m_adapter.ObjectiveSpawnerTargetingBehaviour()};
    m_objectives = m_match.New<ObjectivesProgress>(m_match, m_adapter, m_adapter.Objectives(), targeting);
    m_objectives->Initialise();
    m_adapter.SetSession(*this);
    m_grid = m_adapter.CreateGrid(*m_objectives, k_gridIndex, m_adapter.LookAheadPatterns());
    m_grid->SetSession(*this);
    // Added before SetInitialGridState fills the board, so that the objectives also hear of the
    // entities placed there.
    m_grid->OnEntityAssociated.Add(m_objectives.Get(), &ObjectivesProgress::FilterForModuleApplication);
    m_time = m_adapter.CreateTime();
    m_input = m_adapter.CreateInput();
    m_input->SetSession(*this);
    m_adapter.InitialiseEntityBehaviourRegistry();
    m_adapter.InitialiseEntityRulesRegistry();

    const int startingMoves = m_adapter.StartingMoves();
    if (startingMoves < 1) {
        m_moveTracker = m_match.New<InfiniteMovesTracker>(m_adapter);
    } else {
        m_moveTracker = m_match.New<FiniteMovesTracker>(m_adapter, startingMoves);
    }
    // Needed although the tracker was built with the same number: a FiniteMovesTracker starts with
    // 0 moves left, and this call also gives the adapter its first report.
    m_moveTracker->SetMovesRemaining(startingMoves);

    m_distributionRegulator = m_adapter.CreateDistributionDispositionRegulator(*this);
    m_adapter.SetInitialGridState(*m_grid, k_gridIndex);
    // Comes last because it has to judge the objectives against the filled board.
    m_objectives->RefreshObjectiveCompleteness();
}

void MatchGameSession::OnUIReady() { m_objectives->SetLevelCollectionTargets(); }

void MatchGameSession::Update(Number dt) {
    m_profiler.Reset();
    m_profiler.Start();
    m_grid->StartNewFrame();
    m_time->Update(dt);
    m_grid->ResetActivityLevel();
    EndLeg(Leg::NewFrame);
    if (m_currentMode) m_currentMode->Update();
    EndLeg(Leg::Mode);
    m_input->Update();
    m_input->CollectCommands(m_commandBuffer);
    EndLeg(Leg::Input);
    ProcessCommands();
    EndLeg(Leg::ProcessCommands);
    m_profiler.Measure(*m_grid, [&] { m_grid->Update(dt); });
    EndLeg(Leg::Grid);
    m_grid->MatchGroups().Update(dt);
    EndLeg(Leg::MatchGroups);
    m_grid->LinkedEntityGroupManager().Update(dt);
    EndLeg(Leg::LinkedEntityGroupManager);
    if (m_debugDrawer && m_debugDrawer->Enabled()) m_grid->DebugDraw(*m_debugDrawer);
    EndLeg(Leg::DebugDraw);
    // UpdateActivity may reset the counter, so the old value is kept for the message of
    // CheckThatLostStaysLost.
    const int framesBefore = m_framesSincePositiveActivity;
    UpdateActivity(dt);
    EndLeg(Leg::ActivityLevel);
    EvaluateMoves();
    EndLeg(Leg::MoveOptions);
    DetectMissingMoves();
    EndLeg(Leg::ShuffleDetection);
    // Counted up only after UpdateActivity, which recognises a move of this frame by the 0 that
    // ProcessCommand left. From here it reads 1, so one move raises OnSuccessfulMoveDetected in
    // one frame only.
    ++m_framesSinceSuccessfulMove;
    CheckThatLostStaysLost(framesBefore);
    m_profiler.End();
    // Stands after the last leg, so the supervisor's own work isn't added to a leg's time.
    if (m_supervisor) m_supervisor->Update(*this);
}

void MatchGameSession::EndLeg(Leg leg) { m_profilerLegTimes[static_cast<std::size_t>(leg)] = m_profiler.NextLeg(); }

void MatchGameSession::ProcessCommands() {
    // The buffer is emptied first, so that commands aren't repeated in the next frame when one of them throws.
    const GridCommands commands = std::exchange(m_commandBuffer, {});
    for (const std::unique_ptr<IGridCommand>& command : commands) {
        if (!m_commandFilterList.EvaluateCommand(*command)) continue;
        ProcessCommand(*command);
        CommandProcessedEvent.Raise(*command);
    }
}

void MatchGameSession::ProcessCommand(IGridCommand& command) {
    // Asked again for each command: when one command spends the last move, those behind it in the
    // same frame do nothing.
    if (!AllowMoves()) return;
    const ProcessGridCommandResult result = m_grid->CommandProcessor().TryProcessCommand(command);
    if (!result.commandActioned) return;
    // A command can be actioned without costing a move; it still restarts the count of frames
    // since a successful move.
    if (result.consumeMove) m_moveTracker->ConsumeMove();
    m_framesSinceSuccessfulMove = 0;
}

void MatchGameSession::UpdateActivity(Number dt) {
    // Must be read before the counters change. CheckThatLostStaysLost compares this result with
    // the counters as they stand at the end of the frame, and so notices activity that comes after
    // a loss.
    m_seenLostState = ResultState() == ResultStateEnum::Lose;
    if (m_grid->ActivityLevel() == GridActivityLevelEnum::Positive) {
        m_framesSincePositiveActivity = 0;
        m_secondsSinceGridActivity = 0;
    } else {
        ++m_framesSincePositiveActivity;
        m_secondsSinceGridActivity += dt;
    }
    if (m_framesSinceSuccessfulMove == 0) OnSuccessfulMoveDetected.Raise();
    // The next move starts a new chain of matches.
    if (GridHasSettled()) m_grid->MatchGroups().ResetChainCounter();
}

void MatchGameSession::EvaluateMoves() {
    // While pieces still move, the possible moves would change under the evaluation, so it waits
    // for a settled board.
    if (!GridHasSettled() || !m_grid->MoveOptions()) return;
    const std::int64_t left = k_targetTickBudgetForFrame - m_profiler.ProfilingTicks();
    const std::int64_t budget = std::clamp(left, k_minTickBudgetForMoveOptions, k_maxTickBudgetForMoveOptions);
    IGridMoveOptions& options = *m_grid->MoveOptions();
    m_profiler.Measure(options, [&] { options.EvaluateMoves(k_maxMoveEvaluationsPerFrame, budget); });
}

void MatchGameSession::DetectMissingMoves() {
    if (m_moveTracker->IsOutOfMoves()) return;  // a player who has used up his moves needs no possible ones on the board
    // The wait is far longer than the 3 frames for settling, which gives EvaluateMoves, limited by
    // its budget in each frame, many frames to finish. The status check keeps a shuffle from being
    // requested while the grid isn't ready for one.
    if (m_framesSincePositiveActivity < k_shuffleCheckThresholdFrames || m_grid->ShuffleStatus() != ShuffleStatusEnum::Ready) return;
    if (m_grid->MoveOptions() && m_grid->MoveOptions()->NoMovesAvailable()) m_grid->TryRequestShuffle();
}

void MatchGameSession::CheckThatLostStaysLost(int framesBefore) const {
    if (!m_seenLostState || !ProgressMayOccur()) return;
    foundation::LogUtils::ErrorLog(
        fmt::format("ProgressMayOccur == true after Lost state seen. Preceding inactive frames: {}. Positive activity this frame: {}. "
                    "Frames since successful move: {}. Claims active: {}.",
                    framesBefore, m_framesSincePositiveActivity == 0, m_framesSinceSuccessfulMove, m_objectives->ClaimsActive()));
}

bool MatchGameSession::GridHasSettled() const { return m_framesSincePositiveActivity >= k_positiveInactivityThresholdFrames; }

bool MatchGameSession::ProgressMayOccur() const {
    // One reason is enough. If the last move is made in frame 10, the counter is 0 during that
    // frame and 1 during frame 11, so the level can't be lost before the end of frame 11, even on
    // a board that stays quiet.
    return !GridHasSettled() || m_framesSinceSuccessfulMove < k_positiveMoveThresholdFrames || m_objectives->ClaimsActive();
}

MatchGameSession::ResultStateEnum MatchGameSession::ResultState() const {
    // Completion is checked first, so a level whose last move fulfils the objectives is won, not
    // lost.
    if (m_objectives->IsComplete()) return ResultStateEnum::Complete;
    return m_moveTracker->IsOutOfMoves() && !ProgressMayOccur() ? ResultStateEnum::Lose : ResultStateEnum::Active;
}

// Both checks are needed: with no moves left the result stays Active as long as progress may
// occur, yet the player may not move then.
bool MatchGameSession::AllowMoves() const { return ResultState() == ResultStateEnum::Active && !m_moveTracker->IsOutOfMoves(); }

int MatchGameSession::Moves() const { return m_moveTracker->MovesRemaining(); }
void MatchGameSession::SetMoves(int moves) { m_moveTracker->SetMovesRemaining(moves); }

void MatchGameSession::Win() { m_objectives->CompleteAllObjectives(); }

// Spends a finite tracker's moves one at a time, so the adapter hears of each count down to 0.
// ResultState gives Lose only when ProgressMayOccur is false too.
void MatchGameSession::Lose() {
    if (!dynamic_cast<FiniteMovesTracker*>(m_moveTracker.Get()))
        foundation::LogUtils::ErrorLog("Cannot lose a level with unlimited moves.");
    while (!m_moveTracker->IsOutOfMoves()) m_moveTracker->ConsumeMove();
}

bool MatchGameSession::TryAddExternalCommand(std::unique_ptr<IGridCommand> command) {
    // The input keeps the command until it is next collected, so one added while commands are
    // being processed runs in the next frame at the earliest.
    return m_input->TryAddExternalCommand(std::move(command));
}

bool MatchGameSession::TryAddMode(IMatchGameSessionMode& mode, bool setActive) {
    if (!m_modes.TryAdd(mode.Key(), &mode)) return false;
    mode.SetSession(*this);
    // The outcome is dropped on purpose of the return value: true means that the mode was added,
    // even if the switch to it was refused.
    if (setActive) TryMakeCurrent(mode);
    return true;
}

bool MatchGameSession::TrySetMode(std::string_view key) {
    IMatchGameSessionMode** const mode = m_modes.Find(key);
    return mode && TryMakeCurrent(**mode);
}

bool MatchGameSession::TryMakeCurrent(IMatchGameSessionMode& mode) {
    if (m_currentMode.Get() == &mode) return true;
    // Both modes are asked before anything changes, so a refusal leaves the current mode active
    // and undisturbed.
    if ((m_currentMode && !m_currentMode->AllowIncomingMode(mode)) || !mode.CanActivate()) return false;
    if (m_currentMode) m_currentMode->OnDeactivation();
    // Set before OnActivation, so that a switch made from within it finds this mode as the current
    // one and deactivates it properly. The inner call then has set the translator and raised the
    // event, and the outer one stops below.
    m_currentMode = mode;
    mode.OnActivation();
    // The new mode may have switched to yet another one as it started.
    if (m_currentMode.Get() != &mode) return false;
    if (m_input->GridInput()) m_input->GridInput()->SetInputCommandTranslator(mode.GridInputCommandTranslator());
    ModeChangedEvent.Raise(m_currentMode);
    // Asked once more because a listener of the event may have switched modes too.
    return m_currentMode.Get() == &mode;
}

}  // namespace match3
