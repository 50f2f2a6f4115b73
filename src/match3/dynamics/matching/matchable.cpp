/*
 * Lets a coloured piece find its group, wait for pieces still on their way and take part in a
 * match. DetermineMatchGroup joins or founds a group out of what CollectFromNeighbours finds,
 * while TryDetectIncomingMatchables tells whether another fitting piece may still come. Membership
 * is kept on both sides, in the group's list and in m_matchGroup here, so the two have to change
 * together. After OnMatched the piece holds on to its group until PermitReleaseOfMatchGroup lets
 * go. The static helpers look up matchables for other code and send the chain message to the view.
 */
#include "match3/dynamics/matching/matchable.h"

#include <algorithm>
#include <array>
#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/session/configuration.h"
#include "match3/core/session/session.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/matching/matching_specification.h"
#include "match3/dynamics/movement/dynamics_module.h"
#include "match3/dynamics/movement/flow.h"
#include "match3/specials/pieces/special_merge.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

using GroupStatus = EntityMatchableMatchGroupStatusEnum;

EntityColorMatchable::EntityColorMatchable(IEntityMatchingModule& module, const MatchableSpecification& specification)
    : m_module(module), m_specification(specification), m_matchType(specification.matchType), m_fsm(module, *this) {}

void EntityColorMatchable::Init() {
    const Maybe<IEntityDynamicsModule> dynamics = Entity().Dynamics();
    if (dynamics && dynamics->Flow()) {
        dynamics->Flow()->BeganTravelToGridCoordinatesEvent.Add(this, &EntityColorMatchable::OnCoordinatesWillChange);
    }
    m_fsm.Init();
}

bool EntityColorMatchable::LeadMatchableInGroup() const {
    const Maybe<IEntityMatchGroup>& group = m_matchGroup.Value();
    return group && group->LeadMatchable().Get() == this;
}

// ReadyToEvaluate compares this value with the present frame, so a frame noted earlier no longer
// counts and has to be noted again. Without a group the old value stays.
void EntityColorMatchable::SetSyncFrame() {
    if (m_matchGroup.Value()) m_syncFrame = m_matchGroup.Value()->SyncFrame();
}

// Joins the first group next to the piece and unites the other neighbouring groups with it, or founds a group. Neighbours whose
// group has just dissolved follow.
void EntityColorMatchable::DetermineMatchGroup(bool lead) {
    MatchNeighbours neighbours;
    if (const Maybe<IGridLocation> location = Entity().PrimaryUnit()->Location()) {
        // Direction::Count leaves no side out, and the true restricts the ungrouped neighbours to
        // adoptable ones.
        CollectFromNeighbours(*location, true, Direction::Count, neighbours);
    }
    // With neighbouring groups A and B, the first Join puts this piece into A and the second makes
    // A absorb B. The lead therefore matters only for the group joined first.
    for (IEntityMatchGroup* group : neighbours.groups) Join(*group, lead);
    if (!m_matchGroup.Value()) Join(Entity().Grid()->MatchGroups().GetNewGroup(), lead);
    // Runs last, when this piece has its group, so that an orphan repeating the search finds that
    // group next to it.
    for (IEntityMatchable* orphan : neighbours.ungrouped) orphan->DetermineMatchGroup(false);
}

void EntityColorMatchable::Join(IEntityMatchGroup& group, bool lead) {
    const Maybe<IEntityMatchGroup> own = m_matchGroup.Value();
    if (!own) {
        group.AddMatchable(*this, lead);
        AssignMatchGroup(group);
    } else if (own.Get() != &group && !group.Disposed()) {
        // The other group's members are reassigned before it is disposed of, so none of them is
        // left pointing to a dead group. One that was disposed of since the neighbours were
        // collected is passed over.
        own->AbsorbGroup(group);
        Entity().Grid()->MatchGroups().TryDisposeOfGroup(group);
    }
}

// A connection with a redirection counts as no neighbour, so neither the grouping nor the search
// for arrivals reaches across it.
Maybe<IGridLocation> EntityColorMatchable::NeighbourThatMatches(const IGridLocation& location, Direction direction) {
    const Maybe<IGridConnection> connection = location.TryGetConnection(direction);
    return connection && !connection->Redirection() ? connection->Destination() : Maybe<IGridLocation>();
}

