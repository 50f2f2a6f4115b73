#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "match3/core/basics/base.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/basics/numbers.h"
#include "match3/core/grid/grid_command.h"

namespace match3 {

class IGrid;
class IGridInputCommandTranslator;
class IMatchGameRegulator;
class IMatchGameSession;
class IMatchGameSessionCommandFilter;
class IMatchGameSessionInput;
class IMovesTracker;
class MatchGameConfiguration;
class MatchGameProfiler;
class MatchGameSupervisor;
class ObjectivesProgress;
class RNG;

// What the board is for at the moment: open play, placing a boost, shuffling. The mode decides what touches mean.
class IMatchGameSessionMode {
public:
    virtual ~IMatchGameSessionMode() = default;
    virtual const std::string& Key() const = 0;
    // Says what touches mean in this mode; none where they mean nothing.
    virtual Maybe<IGridInputCommandTranslator> GridInputCommandTranslator() const = 0;

    virtual void SetSession(IMatchGameSession& session) = 0;
    virtual bool CanActivate() = 0;
    // Whether another mode may take over.
    virtual bool AllowIncomingMode(IMatchGameSessionMode& mode) = 0;
    virtual void OnActivation() = 0;
    virtual void OnDeactivation() = 0;
    // Called as the first thing in every frame.
    virtual void Update() = 0;
};

// A running level: the one object through which the game drives the puzzle engine.
class IMatchGameSession : public engine::Living {
public:
    // Builds everything from the game's adapter. Call it once.
    virtual void Initialise() = 0;
    // Called on the first frame, before its update, when the objectives' counters are in place.
    virtual void OnUIReady() = 0;
    virtual void Update(Number dt) = 0;

    virtual IGrid& Grid() = 0;
    virtual ObjectivesProgress& Objectives() = 0;
    virtual IMatchGameRegulator& DistributionRegulator() = 0;
    virtual match3::RNG& RNG() = 0;
    // Switches for fixes of the engine; none where nothing is configured.
    virtual const MatchGameConfiguration* Configuration() const = 0;
    virtual MatchGameProfiler& Profiler() = 0;
    virtual Maybe<MatchGameSupervisor> Supervisor() = 0;

    // Seconds of play; all rules of the board follow this clock.
    virtual Number Delta() const = 0;
    virtual HighPrecisionNumber Time() const = 0;

    virtual Maybe<IMatchGameSessionMode> Mode() const = 0;
    // Adds a mode; false when its key is taken. The mode becomes current if asked and if the present one lets it.
    virtual bool TryAddMode(IMatchGameSessionMode& mode, bool setActive) = 0;
    // Goes to another mode. True when the mode of that key is now current.
    virtual bool TrySetMode(std::string_view key) = 0;
    Listeners<Maybe<IMatchGameSessionMode>> ModeChangedEvent;

    virtual IMatchGameSessionInput& Input() = 0;
    virtual bool TryAddExternalCommand(std::unique_ptr<IGridCommand> command) = 0;
    virtual void AddCommandFilter(IMatchGameSessionCommandFilter& filter) = 0;
    virtual void RemoveCommandFilter(IMatchGameSessionCommandFilter& filter) = 0;
    // Raised for every command that the filters let through, whatever became of it.
    Listeners<const IGridCommand&> CommandProcessedEvent;
    Listeners<> OnSuccessfulMoveDetected;

    virtual IMovesTracker& MoveTracker() = 0;
    virtual int Moves() const = 0;  // -1 for unlimited
    virtual void SetMoves(int moves) = 0;

    // Whether the board has come to rest.
    virtual bool GridHasSettled() const = 0;
    // Whether something may still happen that counts, so that nothing is lost yet.
    virtual bool ProgressMayOccur() const = 0;
    virtual HighPrecisionNumber SecondsSinceGridActivity() const = 0;

    virtual void Win() = 0;
    virtual void Lose() = 0;
};

}  // namespace match3
