#pragma once

#include "match3/core/grid_coordinates.h"
#include "match3/core/observable.h"

namespace match3 {

class EVDVector3;
class IEntity;

// Where an entity is: the cell of its origin, the exact place on the board, and the travel between two cells. It keeps
// the view's place, layer and drawing order up to date.
class IEntityPosition {
public:
    virtual ~IEntityPosition() = default;

    virtual GridCoordinates Coordinates() const = 0;
    virtual NumberVector2 Position() const = 0;  // the lower-left corner of the origin cell
    virtual NumberVector2 Centre() const = 0;    // the same corner of the middle of a larger entity

    // Only while the entity is not attached: where it will be.
    virtual bool TrySetUnattachedPosition(NumberVector2 position) = 0;
    virtual bool TrySetUnattachedCoordinates(GridCoordinates coordinates) = 0;
    virtual bool TrySetAdditionalOrderOffset(int offset) = 0;

    virtual bool Travelling() const = 0;
    virtual GridCoordinates Destination() const = 0;
    virtual Direction TravelDirection() const = 0;
    virtual Number TravelProgress() const = 0;  // 0 to 1

    virtual bool TryBeginTravel(Direction direction) = 0;
    virtual bool TryBeginRedirectedTravel(GridCoordinates destination, Direction exit, Direction entry) = 0;
    virtual bool TrySetTravelProgress(Number progress) = 0;
    virtual bool TryCompleteTravel() = 0;

    // When the entity has its view.
    virtual void EstablishViewLinks() = 0;
    virtual Maybe<EVDVector3> PositionViewDriver() const = 0;

    Listeners<IEntity&> OnCoordinatesChanged;
};

}  // namespace match3