// Sorts what lies around a cell into groups, ungrouped pieces and cells where nothing suitable was
// found. It adds to the given result and doesn't clear it first.
void EntityColorMatchable::CollectFromNeighbours(const IGridLocation& location, bool orphansOnly, Direction excludeDirection,
                                                 MatchNeighbours& neighbours) {
    for (const Direction direction : location.Grid().Format().GroupingDirections()) {
        if (direction == excludeDirection) continue;
        const Maybe<IGridLocation> neighbour = NeighbourThatMatches(location, direction);
        if (neighbour && !TryCollectFromLocation(*neighbour, orphansOnly, neighbours)) {
            neighbours.grouplessLocations.Add(neighbour.Get());
        }
    }
}

bool EntityColorMatchable::TryCollectFromLocation(const IGridLocation& location, bool orphansOnly, MatchNeighbours& neighbours) {
    bool hasCollected = false;
    for (const IEntityUnit* unit : location.ContainedUnits()) {
        const Maybe<IEntityMatchable> matchable = EntityMatchingUtils::TryGetMatchableFromEntity(unit->Entity());
        if (!matchable || !MatchesWith(*matchable) || matchable->Matched().Value()) continue;
        const Maybe<IEntityMatchGroup> group = matchable->MatchGroup().Value();
        // A piece whose group has already matched is handled like one without a group, since that
        // group is no longer open to others.
        if (group && !group->Matched()) {
            neighbours.groups.Add(group.Get());
        } else if (!orphansOnly || matchable->Adoptable()) {
            neighbours.ungrouped.Add(matchable.Get());
        } else {
            continue;
        }
        hasCollected = true;
    }
    return hasCollected;
}

bool EntityColorMatchable::TryDetectIncomingMatchables(Maybe<IGridLocation> location) {
    if (!location) {
        foundation::LogUtils::WarningLog(fmt::format("{} at {} trying to detect incoming matchables with a null location",
                                                     Entity().ToText(), Entity().Position().Coordinates().ToText()));
        return false;
    }
    // A neighbour that came to rest in this same frame joins in its own update.
    MatchNeighbours neighbours;
    CollectFromNeighbours(*location, false, Direction::Count, neighbours);
    const auto isAvailable = [](const IEntityMatchable* matchable) { return matchable->Available(); };
    // An available neighbour without a group is reason enough to wait, which spares the search
    // along the flow.
    if (std::any_of(neighbours.ungrouped.begin(), neighbours.ungrouped.end(), isAvailable)) return true;
    // Has to run before the search, because LookForArrival reads m_useFix2266.
    CacheValuesFromConfiguration();
    return IsMatchArriving(*location, location->Grid().Format().GroupingDirections(), 1);
}

// Whether a matching piece is about to arrive: follows the flow upwards from the cell's neighbours, two cells far.
bool EntityColorMatchable::IsMatchArriving(const IGridLocation& location, std::span<const Direction> directions, int iteration) {
    const IGridFormat& format = location.Grid().Format();
    for (const Direction direction : directions) {
        const Maybe<IGridLocation> source = NeighbourThatMatches(location, direction);
        // Only a cell that flows into this one can deliver a piece: a source above counts if its
        // flow points down.
        if (!source || source->Flow() != format.GetInverseDirection(direction)) continue;
        const Arrival arrival = LookForArrival(*source);
        if (arrival == Arrival::Match) return true;
        // Blocked ends the search along this path alone, and the remaining directions are still
        // tried.
        if (arrival == Arrival::Blocked || iteration >= k_maxIterationsForDetectingIncomingMatchables) continue;
        // The first step looks at the sides on which pieces group. From here on the movement
        // directions count, as the question is now what may flow into the source.
        if (IsMatchArriving(*source, format.MovementDirections(), iteration + 1)) return true;
    }
    return false;
}

// Match means that a fitting piece is in the cell or entering it, Blocked that something there
// keeps others from coming through, and None that the search may go on beyond it. Among the
// contained units a blocking one outweighs a fitting one, whichever comes first.
EntityColorMatchable::Arrival EntityColorMatchable::LookForArrival(const IGridLocation& source) {
    const Maybe<IEntitySupportable> supportable = Entity().Supportable();
    const int collisionFlags = supportable ? supportable->SupportableCollisionFlags() : 0;
    Arrival arrival = Arrival::None;
    for (const IEntityUnit* unit : source.ContainedUnits()) {
        const Maybe<IEntityMatchable> matchable = EntityMatchingUtils::TryGetMatchableFromEntity(unit->Entity());
        // With the switch off, a matchable is judged like any other contained unit, by its support
        // alone.
        if (m_useFix2266 && matchable) {
            // A piece that may not match will never join a group, so nobody waits for it.
            if (!MatchesWith(*matchable) || matchable->MatchGroup().Value() || matchable->Inhibited()) return Arrival::Blocked;
            arrival = Arrival::Match;
            continue;
        }
        const Maybe<IEntitySupport> support = unit->Entity().Support();
        // One shared flag is enough to block: support flags 0110 and collision flags 0010 have a
        // bit in common. A piece that has no supportable uses 0 and overlaps with nothing, but a
        // unit without support blocks it all the same.
        if (!support || (support->SupportCollisionFlags() & collisionFlags) != 0) return Arrival::Blocked;
    }
    if (arrival == Arrival::Match) return arrival;
    for (const IEntityUnit* unit : source.IncomingUnits()) {
        const Maybe<IEntityMatchable> matchable = EntityMatchingUtils::TryGetMatchableFromEntity(unit->Entity());
        if (!matchable) continue;
        if (!MatchesWith(*matchable) || matchable->Matched().Value()) return Arrival::Blocked;
        // Doesn't return yet, because a later incoming unit of another colour can still block the
        // cell.
        arrival = Arrival::Match;
    }
    return arrival;
}

