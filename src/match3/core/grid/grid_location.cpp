/*
 * Keeps the lists of a cell's units and derives from them what the rest of the game asks about the
 * cell. A unit enters at once through ContainEntityUnit or in two steps, entry begun and then
 * completed, and goes likewise by removal or by a two-step exit; m_allUnits holds it from the
 * first step to the last. Each such step ends in OnUnitsChanged, which settles the cascade policy
 * before it calls the listeners. A changed policy goes to the track, which answers by setting the
 * cascade status on its cells. Predicted units stand apart: adding or removing one calls nobody.
 */
#include "match3/core/grid/grid_location.h"

#include "match3/core/basics/debug_draw.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_track.h"
#include "match3/dynamics/damage/damage.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/dynamics/movement/dynamics_module.h"
#include "match3/dynamics/movement/flow.h"

namespace match3 {

namespace {

using Units = std::vector<IEntityUnit*>;
using Policy = GridLocationCascadePolicyEnum;

bool Contains(const Units& units, const IEntityUnit& unit) { return std::find(units.begin(), units.end(), &unit) != units.end(); }

// Finds the unit by its address and keeps the order of the others. Callers use false as their
// signal to stop before they have changed anything.
bool Remove(Units& units, const IEntityUnit& unit) {
    const auto found = std::find(units.begin(), units.end(), &unit);
    if (found == units.end()) return false;
    units.erase(found);
    return true;
}

// One shared bit is enough: flags 6 and 2 collide (6 & 2 = 2), flags 4 and 2 do not. An entity
// without support collides with nothing.
bool Collides(const IEntityUnit* unit, int collisionFlags) {
    const Maybe<IEntitySupport> support = unit->Entity().Support();
    return support && (support->SupportCollisionFlags() & collisionFlags) != 0;
}

// Appends to what the list already holds, so several calls can gather into one list. The count
// taken beforehand makes the result speak for this call alone.
bool CollectColliding(const Units& units, int collisionFlags, OneOrMore<IEntitySupportRedirect*>& found) {
    const int before = found.Count();
    for (IEntityUnit* unit : units) {
        if (Collides(unit, collisionFlags)) found.Add(unit);
    }
    return found.Count() > before;
}

// A departure at exactly `time` counts as gone. A unit without a lifecycle or an estimate counts
// as staying.
bool IsGoneAt(const IEntityUnit* unit, HighPrecisionNumber time) {
    const Maybe<IEntityLifecycleModule> lifecycle = unit->Entity().Lifecycle();
    const std::optional<HighPrecisionNumber> departure =
        lifecycle ? lifecycle->TryGetEstimatedGridDepartureTime() : std::optional<HighPrecisionNumber>();
    return departure && *departure <= time;
}

// Each link from dynamics to prediction may be missing, and then the unit counts as not arrived.
// An arrival at exactly `time` counts.
bool HasArrivedAt(const IEntityUnit* unit, HighPrecisionNumber time) {
    const Maybe<IEntityDynamicsModule> dynamics = unit->Entity().Dynamics();
    const Maybe<IEntityFlow> flow = dynamics ? dynamics->Flow() : Maybe<IEntityFlow>();
    const Maybe<IEntityFlowPrediction> prediction = flow ? flow->Prediction() : Maybe<IEntityFlowPrediction>();
    return prediction && prediction->Predicted() && prediction->Time() <= time;
}

// The highest cascade policy among `policy` and those of the units' entities.
Policy HighestPolicy(const Units& units, Policy policy) {
    // std::max goes by the enumerators' values, so their order in the enum decides which policy
    // wins. The early exit takes PermitCascades to be the top one.
    for (const IEntityUnit* unit : units) {
        if (policy == Policy::PermitCascades) break;
        if (const Maybe<IEntityDynamicsModule> dynamics = unit->Entity().Dynamics()) policy = std::max(policy, dynamics->CascadePolicy());
    }
    return policy;
}

}  // namespace

IGridLocation::IGridLocation(IGrid& grid, GridCoordinates coordinates, bool invisible)
    : m_grid(grid), m_coordinates(coordinates), m_invisible(invisible), m_flow(grid.Format().DefaultFlowDirection()) {}

// Writes the coordinates, then for example "A-> [B C] ->D": A arrives, B and C rest, D leaves.
std::string IGridLocation::ToText() const {
    std::string text = m_coordinates.ToText();
    for (const IEntityUnit* unit : m_incomingUnits) text += unit->Entity().ToText() + "-> ";
    text += "[";
    for (const IEntityUnit* unit : m_containedUnits) {
        if (unit != m_containedUnits.front()) text += " ";
        text += unit->Entity().ToText();
    }
    text += "]";
    for (const IEntityUnit* unit : m_outgoingUnits) text += " ->" + unit->Entity().ToText();
    return text;
}

// Needs the neighbouring cells to exist and the flow to be set: a missing neighbour leaves its
// slot null, and the two cascade connections are chosen by the flow at the time of the call.
void IGridLocation::BuildNaturalConnections() {
    m_connections.fill(nullptr);
    const IGridFormat& format = m_grid.Format();
    for (int i = 0; i < static_cast<int>(Direction::Count); ++i) {
        const auto direction = static_cast<Direction>(i);
        const Maybe<IGridLocation> neighbour = m_grid.TryGetLocation(format.GetNeighbourCoordinates(m_coordinates, direction));
        if (neighbour) m_connections[i] = m_grid.Match().New<AdjacentGridConnection>(*neighbour, direction);
    }
    // The destination is told of the connection, as a cell's own table holds only the ways out of
    // it and not the ways in.
    for (const auto polarity : {EntityCascadePolarityEnum::Positive, EntityCascadePolarityEnum::Negative}) {
        if (const Maybe<IGridConnection> connection = TryGetCascadeConnection(polarity))
            connection->Destination()->AddCascadeSource(*connection);
    }
}

// Direction::Count has no slot, so at() throws std::out_of_range for it.
Maybe<IGridConnection> IGridLocation::TryGetConnection(Direction direction) const {
    return m_connections.at(static_cast<std::size_t>(direction));
}

void IGridLocation::SetConnection(Direction direction, Maybe<IGridConnection> connection) {
    m_connections.at(static_cast<std::size_t>(direction)) = connection;
}

// Looked up anew at each call, so the answer follows a later SetFlowDirection.
Maybe<IGridConnection> IGridLocation::TryGetCascadeConnection(EntityCascadePolarityEnum polarity) const {
    return TryGetConnection(m_grid.Format().GetCascadeDirection(m_flow, polarity));
}

// The new status is stored before the callbacks, so listeners read it from the cell. An unchanged
// status calls nobody.
void IGridLocation::SetCascadeStatus(GridLocationCascadeStatusEnum status) {
    if (status == m_cascadeStatus) return;
    m_cascadeStatus = status;
    CascadeStatusCallbackList.InvokeCallback(*this);
}

// Leaving units have no say in the policy, so a change in one of them needs no new reckoning.
void IGridLocation::OnEntityUnitCascadePolicyChanged(IEntityUnit& unit) {
    if (Contains(m_containedUnits, unit) || Contains(m_incomingUnits, unit)) DetermineCascadePolicy();
}

void IGridLocation::DetermineCascadePolicy() {
    // A spawner sets DenyCascades as the starting value, so the units can only replace it with a
    // higher policy.
    const Policy spawning = m_spawners.empty() ? Policy::NoPolicy : Policy::DenyCascades;
    const Policy policy = HighestPolicy(m_containedUnits, HighestPolicy(m_incomingUnits, spawning));
    if (policy == m_cascadePolicy) return;
    // Must be stored before the track is told, because the track reads the policy back from this
    // cell.
    m_cascadePolicy = policy;
    if (m_track) m_track->OnCascadePolicyChangedAtIndex(m_trackIndex);
}

// The index must be the cell's place in the track's list, as the track uses it to find the cell
// again when the policy changes.
void IGridLocation::SetTrack(GridTrack& track, int index) {
    m_track = track;
    m_trackIndex = index;
}

// Refusing duplicates keeps each spawner in the list once, and the policy is reckoned anew only
// when the list has changed.
bool IGridLocation::TryAddSpawner(IEntitySpawner& spawner) {
    if (std::find(m_spawners.begin(), m_spawners.end(), &spawner) != m_spawners.end()) return false;
    m_spawners.push_back(&spawner);
    DetermineCascadePolicy();
    return true;
}

bool IGridLocation::TryRemoveSpawner(IEntitySpawner& spawner) {
    if (std::erase(m_spawners, &spawner) == 0) return false;
    DetermineCascadePolicy();
    return true;
}

// Covers leaving units too: a unit cannot come back into the cell before its exit is complete.
bool IGridLocation::CanContainEntityUnit(const IEntityUnit& unit) const { return !Contains(m_allUnits, unit); }

// Does not check for duplicates; the caller must have asked CanContainEntityUnit, as
// TryContainEntityUnit does.
void IGridLocation::ContainEntityUnit(IEntityUnit& unit) {
    AddToAllUnits(unit);
    m_containedUnits.push_back(&unit);
    ExchangeModifiersOnArrival(unit);
    OnUnitsChanged(unit);
}

bool IGridLocation::TryRemoveEntityUnit(IEntityUnit& unit) {
    if (!Remove(m_containedUnits, unit)) return false;
    // Has to come before the modifiers are exchanged: a unit that is no longer in m_allUnits also
    // loses the modifiers it gives itself.
    Remove(m_allUnits, unit);
    ExchangeModifiersOnDeparture(unit);
    OnUnitsChanged(unit);
    return true;
}

// Modifiers pass when the entry begins, not when the unit comes to rest.
bool IGridLocation::TryBeginEntityUnitEntry(IEntityUnit& unit) {
    if (!CanContainEntityUnit(unit)) return false;
    AddToAllUnits(unit);
    m_incomingUnits.push_back(&unit);
    ExchangeModifiersOnArrival(unit);
    OnUnitsChanged(unit);
    return true;
}

bool IGridLocation::TryCancelEntityUnitEntry(IEntityUnit& unit) {
    if (!Remove(m_incomingUnits, unit)) return false;
    Remove(m_allUnits, unit);
    ExchangeModifiersOnDeparture(unit);
    OnUnitsChanged(unit);
    return true;
}

// Only moves the unit from one list to the other. It has been in m_allUnits and has exchanged
// modifiers since the entry began.
bool IGridLocation::TryCompleteEntityUnitEntry(IEntityUnit& unit) {
    if (!Remove(m_incomingUnits, unit)) return false;
    m_containedUnits.push_back(&unit);
    OnUnitsChanged(unit);
    return true;
}

// The unit stays in m_allUnits, so damage can still hit it while it leaves, but it no longer
// supports or obstructs anything here.
bool IGridLocation::TryBeginEntityUnitExit(IEntityUnit& unit) {
    if (!Remove(m_containedUnits, unit)) return false;
    m_outgoingUnits.push_back(&unit);
    ExchangeModifiersOnDeparture(unit);
    OnUnitsChanged(unit);
    return true;
}

// No modifiers are exchanged here, as the unit parted from the others when the exit began.
bool IGridLocation::TryCompleteEntityUnitExit(IEntityUnit& unit) {
    if (!Remove(m_outgoingUnits, unit)) return false;
    Remove(m_allUnits, unit);
    OnUnitsChanged(unit);
    return true;
}

bool IGridLocation::TryRemovePredictedEntityUnit(IEntityUnit& unit) { return Remove(m_predictedUnits, unit); }

void IGridLocation::AddToAllUnits(IEntityUnit& unit) {
    // Inserts before the first lower layer, so equal layers stay in order of arrival: a new 3 in
    // 5, 3, 1 gives 5, 3, 3, 1, with the new one behind the old. With no lower layer it goes to
    // the end.
    const auto lower = std::find_if(m_allUnits.begin(), m_allUnits.end(),
                                    [layer = unit.Layer()](const IEntityUnit* present) { return present->Layer() < layer; });
    m_allUnits.insert(lower, &unit);
}

void IGridLocation::OnUnitsChanged(const IEntityUnit& unit) {
    if (unit.Ghost()) return;
    DetermineCascadePolicy();
    UnitsChangedCallbackList.InvokeCallback(*this);
}

// Entities without a modifier module neither give nor receive. The unit is in the lists already, so it affects itself.
void IGridLocation::ExchangeModifiersOnArrival(IEntityUnit& unit) {
    const Maybe<IEntityModifierModule> arriving = unit.Entity().Modifier();
    if (unit.Ghost() || !arriving) return;
    // Leaving units take no part. Within each list the new unit gives first and receives
    // afterwards.
    for (const Units* units : {&m_incomingUnits, &m_containedUnits}) {
        for (const IEntityUnit* other : *units) arriving->TryApplyModifiersToEntity(other->Entity());
        for (const IEntityUnit* other : *units) {
            if (other->Entity().Modifier()) other->Entity().Modifier()->TryApplyModifiersToEntity(unit.Entity());
        }
    }
}

void IGridLocation::ExchangeModifiersOnDeparture(IEntityUnit& unit) {
    const Maybe<IEntityModifierModule> leaving = unit.Entity().Modifier();
    if (unit.Ghost() || !leaving) return;
    // An entity that is still on its way out of the cell keeps the modifiers that it gives itself.
    if (!Contains(m_allUnits, unit)) leaving->TryRemoveModifiersFromEntity(unit.Entity());
    // Callers have already taken the unit out of both lists, so these loops touch only the others.
    // Were it still listed, a unit that begins its exit would lose its own modifiers here.
    for (const Units* units : {&m_incomingUnits, &m_containedUnits}) {
        for (const IEntityUnit* other : *units) leaving->TryRemoveModifiersFromEntity(other->Entity());
        for (const IEntityUnit* other : *units) {
            if (other->Entity().Modifier()) other->Entity().Modifier()->TryRemoveModifiersFromEntity(unit.Entity());
        }
    }
}

bool IGridLocation::GetEntityUnitEntryObstructions(const IEntityUnit& unit, OneOrMore<IEntitySupportRedirect*>& obstructions) const {
    const Maybe<IEntitySupportable> supportable = unit.Entity().Supportable();
    if (!supportable) return false;
    const int flags = supportable->SupportableCollisionFlags();
    // Both lists must be searched in full, so the first result is kept in a variable; calling the
    // second search behind `||` after a hit would skip it and lose its units.
    const bool isContained = CollectColliding(m_containedUnits, flags, obstructions);
    return CollectColliding(m_incomingUnits, flags, obstructions) || isContained;
}

bool IGridLocation::TryGetSupports(int collisionFlags, OneOrMore<IEntitySupportRedirect*>& supports) const {
    const bool isIncoming = CollectColliding(m_incomingUnits, collisionFlags, supports);
    return CollectColliding(m_containedUnits, collisionFlags, supports) || isIncoming;
}

// Keeps rest and arrival apart, because a tunnel ends its search for room at a unit at rest but
// not at one arriving.
IGridLocation::Detected IGridLocation::DetectSupport(int collisionFlags) const {
    const auto collides = [collisionFlags](const IEntityUnit* unit) { return Collides(unit, collisionFlags); };
    return {std::any_of(m_containedUnits.begin(), m_containedUnits.end(), collides),
            std::any_of(m_incomingUnits.begin(), m_incomingUnits.end(), collides)};
}

Number IGridLocation::GetMaxProgressPossibleForIncomingUnit(const IEntityUnit& unit) const {
    const Maybe<IEntitySupportable> supportable = unit.Entity().Supportable();
    Number progress = 1;
    if (!supportable) return progress;
    // The unit may go no further than the slowest leaving unit it collides with: leavers at 0.3
    // and 0.7 give 0.3. With none in the way the result is 1.
    for (const IEntityUnit* leaving : m_outgoingUnits) {
        if (Collides(leaving, supportable->SupportableCollisionFlags())) {
            progress = Min(progress, leaving->Entity().Position().TravelProgress());
        }
    }
    return progress;
}

// A resting unit counts unless it will be gone; a predicted one must also have arrived. For time
// 5, an arrival at 4.5 with a departure at 5 gives no support, with a departure at 5.5 it does.
bool IGridLocation::IsSupportPredictedAtTime(int collisionFlags, HighPrecisionNumber time) const {
    const auto supports = [&](const IEntityUnit* unit) { return Collides(unit, collisionFlags) && !IsGoneAt(unit, time); };
    return std::any_of(m_containedUnits.begin(), m_containedUnits.end(), supports) ||
           std::any_of(m_predictedUnits.begin(), m_predictedUnits.end(),
                       [&](const IEntityUnit* unit) { return supports(unit) && HasArrivedAt(unit, time); });
}

void IGridLocation::ApplyDamage(EntityDamageBase& damage) {
    // Raised before the copy is made, so the hit sees any change that listeners make to the cell's
    // units.
    OnDamageAttempted.Raise(*this, damage);
    const Units units = m_allUnits;  // a copy, as a hit entity may leave the cell at once
    for (IEntityUnit* unit : units) {
        // A unit that an earlier hit drove out is skipped, and one that refuses the damage lets it
        // through to the next layer. If the top layer refuses and the second accepts limited
        // damage, the third is untouched.
        if (!Contains(m_allUnits, *unit) || !damage.TryApplyToEntity(unit->Entity())) continue;
        OnDamaged.Raise(*this);
        if (!damage.UnlimitedDamage()) return;
    }
}

void IGridLocation::DebugDraw(IDebugDrawer& drawer) {
    const bool isPermitted = m_cascadeStatus == GridLocationCascadeStatusEnum::Permitted;
    const engine::Colour colour = isPermitted ? engine::Colour{0, 1, 0, 1} : engine::Colour{1, 0, 0, 1};
    const NumberVector3 position(NumberVector2(m_coordinates), 0);
    drawer.DrawWireShape(DebugDrawShapeEnum::Arrow, m_flow, position, {1, 1}, colour, 1);
    // The arrow's colour shows the status, the box a policy of the cell's own; a cell without a
    // box takes its status from further up the track.
    if (m_cascadePolicy != Policy::NoPolicy) drawer.DrawWireShape(DebugDrawShapeEnum::Box, position, {1, 1}, 0, colour, 0.85f);
}

}  // namespace match3
