/*
 * Holds the state of one group of touching pieces and of the board's list of such groups. Size,
 * count and mask are read straight from fields, whereas readiness is worked out by asking the
 * members. The two classes call each other: the group reports its match and its release to the
 * list, and the list tells the group when it is disposed of.
 */
#pragma once

#include <optional>

#include "match3/core/basics/debug_draw.h"
#include "match3/dynamics/matching/match_groups.h"

namespace match3 {

class IGrid;

class EntityMatchGroup : public IEntityMatchGroup, public IDebugDrawable {
public:
    EntityMatchGroup(IGrid& grid, IGridMatchGroups& gridMatchGroups);

    GridCoordinates Size() const override { return m_bounds.SizeInclusive(); }
    int Count() const override { return m_count; }
    // The group's cells as they were when the mask was last rebuilt.
    const FixedLongGridPatternMask& Mask() const override { return m_mask; }

    const std::vector<IEntityMatchable*>& Matchables() const override { return m_matchables; }
    Maybe<IEntityMatchable> LeadMatchable() const override { return m_leadMatchable; }
    GridBounds Bounds() const override { return m_bounds; }
    Maybe<IEntityCreditTaker> CreditTaker() const override;

    bool MaskNeedsRebuild() const override { return m_maskNeedsRebuild; }
    void RebuildTightMask(bool forceRebuild) override;

    std::uint64_t SyncFrame() const override;
    bool ReadyToEvaluate() const override;
    bool ReadyToConfirmMatch() override;

    // There is no separate flag: storing a result is what makes the group matched, and nothing
    // takes the result away again.
    bool Matched() const override { return m_matchResult.has_value(); }
    int ChainIndex() const override { return m_chainIndex; }
    // Points into this group, so it is good only as long as the group lives. Null before the
    // match.
    Maybe<EntityMatchResult> MatchResult() override { return m_matchResult ? &*m_matchResult : nullptr; }
    bool Disposed() const override { return m_isDisposed; }

    void AddMatchable(IEntityMatchable& matchable, bool lead) override;
    bool TryRemoveMatchable(IEntityMatchable& matchable) override;
    void AbsorbGroup(IEntityMatchGroup& other) override;
    void OnMatched(EntityMatchResult result) override;
    void OnDisposed() override;
    void OnMatchableReadyToReleaseMatchGroup(IEntityMatchable& matchable) override;
    bool TryInvokeMatchDelegate() override;

    std::string ToText() const override;
    void DebugDraw(IDebugDrawer& drawer) override;

private:
    static constexpr int k_initialMatchableListAllocationSize = 8;

    void Add(IEntityMatchable& matchable);
    void EjectAll();
    void TrimToMatch();
    bool IsExecutive() const;

    IGrid& m_grid;
    IGridMatchGroups& m_gridMatchGroups;
    std::vector<IEntityMatchable*> m_matchables;
    Maybe<IEntityMatchable> m_leadMatchable;
    // Widens with each added cell, and begins anew with the first cell added at a count of zero.
    GridBounds m_bounds;
    int m_count = 0;  // the number of cells
    FixedLongGridPatternMask m_mask;
    // Starts out true, so that the first RebuildTightMask builds the mask even without force.
    bool m_maskNeedsRebuild = true;

    std::optional<EntityMatchResult> m_matchResult;
    // Stays 0 until the match and then keeps the counter's value of that moment, so a later
    // ResetChainCounter doesn't alter it.
    int m_chainIndex = 0;
    bool m_isReadyToConfirm = false;  // stays true once no member is being swapped any more
    bool m_isMatchDelegateInvoked = false;
    bool m_isDisposed = false;
};

class GridMatchGroups : public IGridMatchGroups {
public:
    explicit GridMatchGroups(IGrid& grid) : m_grid(grid) {}

    const std::vector<IEntityMatchGroup*>& MatchGroups() const override { return m_groups; }
    IEntityMatchGroup& GetNewGroup() override;
    bool TryDisposeOfGroup(IEntityMatchGroup& group) override;
    bool TryAddGroupToMatchedGroups(IEntityMatchGroup& group) override;
    bool TryMarkMatchedGroupForDispatch(IEntityMatchGroup& group) override;
    void Update(Number dt) override;
    int ChainCounter() const override { return m_chainCounter; }
    void ResetChainCounter() override { m_chainCounter = 0; }
    void DebugDraw(IDebugDrawer& drawer) override;

private:
    bool IsLive(const IEntityMatchGroup& group) const;

    IGrid& m_grid;
    // The live groups. Disposal drops the pointer from here but doesn't delete the group.
    std::vector<IEntityMatchGroup*> m_groups;
    // Matched groups whose members are all ready to let go, waiting for Update.
    std::vector<IEntityMatchGroup*> m_groupsToDispatch;
    int m_chainCounter = 0;
};

}  // namespace match3