// Without a grid nothing is marked as cached, and a later call tries again. Once there is a grid
// the answer is final, and the switch stays off if there is no session or configuration.
void EntityColorMatchable::CacheValuesFromConfiguration() {
    const Maybe<IGrid> grid = Entity().Grid();
    if (m_configurationValuesCached || !grid) return;
    m_configurationValuesCached = true;
    const MatchGameConfiguration* const configuration = grid->Session() ? grid->Session()->Configuration() : nullptr;
    m_useFix2266 = configuration && configuration->Exists(MatchGameConfiguration::k_Fix2266);
}

// Works out which cells would belong together if this piece lay at the given location, without
// joining any group. There is no mask when no group borders on it. Ungrouped neighbours aren't
// part of the mask, but the caller finds them in the collected result.
std::optional<FixedLongGridPatternMask> EntityColorMatchable::TryCreateSpeculativeMatchGroupMask(IGridLocation& location,
                                                                                                 Direction excludeDirection,
                                                                                                 MatchNeighbours& neighbours) {
    CollectFromNeighbours(location, false, excludeDirection, neighbours);
    if (!neighbours.groups.Any()) return std::nullopt;
    FixedLongGridPatternMask mask;
    mask.TrySetBitForGridCoordinates(location.Coordinates(), true);
    for (IEntityMatchGroup* group : neighbours.groups) {
        // A mask may be stale since the last piece was added and would then lack that piece's
        // cells.
        group->RebuildTightMask(false);
        mask.TryOverlayMask(group->Mask());
    }
    if (excludeDirection != Direction::Count) {
        const GridCoordinates own = location.Grid().Format().GetNeighbourCoordinates(location.Coordinates(), excludeDirection);
        // A neighbouring group may include the cell on the excluded side. If the location is (3,2)
        // and that side leads to (3,1), the bit for (3,1) is cleared while the one for (3,2)
        // stays.
        if (mask.GetBitForGridCoordinates(own)) mask.TrySetBitForGridCoordinates(own, false);
    }
    return mask;
}

// Also called when another group absorbs this piece, so a piece that was Grouped can become Added
// again.
void EntityColorMatchable::AssignMatchGroup(IEntityMatchGroup& group) {
    m_matchGroupStatus = GroupStatus::Added;
    m_matchGroup.SetValue(group);
}

void EntityColorMatchable::OnEjectedFromMatchGroup(IEntityMatchGroup&) {
    m_matchGroupStatus = GroupStatus::Removed;
    m_matchGroup.SetValue({});
}

// Added and Removed last until this call, which lets a fresh change of group be told apart from a
// settled state.
void EntityColorMatchable::AcknowledgeMatchGroupStatus() {
    if (m_matchGroupStatus == GroupStatus::Added) m_matchGroupStatus = GroupStatus::Grouped;
    if (m_matchGroupStatus == GroupStatus::Removed) m_matchGroupStatus = GroupStatus::Ungrouped;
}

// Needs a group with a stored result and an entity with a lifecycle, as it dereferences both. A
// repeated call only logs, so the merge delegate isn't added and credit isn't taken twice.
void EntityColorMatchable::OnMatched(IEntityMatchGroup& group) {
    if (m_matched.Value()) {
        foundation::LogUtils::WarningLog(fmt::format("matchable {} OnMatch called with Matched already true", Entity().ToText()));
        return;
    }
    m_matched.SetValue(true);
    m_module.ScheduleUpdateThisFrame();
    IEntityLifecycleModule& lifecycle = *Entity().Lifecycle();
    if (lifecycle.Specification() && group.MatchResult()->SpawnedEntities().Any()) {
        lifecycle.AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum::Merge);
        lifecycle.TryAddEndDelegate(Entity().Match().New<EntitySpecialMergeLifecycleDelegate>(*lifecycle.Specification()));
    }
    if (lifecycle.Credit() && group.CreditTaker()) lifecycle.Credit()->TryTakeCredit(*group.CreditTaker());
}

