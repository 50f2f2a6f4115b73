#pragma once

#include <memory>
#include <string>

#include "match3/core/objectives/objectives.h"
#include "match3/core/session/session.h"

namespace match3 {

class ILookAheadPatterns;
class MatchGameObjectivesData;
class ObjectiveSpawnerTargetingBehaviour;
class ObjectiveTargetingPriorities;
class TargetingBehavioursDictionary;

// The session's clock.
class IMatchGameSessionTime {
public:
    virtual ~IMatchGameSessionTime() = default;
    virtual int Frame() const = 0;
    virtual HighPrecisionNumber Time() const = 0;
    virtual Number Delta() const = 0;
    virtual void Update(Number dt) = 0;
};

// Everything that the game supplies for one level. The session asks for it in the order given here.
class IMatchGameSessionAdapter : public IObjectiveListener {
public:
    virtual MatchGameObjectivesData& Objectives() = 0;
    virtual const ObjectiveTargetingPriorities& TargetingPriorities() = 0;
    virtual const TargetingBehavioursDictionary& TargetingBehaviours() = 0;
    virtual const match3::ObjectiveSpawnerTargetingBehaviour& ObjectiveSpawnerTargetingBehaviour() = 0;

    // Takes the session, and tells the entity factory of it, before any entity is made.
    virtual void SetSession(IMatchGameSession& session) = 0;
    virtual const ILookAheadPatterns& LookAheadPatterns() = 0;
    // Makes an empty board of the level's size.
    virtual IGrid& CreateGrid(ObjectivesProgress& objectives, int gridIndex, const ILookAheadPatterns& lookAheadPatterns) = 0;
    virtual std::unique_ptr<IMatchGameSessionTime> CreateTime() = 0;
    virtual IMatchGameSessionInput& CreateInput() = 0;
    virtual void InitialiseEntityBehaviourRegistry() = 0;
    virtual void InitialiseEntityRulesRegistry() = 0;
    virtual IMatchGameRegulator& CreateDistributionDispositionRegulator(IMatchGameSession& session) = 0;
    // Fills the board from the level.
    virtual void SetInitialGridState(IGrid& grid, int gridIndex) = 0;

    virtual int StartingMoves() const = 0;  // below 1 for a level without a limit
    virtual void MovesChanged(int moves) = 0;
    virtual void NotifyNoMovesRemaining() = 0;
    virtual void NotifyInfiniteMoves() = 0;

    // The boost bar over the board.
    virtual const std::string& ActiveInGameBoost() const = 0;
    virtual void SetActiveInGameBoost(std::string boostType) = 0;
    virtual void SelectInGameBoost(std::string_view boostType) = 0;
    virtual void DisableInGameBoostOverlay() = 0;
};

}  // namespace match3
