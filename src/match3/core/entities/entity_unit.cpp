/*
 * Moves one unit between the cells of the grid and tells the cells about it. A move sets a
 * destination, confirms it so that the new cell begins the entry and the old one the exit, and at
 * the end promotes the destination to the location. While a destination is pending, no cell has
 * been told of it, so cancelling only clears the unit's own fields.
 */
#include "match3/core/entities/entity_unit.h"

#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"

namespace match3 {

Maybe<IGridLocation> IEntityUnit::TryGetNeighbourLocation(Direction direction) const {
    // A cell without a connection in that direction yields no neighbour; the grid's geometry isn't
    // tried instead.
    if (Location()) {
        const Maybe<IGridConnection> connection = Location()->TryGetConnection(direction);
        return connection ? connection->Destination() : Maybe<IGridLocation>();
    }
    const Maybe<IGrid> grid = Entity().Grid();
    const std::optional<GridCoordinates> coordinates = TryGetCoordinates();
    if (!grid || !coordinates) return {};
    return grid->TryGetLocation(grid->Format().GetNeighbourCoordinates(*coordinates, direction));
}

Maybe<IEntitySupport> IEntityUnit::SupportRedirect() { return m_entity.Support(); }
int IEntityUnit::Layer() const { return m_entity.Layer(); }

bool IEntityUnit::TrySetLocation(Maybe<IGridLocation> location, bool pending) {
    m_location = location;
    m_locationPending = pending;
    if (!pending) TryConfirmPendingLocation();
    return true;
}

bool IEntityUnit::TryConfirmPendingLocation() {
    m_locationPending = false;
    m_location->ContainEntityUnit(*this);
    return true;
}

bool IEntityUnit::TryCancelPendingLocation() {
    if (!std::exchange(m_locationPending, false)) return false;
    m_location = nullptr;
    return true;
}

bool IEntityUnit::TrySetDestination(Maybe<IGridLocation> destination, bool pending) {
    m_destination = destination;
    // Raised even for an immediate move, as the confirmation does nothing without it.
    m_destinationPending = true;
    if (!pending) TryConfirmPendingDestination();
    return true;
}

bool IEntityUnit::TryConfirmPendingDestination() {
    if (!std::exchange(m_destinationPending, false)) return false;
    if (m_destination) m_destination->TryBeginEntityUnitEntry(*this);
    if (m_location) m_location->TryBeginEntityUnitExit(*this);
    return true;
}

bool IEntityUnit::TryCancelPendingDestination() {
    if (!std::exchange(m_destinationPending, false)) return false;
    m_destination = nullptr;
    return true;
}

bool IEntityUnit::TryPromoteDestinationToLocation() {
    // No cell is called here, and without a destination the unit is left with no location.
    m_location = std::exchange(m_destination, nullptr);
    return true;
}

bool IEntityUnit::TryRemoveFromLocationAndDestination() {
    // The fields are emptied before the cells are called, so the unit no longer names them while
    // they take it out.
    const Maybe<IGridLocation> location = std::exchange(m_location, nullptr);
    const Maybe<IGridLocation> destination = std::exchange(m_destination, nullptr);
    bool isRemoved = true;
    // A confirmed move has begun an entry and an exit, so both are ended here. A resting unit is
    // simply taken out of its cell.
    if (destination) {
        isRemoved = destination->TryCancelEntityUnitEntry(*this);
        if (location) isRemoved &= location->TryCompleteEntityUnitExit(*this);
    } else if (location) {
        isRemoved = location->TryRemoveEntityUnit(*this);
    }
    // Asked first, because clearing returns false when there is no prediction and would spoil the
    // result.
    if (m_prediction) isRemoved &= TryClearPrediction();
    return isRemoved;
}

bool IEntityUnit::TrySetPrediction(IGridLocation& location) {
    location.AddPredictedEntityUnit(*this);
    m_prediction = location;
    return true;
}

bool IEntityUnit::TryClearPrediction() {
    const Maybe<IGridLocation> prediction = std::exchange(m_prediction, nullptr);
    return prediction && prediction->TryRemovePredictedEntityUnit(*this);
}

std::optional<GridCoordinates> IEntityUnit::TryGetCoordinates() const {
    return m_location ? m_location->Coordinates() : m_entity.Position().Coordinates() + m_offset;
}

}  // namespace match3
