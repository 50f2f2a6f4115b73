#pragma once

#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/grid_coordinates.h"
#include "match3/core/observable.h"
#include "match3/dynamics/pattern_mask.h"

namespace match3 {

class IDebugDrawer;
class IEntity;
class IEntityCreditTaker;
class IEntityMatchable;
class IEntityMatchGroup;
class IGridMatchGroups;

// One pattern that counts as a match.
class IEntityMatchSpecification {
public:
    virtual ~IEntityMatchSpecification() = default;
    virtual const std::string& ID() const = 0;
    virtual int Priority() const = 0;
    virtual const IGridPatternSpecification& GridPattern() const = 0;
};

// What a group of pieces amounts to: the pattern found in it, and the specials that it makes.
class IEntityMatchResult {
public:
    virtual ~IEntityMatchResult() = default;
    virtual GridPatternComparisonResultEnum ComparisonResult() const = 0;
    virtual Maybe<const IEntityMatchSpecification> PrimarySpecification() const = 0;
    virtual GridCoordinates PrimaryOffset() const = 0;
    // Relative cell (x, y) of the mask is the board's cell Location() + (x, y).
    virtual Maybe<IGridPatternMask> Mask() const = 0;
    virtual GridCoordinates Location() const = 0;
    // Types of the special pieces to make.
    virtual const std::vector<std::string>& Specials() const = 0;
    virtual const std::vector<IEntity*>& SpawnedEntities() const = 0;
    virtual void AddSpawnedEntity(IEntity& entity) = 0;
};
using ObservableEntityMatchResult = Observable<Maybe<IEntityMatchResult>>;

class IEntityMatchEvaluator {
public:
    virtual ~IEntityMatchEvaluator() = default;
    // Always a result; it says by itself whether there is a match.
    virtual IEntityMatchResult& EvaluateMatchGroup(IEntityMatchGroup& group) = 0;
    virtual IEntityMatchResult& EvaluatePattern(const IGridPatternSpecification& pattern, const GridBounds& bounds) = 0;
};

// Touching pieces of one colour. It is never split: when one leaves, all leave and find each other again.
class IEntityMatchGroup : public IGridPatternSpecification {
public:
    virtual IGridMatchGroups& GridMatchGroups() const = 0;
    virtual const std::vector<IEntityMatchable*>& Matchables() const = 0;
    virtual Maybe<IEntityMatchable> LeadMatchable() const = 0;  // its cell receives the special piece
    virtual GridBounds Bounds() const = 0;
    virtual Maybe<IEntityCreditTaker> CreditTaker() const = 0;

    virtual bool MaskNeedsRebuild() const = 0;
    virtual void RebuildTightMask(bool forceRebuild) = 0;

    virtual std::int64_t SyncFrame() const = 0;
    virtual bool ReadyToEvaluate() const = 0;
    virtual bool ReadyToConfirmMatch() const = 0;

    virtual bool Matched() const = 0;
    virtual int ChainIndex() const = 0;  // how many waves of matches came before it
    virtual ObservableEntityMatchResult& MatchResult() = 0;
    virtual bool Disposed() const = 0;

    virtual bool TryAddMatchable(IEntityMatchable& matchable, bool lead) = 0;
    virtual bool TryRemoveMatchable(IEntityMatchable& matchable) = 0;
    virtual bool TryAbsorbGroup(IEntityMatchGroup& other) = 0;
    virtual void OnMatched(IEntityMatchResult& result) = 0;
    virtual void OnDisposed() = 0;
    virtual void OnMatchableReadyToReleaseMatchGroup(IEntityMatchable& matchable) = 0;
    virtual bool TryInvokeMatchDelegate() = 0;

    Listeners<IEntityMatchGroup&> MatchGroupChangedEvent;
};

// All groups of the board.
class IGridMatchGroups {
public:
    virtual ~IGridMatchGroups() = default;

    virtual const engine::OrderedSet<IEntityMatchGroup*>& MatchGroups() const = 0;
    virtual IEntityMatchGroup& GetNewGroup() = 0;
    virtual bool TryDisposeOfGroup(IEntityMatchGroup& group) = 0;
    virtual bool TryAddGroupToMatchedGroups(IEntityMatchGroup& group, IEntityMatchResult& result) = 0;
    virtual bool TryMarkMatchedGroupForDispatch(IEntityMatchGroup& group) = 0;

    // Once a frame, after the entities.
    virtual void Update(Number dt) = 0;

    virtual int ChainCounter() const = 0;
    virtual void ResetChainCounter() = 0;

    virtual void DebugDraw(IDebugDrawer& drawer) = 0;

    Listeners<IEntityMatchGroup&, Maybe<IEntityMatchResult>> OnGroupMatchedEvent;
    Listeners<IEntityMatchGroup&, Maybe<IEntityMatchResult>> OnGroupDisposedEvent;
};

// Hits what lies next to a match.
class IAdjacentMatchDamageApplicator {
public:
    virtual ~IAdjacentMatchDamageApplicator() = default;
    virtual void ApplyDamageFromAdjacentMatches(IEntityMatchGroup& group, Maybe<IEntityMatchResult> result) = 0;
};

}  // namespace match3
