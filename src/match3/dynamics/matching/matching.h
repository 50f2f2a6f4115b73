#pragma once

#include <optional>

#include "match3/core/basics/containers.h"
#include "match3/core/basics/observable.h"
#include "match3/core/entities/entity_module.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/damage/credits.h"
#include "match3/dynamics/damage/damage.h"
#include "match3/dynamics/matching/match_color.h"
#include "match3/dynamics/matching/pattern_mask.h"

namespace match3 {

class IEntityMatchable;
class IEntityMatchGroup;
class IEntityMatchingModule;
class IGridLocation;
struct MatchableSpecification;

using ObservableEntityMatchGroup = Observable<Maybe<IEntityMatchGroup>>;

// What lies next to a cell for a piece of one colour. A group that touches the cell twice stands here twice.
struct MatchNeighbours {
    OneOrMore<IEntityMatchGroup*> groups;          // the groups that the piece could join
    OneOrMore<IEntityMatchable*> ungrouped;        // pieces of its colour that are in no such group
    OneOrMore<IGridLocation*> grouplessLocations;  // neighbouring cells with neither of the two
};

// What a piece still has to acknowledge of its group's changes.
enum class EntityMatchableMatchGroupStatusEnum { Ungrouped, Grouped, Removed, Added };

// What makes a piece match others of its colour. It joins its neighbours' group, waits for pieces that are falling
// towards it, and plays its part when the group matches.
class IEntityMatchable : public IEntityCreditable, public IEntityDamageSource {
public:
    virtual IEntityMatchingModule& Module() const = 0;
    virtual const MatchableSpecification& Specification() const = 0;
    virtual MatchColorEnum MatchType() const = 0;
    virtual void SetMatchType(MatchColorEnum type) = 0;
    virtual bool MatchesWith(const IEntityMatchable& other) const = 0;

    virtual void Init() = 0;
    virtual void SetDelta(Number dt) = 0;
    virtual void Update() = 0;

    virtual ObservableEntityMatchGroup& MatchGroup() = 0;
    virtual EntityMatchableMatchGroupStatusEnum MatchGroupStatus() const = 0;
    virtual bool LeadMatchableInGroup() const = 0;
    virtual ObservableBool& Matched() = 0;  // stays true once the piece has matched

    virtual bool Inhibited() const = 0;            // it ends, or a modifier keeps it from matching
    virtual bool Available() const = 0;            // not inhibited, and it rests on something
    virtual bool Adoptable() const = 0;            // its group has just dissolved, so a neighbour may pull it along
    virtual bool ReadyToConfirmMatch() const = 0;  // not being swapped
    virtual bool ReadyToReleaseMatchGroup() const = 0;
    // Lets the piece match without resting on anything, while a swap into an empty cell is tried.
    virtual void SetSupportOverride(bool value) = 0;

    // The frame in which the piece last found its group complete.
    virtual std::uint64_t SyncFrame() const = 0;
    virtual void SetSyncFrame() = 0;
    // Whether the piece asked to be evaluated without waiting; reading the request clears it.
    virtual bool ForceEvaluation() = 0;
    virtual void SetForceEvaluationLatch() = 0;
    // Whether the piece was matched by the player's own swap.
    virtual bool Executive() const = 0;
    virtual void SetExecutive(bool executive) = 0;

    virtual void DetermineMatchGroup(bool lead) = 0;
    // Whether a piece that this one matches is about to arrive next to the cell.
    virtual bool TryDetectIncomingMatchables(Maybe<IGridLocation> location) = 0;
    // The shape that the piece would belong to in another cell; none when it would join no group there. The direction leads back to its own
    // cell. The neighbours are what the answer depends on.
    virtual std::optional<FixedLongGridPatternMask> TryCreateSpeculativeMatchGroupMask(IGridLocation& location, Direction excludeDirection,
                                                                                       MatchNeighbours& neighbours) = 0;
    virtual void AssignMatchGroup(IEntityMatchGroup& group) = 0;
    virtual void OnEjectedFromMatchGroup(IEntityMatchGroup& group) = 0;
    virtual void AcknowledgeMatchGroupStatus() = 0;
    virtual void OnMatched(IEntityMatchGroup& group) = 0;
    // Called when the piece's part of the match has been shown.
    virtual void PermitReleaseOfMatchGroup() = 0;
    virtual void ClearEntityRelationships() = 0;
};

class IEntityMatchingModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    virtual Maybe<IEntityMatchable> Color() const = 0;
    virtual bool Matched() const = 0;
};

}  // namespace match3
