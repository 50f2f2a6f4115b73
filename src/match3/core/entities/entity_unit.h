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
    virtual IEntity& Entity() const = 0;
    virtual GridCoordinates Offset() const = 0;  // from the entity's origin
    virtual int Layer() const = 0;

    // A ghost stands in its cell without being noticed there.
    virtual bool Ghost() const = 0;
    virtual void SetGhost(bool ghost) = 0;

    virtual Maybe<IGridLocation> Location() const = 0;
    virtual bool LocationPending() const = 0;
    virtual bool TrySetLocation(Maybe<IGridLocation> location, bool pending) = 0;
    virtual bool TryConfirmPendingLocation() = 0;
    virtual bool TryCancelPendingLocation() = 0;

    // Where it is travelling.
    virtual Maybe<IGridLocation> Destination() const = 0;
    virtual bool DestinationPending() const = 0;
    virtual bool TrySetDestination(Maybe<IGridLocation> destination, bool pending) = 0;
    virtual bool TryConfirmPendingDestination() = 0;
    virtual bool TryCancelPendingDestination() = 0;
    virtual bool TryPromoteDestinationToLocation() = 0;

    virtual bool TryRemoveFromLocationAndDestination() = 0;

    // Where it is expected to come to rest.
    virtual Maybe<IGridLocation> Prediction() const = 0;
    virtual bool TrySetPrediction(IGridLocation& location) = 0;
    virtual bool TryClearPrediction() = 0;

    // The cell it stands in or, without one, where its entity would put it.
    virtual std::optional<GridCoordinates> TryGetCoordinates() const = 0;
    // Where its cell's connection leads or, without a cell, the cell next to its coordinates.
    Maybe<IGridLocation> TryGetNeighbourLocation(Direction direction) const;

    // Whether it is its entity's front in a direction.
    virtual bool GetLeadingEdgeFlagInDirection(Direction direction) const = 0;
    virtual void SetLeadingEdgeFlagInDirection(Direction direction) = 0;
    virtual void ClearLeadingEdgeFlagInDirection(Direction direction) = 0;
};

class EntityUnit : public IEntityUnit {
public:
    EntityUnit(IEntity& entity, GridCoordinates offset) : m_entity(entity), m_offset(offset) {}

    Maybe<IEntitySupport> SupportRedirect() override;
    IEntity& Entity() const override { return m_entity; }
    GridCoordinates Offset() const override { return m_offset; }
    int Layer() const override;
    bool Ghost() const override { return m_ghost; }
    void SetGhost(bool ghost) override { m_ghost = ghost; }

    Maybe<IGridLocation> Location() const override { return m_location; }
    bool LocationPending() const override { return m_locationPending; }
    bool TrySetLocation(Maybe<IGridLocation> location, bool pending) override;
    bool TryConfirmPendingLocation() override;
    bool TryCancelPendingLocation() override;

    Maybe<IGridLocation> Destination() const override { return m_destination; }
    bool DestinationPending() const override { return m_destinationPending; }
    bool TrySetDestination(Maybe<IGridLocation> destination, bool pending) override;
    bool TryConfirmPendingDestination() override;
    bool TryCancelPendingDestination() override;
    bool TryPromoteDestinationToLocation() override;
    bool TryRemoveFromLocationAndDestination() override;

    Maybe<IGridLocation> Prediction() const override { return m_prediction; }
    bool TrySetPrediction(IGridLocation& location) override;
    bool TryClearPrediction() override;

    std::optional<GridCoordinates> TryGetCoordinates() const override;

    bool GetLeadingEdgeFlagInDirection(Direction direction) const override { return (m_leadingEdges & Bit(direction)) != 0; }
    void SetLeadingEdgeFlagInDirection(Direction direction) override { m_leadingEdges |= Bit(direction); }
    void ClearLeadingEdgeFlagInDirection(Direction direction) override { m_leadingEdges &= ~Bit(direction); }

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
