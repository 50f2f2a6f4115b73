/*
 * Gathers touching pieces into groups, carries a group through its match and disposes of it
 * afterwards. Adding or absorbing pieces widens the bounds and marks the mask as stale until
 * RebuildTightMask runs. OnMatched stores the result, has the grid's list count the chain and then
 * tells the members. Once all members are ready to let go, the group is queued and the next Update
 * disposes of it, whereas an unmatched group that loses a member dissolves at once.
 */
#include "match3/dynamics/matching/match_group.h"

#include <algorithm>
#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/matching/matching.h"

namespace match3 {

namespace {

template <class Visitor>
void ForEachCell(const IEntityMatchable& matchable, Visitor visit) {
    for (const IEntityUnit* unit : matchable.Entity().Units()) {
        if (const std::optional<GridCoordinates> cell = unit->TryGetCoordinates()) visit(*cell);
    }
}

}  // namespace

EntityMatchGroup::EntityMatchGroup(IGrid& grid, IGridMatchGroups& gridMatchGroups) : m_grid(grid), m_gridMatchGroups(gridMatchGroups) {
    m_matchables.reserve(k_initialMatchableListAllocationSize);
}

Maybe<IEntityCreditTaker> EntityMatchGroup::CreditTaker() const {
    return m_leadMatchable ? m_leadMatchable->CreditTaker() : Maybe<IEntityCreditTaker>();
}

// The mask is started afresh from the bounds rather than patched, so that cells of pieces that
// have left don't linger in it.
void EntityMatchGroup::RebuildTightMask(bool forceRebuild) {
    if (!forceRebuild && !m_maskNeedsRebuild) return;
    m_mask = FixedLongGridPatternMask(m_bounds);
    for (const IEntityMatchable* matchable : m_matchables) {
        ForEachCell(*matchable, [this](GridCoordinates cell) { m_mask.TrySetBitForGridCoordinates(cell, true); });
    }
    m_maskNeedsRebuild = false;
}

std::uint64_t EntityMatchGroup::SyncFrame() const { return m_grid.Frame(); }

// The frame is read once and compared with the one each member noted last, so a single member that
// hasn't noted this very frame holds the evaluation back.
bool EntityMatchGroup::ReadyToEvaluate() const {
    return std::all_of(m_matchables.begin(), m_matchables.end(),
                       [frame = SyncFrame()](const IEntityMatchable* matchable) { return matchable->SyncFrame() == frame; });
}

bool EntityMatchGroup::ReadyToConfirmMatch() {
    if (m_isReadyToConfirm) return true;
    m_isReadyToConfirm = std::all_of(m_matchables.begin(), m_matchables.end(),
                                     [](const IEntityMatchable* matchable) { return matchable->ReadyToConfirmMatch(); });
    return m_isReadyToConfirm;
}

void EntityMatchGroup::AddMatchable(IEntityMatchable& matchable, bool lead) {
    Add(matchable);
    if (lead) m_leadMatchable = matchable;
    MatchGroupChangedEvent.Raise(*this);
}

void EntityMatchGroup::Add(IEntityMatchable& matchable) {
    if (std::find(m_matchables.begin(), m_matchables.end(), &matchable) != m_matchables.end()) {
        IEntity& entity = matchable.Entity();
        foundation::LogUtils::WarningLog(fmt::format("Trying to add matchable {} {} to match group that already contains it. {}",
                                                     entity.ToText(), entity.Position().Coordinates().ToText(), ToText()));
        return;
    }
    ForEachCell(matchable, [this](GridCoordinates cell) {
        // At a count of zero the old bounds mean nothing and begin anew at this cell. Cells (2,3)
        // and (4,3) thus give bounds from (2,3) to (4,3) and a count of 2.
        m_bounds = m_count == 0 ? GridBounds{cell, cell} : m_bounds.ExpandToContain(cell);
        ++m_count;
    });
    m_matchables.push_back(&matchable);
    m_maskNeedsRebuild = true;
}

void EntityMatchGroup::AbsorbGroup(IEntityMatchGroup& other) {
    if (other.Matchables().empty()) return;
    for (IEntityMatchable* matchable : other.Matchables()) {
        Add(*matchable);
        matchable->AssignMatchGroup(*this);
    }
    MatchGroupChangedEvent.Raise(*this);
}

bool EntityMatchGroup::TryRemoveMatchable(IEntityMatchable&) {
    if (Matched()) return false;
    EjectAll();
    m_gridMatchGroups.TryDisposeOfGroup(*this);
    return true;
}

void EntityMatchGroup::EjectAll() {
    // The list is emptied before the members are told, so a callback that looks at this group
    // finds it empty, and the loop runs over a list that can't change under it.
    const std::vector<IEntityMatchable*> ejected = std::exchange(m_matchables, {});
    m_count = 0;
    m_maskNeedsRebuild = true;
    for (IEntityMatchable* matchable : ejected) matchable->OnEjectedFromMatchGroup(*this);
    if (!ejected.empty()) MatchGroupChangedEvent.Raise(*this);
}

// The specials are made before any member learns of the match, for it then knows that it merges into them.
void EntityMatchGroup::OnMatched(EntityMatchResult result) {
    // The result has to be stored first: Matched() is derived from it, and TrimToMatch and
    // TryAddGroupToMatchedGroups both read it.
    m_matchResult = std::move(result);
    if (m_matchResult->ComparisonResult() == GridPatternComparisonResultEnum::Contains) TrimToMatch();
    m_gridMatchGroups.TryAddGroupToMatchedGroups(*this);
    // TryAddGroupToMatchedGroups has just raised the counter, so the first match after a reset
    // gets 1. Read any earlier, it would give the number of the previous match.
    m_chainIndex = m_gridMatchGroups.ChainCounter();
    for (IEntityMatchable* matchable : m_matchables) matchable->OnMatched(*this);
    MatchGroupChangedEvent.Raise(*this);
}

// Members outside the pattern leave and find a new group by themselves.
void EntityMatchGroup::TrimToMatch() {
    const auto isOutside = [this](const IEntityMatchable* matchable) {
        bool isInside = false;
        ForEachCell(*matchable, [&](GridCoordinates cell) {
            // The mask is relative to the place where the pattern was found: with the location at
            // (2,3), cell (4,3) is looked up as (2,0). One cell inside is enough for a piece of
            // several cells to stay.
            isInside |= m_matchResult->Mask()->GetBitForRelativeCoordinates(cell - m_matchResult->Location());
        });
        return !isInside;
    };
    // Those who stay keep their order, and the others end up at the back, where they are copied
    // and cut off before anyone is told.
    const auto outside = std::stable_partition(m_matchables.begin(), m_matchables.end(), std::not_fn(isOutside));
    const std::vector<IEntityMatchable*> ejected(outside, m_matchables.end());
    m_matchables.erase(outside, m_matchables.end());
    for (IEntityMatchable* matchable : ejected) {
        // If the lead itself has to go, the last of the remaining members takes over, so that
        // CreditTaker still has a piece to ask.
        if (m_leadMatchable.Get() == matchable) m_leadMatchable = m_matchables.empty() ? nullptr : m_matchables.back();
        matchable->OnEjectedFromMatchGroup(*this);
    }
}

void EntityMatchGroup::OnDisposed() {
    if (!std::exchange(m_isDisposed, true)) MatchGroupChangedEvent.Raise(*this);
}

// A member sets its own flag before it calls this, so the check succeeds with the last of them.
void EntityMatchGroup::OnMatchableReadyToReleaseMatchGroup(IEntityMatchable&) {
    const bool isReleased = std::all_of(m_matchables.begin(), m_matchables.end(),
                                        [](const IEntityMatchable* matchable) { return matchable->ReadyToReleaseMatchGroup(); });
    if (isReleased) m_gridMatchGroups.TryMarkMatchedGroupForDispatch(*this);
}

// The flag is set before any damage is dealt, so a call that comes back here while the neighbours
// are being hit returns false.
bool EntityMatchGroup::TryInvokeMatchDelegate() {
    if (std::exchange(m_isMatchDelegateInvoked, true)) return false;
    const Maybe<IAdjacentMatchDamageApplicator> applicator = m_grid.AdjacentMatchDamageApplicator();
    if (applicator && m_matchResult) applicator->ApplyDamageFromAdjacentMatches(*this, *m_matchResult);
    m_grid.ReportActivity(GridActivityLevelEnum::Positive, IsExecutive() ? GridActivityFlags::ExecutiveMatch : GridActivityFlags::Match);
    return true;
}

bool EntityMatchGroup::IsExecutive() const {
    return std::any_of(m_matchables.begin(), m_matchables.end(), [](const IEntityMatchable* matchable) { return matchable->Executive(); });
}

std::string EntityMatchGroup::ToText() const {
    std::string text = fmt::format("{} matchables, matched = {}\n", m_matchables.size(), Matched() ? "True" : "False");
    for (const IEntityMatchable* matchable : m_matchables) {
        IEntity& entity = matchable->Entity();
        text += fmt::format("{} {}\n", entity.ToText(), entity.Position().Coordinates().ToText());
    }
    return text;
}

void EntityMatchGroup::DebugDraw(IDebugDrawer& drawer) {
    if (m_matchables.size() < 3) return;
    const engine::Colour colour = Matched() ? engine::Colour{1, 1, 1, 1} : engine::Colour{0.5f, 0.5f, 0.5f, 1};
    for (const IEntityMatchable* matchable : m_matchables) {
        IEntity& entity = matchable->Entity();
        for (const IEntityUnit* unit : entity.Units()) {
            const NumberVector2 position = entity.Position().Position() + NumberVector2(unit->Offset());
            drawer.DrawWireShape(DebugDrawShapeEnum::Box, NumberVector3(position, 0), {1, 1}, 0, colour, 1);
        }
    }
}

bool GridMatchGroups::IsLive(const IEntityMatchGroup& group) const {
    return std::find(m_groups.begin(), m_groups.end(), &group) != m_groups.end();
}

IEntityMatchGroup& GridMatchGroups::GetNewGroup() {
    IEntityMatchGroup& group = m_grid.Match().New<EntityMatchGroup>(m_grid, *this);
    m_groups.push_back(&group);
    return group;
}

// The group leaves the list before listeners hear of its disposal, and a second request finds
// nothing to erase and returns false.
bool GridMatchGroups::TryDisposeOfGroup(IEntityMatchGroup& group) {
    if (std::erase(m_groups, &group) == 0) return false;
    group.OnDisposed();
    return true;
}

bool GridMatchGroups::TryAddGroupToMatchedGroups(IEntityMatchGroup& group) {
    if (!IsLive(group)) return false;
    ++m_chainCounter;
    OnGroupMatchedEvent.Raise(group, *group.MatchResult());
    return true;
}

// Only queues the group, since the call comes from a member that is still busy letting go of it.
bool GridMatchGroups::TryMarkMatchedGroupForDispatch(IEntityMatchGroup& group) {
    if (!group.Matched() || !IsLive(group)) return false;
    m_groupsToDispatch.push_back(&group);
    return true;
}

void GridMatchGroups::Update(Number) {
    // The queue is swapped out first, so a group marked during this loop waits for the next
    // Update. One that was queued twice is simply not found the second time.
    for (IEntityMatchGroup* group : std::exchange(m_groupsToDispatch, {})) TryDisposeOfGroup(*group);
}

void GridMatchGroups::DebugDraw(IDebugDrawer& drawer) {
    // The cast holds because GetNewGroup alone fills the list, and it makes nothing but
    // EntityMatchGroup.
    for (IEntityMatchGroup* group : m_groups) static_cast<EntityMatchGroup*>(group)->DebugDraw(drawer);
}

}  // namespace match3
