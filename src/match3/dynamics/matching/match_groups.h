#pragma once

#include <vector>

#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/matching/match_evaluator.h"

namespace match3 {

class IDebugDrawer;
class IEntityCreditTaker;
class IEntityMatchable;
class IGridMatchGroups;

// Touching pieces of one colour. The group is never split: when one leaves, all leave and find each other again.
class IEntityMatchGroup : public IGridPatternSpecification {
public:
    virtual const std::vector<IEntityMatchable*>& Matchables() const = 0;
    virtual Maybe<IEntityMatchable> LeadMatchable() const = 0;  // the piece whose cell receives the special
    virtual GridBounds Bounds() const = 0;
    virtual Maybe<IEntityCreditTaker> CreditTaker() const = 0;

    virtual bool MaskNeedsRebuild() const = 0;
    virtual void RebuildTightMask(bool forceRebuild) = 0;

    // The board's present frame; a member that sees no further piece coming notes it.
    virtual std::uint64_t SyncFrame() const = 0;
    virtual bool ReadyToEvaluate() const = 0;  // whether all members have noted the present frame
    virtual bool ReadyToConfirmMatch() = 0;    // whether no member is being swapped any more

    virtual bool Matched() const = 0;
    virtual int ChainIndex() const = 0;  // 1 for the first match since the board rested, 2 for the next
    virtual Maybe<EntityMatchResult> MatchResult() = 0;
    virtual bool Disposed() const = 0;

    virtual void AddMatchable(IEntityMatchable& matchable, bool lead) = 0;
    // Takes a piece out of the group, which then lets all its pieces go. Refused once the group has matched.
    virtual bool TryRemoveMatchable(IEntityMatchable& matchable) = 0;
    // Takes all members of another group, which is to be disposed of then.
    virtual void AbsorbGroup(IEntityMatchGroup& other) = 0;
    virtual void OnMatched(EntityMatchResult result) = 0;
    virtual void OnDisposed() = 0;
    virtual void OnMatchableReadyToReleaseMatchGroup(IEntityMatchable& matchable) = 0;
    // Hits the neighbours and reports the match, once.
    virtual bool TryInvokeMatchDelegate() = 0;

    virtual std::string ToText() const = 0;

    Listeners<IEntityMatchGroup&> MatchGroupChangedEvent;
};

// All groups of the board.
class IGridMatchGroups {
public:
    virtual ~IGridMatchGroups() = default;

    virtual const std::vector<IEntityMatchGroup*>& MatchGroups() const = 0;
    virtual IEntityMatchGroup& GetNewGroup() = 0;
    virtual bool TryDisposeOfGroup(IEntityMatchGroup& group) = 0;
    virtual bool TryAddGroupToMatchedGroups(IEntityMatchGroup& group) = 0;
    virtual bool TryMarkMatchedGroupForDispatch(IEntityMatchGroup& group) = 0;

    // Disposes of the marked groups. Called once a frame, after the entities.
    virtual void Update(Number dt) = 0;

    virtual int ChainCounter() const = 0;
    virtual void ResetChainCounter() = 0;

    virtual void DebugDraw(IDebugDrawer& drawer) = 0;

    // Raised before the group's pieces learn of their match: now its specials are made.
    Listeners<IEntityMatchGroup&, EntityMatchResult&> OnGroupMatchedEvent;
};

// Hits what lies next to a match.
class IAdjacentMatchDamageApplicator {
public:
    virtual ~IAdjacentMatchDamageApplicator() = default;
    virtual void ApplyDamageFromAdjacentMatches(IEntityMatchGroup& group, EntityMatchResult& result) = 0;
};

}  // namespace match3
