/*
 * Keeps track of what holds a piece up and of whether it could slide off diagonally. Support is
 * looked up in the cells next to the leading edge and noted by both the supporter and the
 * supported piece, so removal has to reach both as well. Each cascade sensor joins two findings,
 * that nothing supports the piece on its diagonal and that the cells there permit a cascade, into
 * one availability flag, which changes in Refresh. The cascadable reads the flags of its two
 * sensors to name the directions to try.
 */
#include "match3/dynamics/movement/entity_support.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"

namespace match3 {

bool EntityDynamicsSupport::TryAddSupporting(IEntitySupportable& supportable, IEntitySupportRedirect& source) {
    if (&supportable.Entity() == &m_entity) foundation::LogUtils::ErrorLog("Trying to support self");
    // Listeners hear of a new relation only, not of one that the base class turned down.
    if (!EntitySupportBase::TryAddSupporting(supportable, source)) return false;
    SupportingChangedDelegateEvent.Raise(*this, supportable, true);
    return true;
}

bool EntityDynamicsSupportableBase::TryAddSupportWithSource(IEntitySupport& support, IEntitySupportRedirect& source) {
    if (&support == m_entity.Support().Get()) foundation::LogUtils::ErrorLog("Trying to be supported by self");
    return Succeeded(m_supportTracker.TryAddSource(support, source));
}

bool EntityDynamicsSupportableBase::TryRemoveSupportWithSource(IEntitySupport& support, IEntitySupportRedirect& source) {
    return Succeeded(m_supportTracker.TryRemoveSource(support, source));
}

bool EntityDynamicsSupportableBase::TryRemoveSupportAllSources(IEntitySupport& support) {
    return Succeeded(m_supportTracker.TryRemoveAllSources(support));
}

void EntityDynamicsSupportableBase::TryRemoveAllSupport() {
    // The supporters are told while the tracker still lists them. If it were emptied first, this
    // loop would find nobody, and they would go on holding a piece that no longer knows of them.
    for (std::size_t i = 0; i < Supporters().size(); ++i) Supporters()[i]->TryRemoveSupportingAllSources(*this);
    m_supportTracker.TryRemoveAll();
}

void EntityDynamicsSupportableBase::EstablishSupportInDirection(Direction direction) {
    const Maybe<IGrid> grid = m_entity.Grid();
    if (!grid || m_entity.Position().Travelling()) return;
    for (IEntityUnit* unit : m_entity.GetUnitsWithLeadingEdgeInDirection(direction)) {
        const Maybe<IGridLocation> neighbour = unit->TryGetNeighbourLocation(direction);
        if (!neighbour) {
            // Beyond the last cell the edge of the grid holds the piece up. The unit stands in as
            // the source, so each unit of a wide piece adds a source of its own.
            EstablishSupportFrom(grid->GridEdge(), *unit, *unit);
            continue;
        }
        OneOrMore<IEntitySupportRedirect*> found;
        neighbour->TryGetSupports(m_supportableCollisionFlags, found);
        for (IEntitySupportRedirect* redirect : found) EstablishSupportFrom(*redirect, *redirect, *unit);
    }
}

// Notes the relation on both sides. The supporter comes first, as it refuses a piece that it holds already.
void EntityDynamicsSupportableBase::EstablishSupportFrom(IEntitySupportRedirect& found, IEntitySupportRedirect& source, IEntityUnit& unit) {
    const Maybe<IEntitySupport> support = found.SupportRedirect();
    if (support && support->TryAddSupporting(*this, unit)) TryAddSupportWithSource(*support, source);
}

Direction EntityDynamicsCascadeSupportable::Direction() const {
    return IGrid::FormatOf(Entity().Grid()).GetCascadeDirection(Entity().FlowDirection(), m_cascadePolarity);
}

// The owner is still being built when it creates its sensors, and this constructor already asks it
// for its entity. An owner must therefore set its entity before its sensors, as the member order
// of EntityDynamicsCascadable does.
EntityCascadeSensor::EntityCascadeSensor(IEntityCascadable& cascadable, EntityCascadePolarityEnum polarity)
    : m_cascadable(cascadable), m_supportable(cascadable.Entity(), polarity) {
    m_supportable.SupportState().ValueChanged.Add(this, &EntityCascadeSensor::OnSupportStateChanged);
    Refresh();
}

void EntityCascadeSensor::Refresh() {
    EstablishSupport();
    const bool isVacant = m_supportable.SupportState().IsEqual(ContactTrackerStatusEnum::None);
    const bool isAvailable = isVacant && m_cascadeStatusFromLocations == GridLocationCascadeStatusEnum::Permitted;
    // Finding support can change the support state and so lead back into Refresh. The flag is
    // stored before the event goes out, so the outer call then sees no difference and does not
    // raise it a second time.
    if (std::exchange(m_available, isAvailable) != isAvailable) m_cascadable.SensorAvailabilityChangedEvent.Raise();
}

void EntityCascadeSensor::OnSupportStateChanged(ContactTrackerStatusEnum) {
    // Without this check, dropping support would start a new search in the middle of the removal
    // and could find the same supporters again.
    if (!m_clearingSupport) Refresh();
}

void EntityCascadeSensor::EstablishSupport() {
    if (!m_cascadable.Entity().AttachedToGrid()) return;
    m_supportable.EstablishSupport();
    GatherCascadeLocations();
}

void EntityCascadeSensor::GatherCascadeLocations() {
    // The old cells are let go first, so the sensor stops listening to cells that the piece has
    // moved away from and is not left registered with them.
    ForgetCascadeLocations();
    const Direction direction = CascadeDirection();
    for (const IEntityUnit* unit : m_cascadable.Entity().GetUnitsWithLeadingEdgeInDirection(direction)) {
        const Maybe<IGridLocation> location = unit->TryGetNeighbourLocation(direction);
        if (!location) continue;
        m_cascadeLocations.Add(location.Get());
        location->CascadeStatusCallbackList.AddListener(*this);
    }
    UpdateStatusFromLocations();
}

void EntityCascadeSensor::ForgetCascadeLocations() {
    for (IGridLocation* location : m_cascadeLocations) location->CascadeStatusCallbackList.RemoveListener(*this);
    m_cascadeLocations.Clear();
}

void EntityCascadeSensor::UpdateStatusFromLocations() {
    const auto permits = [](const IGridLocation* location) {
        return location->CascadeStatus() == GridLocationCascadeStatusEnum::Permitted &&
               // a cell with this policy holds a blocker that fills it
               location->CascadePolicy() != GridLocationCascadePolicyEnum::PermitCascades;
    };
    // All cells must permit the slide: one that permits and one that denies give Denied. The check
    // for an empty list is needed because all_of is true for an empty range, which would open a
    // diagonal beyond the edge of the board.
    const bool isPermitted = m_cascadeLocations.Any() && std::all_of(m_cascadeLocations.begin(), m_cascadeLocations.end(), permits);
    m_cascadeStatusFromLocations = isPermitted ? GridLocationCascadeStatusEnum::Permitted : GridLocationCascadeStatusEnum::Denied;
}

// The availability flag keeps its last value here and is worked out again at the next Refresh.
void EntityCascadeSensor::ClearSupport() {
    m_clearingSupport = true;
    m_supportable.TryRemoveAllSupport();
    ForgetCascadeLocations();
    m_clearingSupport = false;
}

void EntityCascadeSensor::DebugDraw(IDebugDrawer& drawer) {
    if (!m_available) return;
    IEntity& entity = m_cascadable.Entity();
    const NumberVector2 offset = IGrid::FormatOf(entity.Grid()).GetDirectionOffset(CascadeDirection());
    const NumberVector3 position(entity.Position().Position() + offset * 0.25f, 0);
    drawer.DrawWireShape(DebugDrawShapeEnum::Arrow, CascadeDirection(), position, {1, 1}, {1, 1, 0, 1}, 0.5f);
}

// With both diagonals open this gives the positive one and the secondary gives the negative one.
// With only the negative one open, it is the primary and there is no secondary, so the same
// direction is not tried twice.
std::optional<Direction> EntityDynamicsCascadable::TryGetPrimaryCascadeDirection() const {
    if (m_positiveCascadeSensor.Available()) return m_positiveCascadeSensor.CascadeDirection();
    if (m_negativeCascadeSensor.Available()) return m_negativeCascadeSensor.CascadeDirection();
    return std::nullopt;
}

std::optional<Direction> EntityDynamicsCascadable::TryGetSecondaryCascadeDirection() const {
    if (!m_positiveCascadeSensor.Available() || !m_negativeCascadeSensor.Available()) return std::nullopt;
    return m_negativeCascadeSensor.CascadeDirection();
}

void EntityDynamicsCascadable::EstablishSupport() {
    m_positiveCascadeSensor.Refresh();
    m_negativeCascadeSensor.Refresh();
}

// Clearing also ends the sensors' listening to their cells, which begins again with
// EstablishSupport once the entity is on the board.
void EntityDynamicsCascadable::TryRemoveAllSupport() {
    m_positiveCascadeSensor.ClearSupport();
    m_negativeCascadeSensor.ClearSupport();
}

void EntityDynamicsCascadable::DebugDraw(IDebugDrawer& drawer) {
    m_positiveCascadeSensor.DebugDraw(drawer);
    m_negativeCascadeSensor.DebugDraw(drawer);
}

}  // namespace match3
