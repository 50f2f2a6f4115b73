/*
 * Declares the running level, its real-time clock and the legs by which a frame is timed. The
 * session keeps references to the match and the adapter, which must outlive it, and fills the
 * grid, objectives, clock, input, move tracker and regulator in Initialise; the accessors to these
 * dereference them unchecked and so need that call first. Win, loss and permission to move aren't
 * stored but worked out on each request, so the answers can change within a frame.
 */
#pragma once

#include <array>

#include "match3/core/basics/profiler.h"
#include "match3/core/basics/rng.h"
#include "match3/core/session/command_filter.h"
#include "match3/core/session/configuration.h"
#include "match3/core/session/session_adapter.h"
#include "match3/core/session/session_input.h"
#include "match3/core/session/supervisor.h"

namespace match3 {

class IDebugDrawer;

// The legs of a frame that the profiler tells apart.
enum class MatchGameSessionProfilerLegEnum {
    NewFrame,
    Mode,
    Input,
    ProcessCommands,
    Grid,
    MatchGroups,
    LinkedEntityGroupManager,
    DebugDraw,
    ActivityLevel,
    MoveOptions,
    ShuffleDetection,
    // Not a leg but the size of m_profilerLegTimes, so new legs belong above it.
    Count,
};

// A clock that follows real time: it goes on by what each frame took.
class MGSTRealtime : public IMatchGameSessionTime {
public:
    int Frame() const override { return m_frame; }
    HighPrecisionNumber Time() const override { return m_time; }
    Number Delta() const override { return m_delta; }
    void Update(Number dt) override;

private:
    // Raised before the frame's work begins, so the first frame is number 1.
    int m_frame = 0;
    HighPrecisionNumber m_time = 0;
    Number m_delta = 0;
};

// The session itself. Most of its rules count frames without activity: after 3 the board has settled and moves are
// looked for, after 63 it asks for a shuffle if there are none.
class MatchGameSession : public IMatchGameSession {
public:
    // Active includes a level without moves left on which something may still happen that counts.
    enum class ResultStateEnum { Complete, Lose, Active };

    MatchGameSession(MatchLife& match, IMatchGameSessionAdapter& adapter, Maybe<IDebugDrawer> debugDrawer, match3::RNG rng);

    // Set the session up, before the first frame.
    void SetConfiguration(MatchGameConfiguration configuration) { m_configuration = std::move(configuration); }
    void SetSupervisor(Maybe<MatchGameSupervisor> supervisor) { m_supervisor = supervisor; }

    void Initialise() override;
    void OnUIReady() override;
    void Update(Number dt) override;

    IGrid& Grid() override { return *m_grid; }
    ObjectivesProgress& Objectives() override { return *m_objectives; }
    IMatchGameRegulator& DistributionRegulator() override { return *m_distributionRegulator; }
    match3::RNG& RNG() override { return m_rng; }
    // Null until SetConfiguration has been called, so callers must check it before they ask for a
    // key.
    const MatchGameConfiguration* Configuration() const override { return m_configuration ? &*m_configuration : nullptr; }
    MatchGameProfiler& Profiler() override { return m_profiler; }
    Maybe<MatchGameSupervisor> Supervisor() override { return m_supervisor; }
    Number Delta() const override { return m_time->Delta(); }
    HighPrecisionNumber Time() const override { return m_time->Time(); }

    Maybe<IMatchGameSessionMode> Mode() const override { return m_currentMode; }
    bool TryAddMode(IMatchGameSessionMode& mode, bool setActive) override;
    bool TrySetMode(std::string_view key) override;

    IMatchGameSessionInput& Input() override { return *m_input; }
    bool TryAddExternalCommand(std::unique_ptr<IGridCommand> command) override;
    // The list takes a reference, so a filter should be removed before it is destroyed.
    void AddCommandFilter(IMatchGameSessionCommandFilter& filter) override { m_commandFilterList.AddFilter(filter); }
    void RemoveCommandFilter(IMatchGameSessionCommandFilter& filter) override { m_commandFilterList.RemoveFilter(filter); }

    IMovesTracker& MoveTracker() override { return *m_moveTracker; }
    int Moves() const override;
    void SetMoves(int moves) override;

    bool GridHasSettled() const override;
    bool ProgressMayOccur() const override;
    HighPrecisionNumber SecondsSinceGridActivity() const override { return m_secondsSinceGridActivity; }
    ResultStateEnum ResultState() const;
    // Stricter than an Active result: it also needs at least one move left.
    bool AllowMoves() const;

    void Win() override;
    void Lose() override;

    // How long each leg of the last frame took, in ticks of 100 ns.
    const auto& ProfilerLegTimes() const { return m_profilerLegTimes; }

private:
    // True when the mode is current at the end, also if it was so before; in that case nothing is
    // activated again and no event is raised.
    bool TryMakeCurrent(IMatchGameSessionMode& mode);
    // Writes the time since the previous leg to the slot of this one, so a step of Update without
    // a call of its own is counted to the leg after it.
    void EndLeg(MatchGameSessionProfilerLegEnum leg);
    void ProcessCommands();
    void ProcessCommand(IGridCommand& command);
    void UpdateActivity(Number dt);
    void EvaluateMoves();
    void DetectMissingMoves();
    // Only logs; the state of the level stays as it is.
    void CheckThatLostStaysLost(int framesBefore) const;

    MatchLife& m_match;
    IMatchGameSessionAdapter& m_adapter;
    Maybe<IDebugDrawer> m_debugDrawer;
    match3::RNG m_rng;
    std::optional<MatchGameConfiguration> m_configuration;
    MatchGameProfiler m_profiler;
    std::array<std::int64_t, static_cast<std::size_t>(MatchGameSessionProfilerLegEnum::Count)> m_profilerLegTimes{};
    Maybe<MatchGameSupervisor> m_supervisor;

    Maybe<ObjectivesProgress> m_objectives;
    Maybe<IGrid> m_grid;
    std::unique_ptr<IMatchGameSessionTime> m_time;
    Maybe<IMatchGameSessionInput> m_input;
    Maybe<IMovesTracker> m_moveTracker;
    Maybe<IMatchGameRegulator> m_distributionRegulator;

    // Plain pointers that the session doesn't delete: a mode has to live as long as it can be
    // chosen here.
    engine::OrderedMap<std::string, IMatchGameSessionMode*> m_modes;
    Maybe<IMatchGameSessionMode> m_currentMode;
    MatchGameSessionCommandFilterList m_commandFilterList;
    // Filled by the input and emptied by ProcessCommands within the same Update.
    GridCommands m_commandBuffer;

    // Starts at 0, so a new level counts as unsettled until its third quiet frame in a row.
    // Positive activity sets it back to 0.
    int m_framesSincePositiveActivity = 0;
    // Set to 0 by a command that the board acted on, and already 1 when that Update ends.
    int m_framesSinceSuccessfulMove = 0;
    // Sums dt over the same quiet frames, for callers that need a time instead of a count.
    HighPrecisionNumber m_secondsSinceGridActivity = 0;
    // Written anew in each UpdateActivity, so it tells of the present frame and not whether the
    // level was ever lost.
    bool m_seenLostState = false;
};

}  // namespace match3
