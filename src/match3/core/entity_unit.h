#pragma once

#include <optional>

#include "match3/core/grid_coordinates.h"
#include "match3/dynamics/support.h"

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

    // Whether it is its entity's front in a direction.
    virtual bool GetLeadingEdgeFlagInDirection(Direction direction) const = 0;
    virtual void SetLeadingEdgeFlagInDirection(Direction direction) = 0;
    virtual void ClearLeadingEdgeFlagInDirection(Direction direction) = 0;
};

}  // namespace match3
