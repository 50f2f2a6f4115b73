#pragma once

#include <optional>

#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/movement/support.h"

namespace match3 {

class IEntity;
class IGridLocation;

// One cell of an entity. Cells hold units, never entities. A move is set up as pending for all units of an entity and
// then confirmed or cancelled for all of them.
class IEntityUnit : public IEntitySupportRedirect {
public:
    IEntityUnit(IEntity& entity, GridCoordinates offset) : m_entity(entity), m_offset(offset) {}

    IEntity& Entity() const { return m_entity; }
    GridCoordinates Offset() const { return m_offset; }  // from the entity's origin
    int Layer() const;

    // Whether the unit is a ghost: it stands in its cell, but nothing there takes notice of it.
    bool Ghost() const { return m_ghost; }
    void SetGhost(bool ghost) { m_ghost = ghost; }

    Maybe<IGridLocation> Location() const { return m_location; }
    bool LocationPending() const { return m_locationPending; }
    bool TrySetLocation(Maybe<IGridLocation> location, bool pending);
    bool TryConfirmPendingLocation();
    bool TryCancelPendingLocation();

    // The cell to which the unit is travelling.
    Maybe<IGridLocation> Destination() const { return m_destination; }
    bool DestinationPending() const { return m_destinationPending; }
    bool TrySetDestination(Maybe<IGridLocation> destination, bool pending);
    bool TryConfirmPendingDestination();
    bool TryCancelPendingDestination();
    bool TryPromoteDestinationToLocation();

    bool TryRemoveFromLocationAndDestination();

    // The cell where the unit is expected to come to rest.
    Maybe<IGridLocation> Prediction() const { return m_prediction; }
    bool TrySetPrediction(IGridLocation& location);
    bool TryClearPrediction();

    // The cell that the unit stands in or, without one, where its entity would put it.
    std::optional<GridCoordinates> TryGetCoordinates() const;
    // The next cell: where the connection of the unit's cell leads or, without a cell, the one next to its coordinates.
    Maybe<IGridLocation> TryGetNeighbourLocation(Direction direction) const;

    // Whether the unit is its entity's front in a direction.
    bool GetLeadingEdgeFlagInDirection(Direction direction) const { return (m_leadingEdges & Bit(direction)) != 0; }
    void SetLeadingEdgeFlagInDirection(Direction direction) { m_leadingEdges |= Bit(direction); }
    void ClearLeadingEdgeFlagInDirection(Direction direction) { m_leadingEdges &= ~Bit(direction); }

    Maybe<IEntitySupport> SupportRedirect() override;

private:
    static unsigned Bit(Direction direction) { return 1u << static_cast<unsigned>(direction); }

    IEntity& m_entity;
    GridCoordinates m_offset;
    bool m_ghost = false;
    Maybe<IGridLocation> m_location;
    bool m_locationPending = false;
    Maybe<IGridLocation> m_destination;
    bool m_destinationPending = false;
    Maybe<IGridLocation> m_prediction;
    unsigned m_leadingEdges = ~0u;
};

}  // namespace match3