void EntityColorMatchable::PermitReleaseOfMatchGroup() {
    const Maybe<IEntityMatchGroup> group = m_matchGroup.Value();
    if (m_readyToReleaseMatchGroup || !m_matched.Value() || !group || !group->Matched()) return;
    // The flag has to be up before the group is told, because the group then asks all its members,
    // this one included. The piece forgets the group only afterwards.
    m_readyToReleaseMatchGroup = true;
    group->OnMatchableReadyToReleaseMatchGroup(*this);
    m_matchGroup.SetValue({});
}

// An unmatched group dissolves as a whole here. One that has matched refuses, and the piece keeps
// its group.
void EntityColorMatchable::ClearEntityRelationships() {
    if (m_matchGroup.Value()) m_matchGroup.Value()->TryRemoveMatchable(*this);
}

std::string EntityColorMatchable::DebugString() const {
    return fmt::format("MatchType: {}\nMatched: {}\nFSM: {}", engine::EnumName(m_matchType), m_matched.Value() ? "True" : "False",
                       m_fsm.DebugString());
}

MatchColorEnum EntityMatchingUtils::PickRandomColor(int colorCount, engine::Random& random) {
    return static_cast<MatchColorEnum>(random.Int(1, colorCount + 1));
}

Maybe<IEntityMatchable> EntityMatchingUtils::TryGetMatchableFromEntity(const IEntity& entity) {
    return entity.Matching() ? entity.Matching()->Color() : Maybe<IEntityMatchable>();
}

// Goes by coordinates and not by connections, so redirections play no part here, unlike in
// CollectFromNeighbours. A neighbouring cell yields at most one piece, and one that lies there
// takes precedence over a predicted one.
std::vector<IEntityMatchable*> EntityMatchingUtils::TryCollectActualAndPredictedColorMatchablesFromNeighbours(const IGridLocation& location,
                                                                                                              Direction excludeDirection) {
    const auto findUnmatched = [](const std::vector<IEntityUnit*>& units) {
        for (const IEntityUnit* unit : units) {
            const Maybe<IEntityMatchable> matchable = TryGetMatchableFromEntity(unit->Entity());
            if (matchable && !matchable->Matched().Value()) return matchable;
        }
        return Maybe<IEntityMatchable>();
    };
    std::vector<IEntityMatchable*> matchables;
    const IGridFormat& format = location.Grid().Format();
    for (const Direction direction : format.GroupingDirections()) {
        if (direction == excludeDirection) continue;
        const auto neighbour = location.Grid().TryGetLocation(format.GetNeighbourCoordinates(location.Coordinates(), direction));
        if (!neighbour) continue;
        Maybe<IEntityMatchable> found = findUnmatched(neighbour->ContainedUnits());
        if (!found) found = findUnmatched(neighbour->PredictedUnits());
        if (found) matchables.push_back(found.Get());
    }
    return matchables;
}

void EntityMatchingUtils::TrySendMatchChainMessageToView(IEntityMatchable& matchable) {
    static constexpr std::array k_matchChainViewMessages = {"MatchChain1", "MatchChain2",  "MatchChain3", "MatchChain4",
                                                            "MatchChain5", "MatchChain6",  "MatchChain7", "MatchChain8",
                                                            "MatchChain9", "MatchChain10", "MatchChain11"};
    const Maybe<IEntityViewModule> view = matchable.Entity().View();
    if (!view || !view->Main()) return;
    // The index is held between 1 and 11: chain index 3 sends MatchChain3, and 14 sends
    // MatchChain11. The piece must still have its group at this point.
    const int message = std::clamp(matchable.MatchGroup().Value()->ChainIndex(), 1, static_cast<int>(k_matchChainViewMessages.size()));
    view->Main()->ProcessMessage(k_matchChainViewMessages[message - 1]);
}

void EntityMatchingUtils::AnnounceMatchLedBy(const IEntity& entity) {
    const Maybe<IEntityMatchable> matchable = TryGetMatchableFromEntity(entity);
    // LeadMatchableInGroup is true only for a piece with a group, which the call that follows
    // relies on. Asking for the lead also keeps the other members from sending the same message.
    if (matchable && matchable->LeadMatchableInGroup() && matchable->Matched().Value()) TrySendMatchChainMessageToView(*matchable);
}

}  // namespace match3
