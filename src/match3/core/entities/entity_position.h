#pragma once

#include "match3/core/basics/observable.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class EVDInt;
class EVDVector3;
class IEntity;
class IGridFormat;
struct EntityPositionSpecification;

// Where an entity is: the cell of its origin, the exact place on the board, and the travel between two cells. It keeps
// the view's place, layer and drawing order up to date.
class IEntityPosition {
public:
    // The offset leads from the origin to the entity's centre.
    IEntityPosition(IEntity& entity, const EntityPositionSpecification& specification, NumberVector2 centreOffset)
        : m_entity(entity), m_specification(specification), m_centreOffset(centreOffset) {}

    GridCoordinates Coordinates() const { return m_coordinates; }
    NumberVector2 Position() const { return m_position; }                 // the lower-left corner of the origin cell
    NumberVector2 Centre() const { return m_position + m_centreOffset; }  // the lower-left corner of a cell in the entity's middle

    // Place an entity that is not attached yet.
    bool TrySetUnattachedPosition(NumberVector2 position);
    bool TrySetUnattachedCoordinates(GridCoordinates coordinates);
    bool TrySetAdditionalOrderOffset(int offset);

    bool Travelling() const { return m_travelling; }
    GridCoordinates Destination() const { return m_destination; }
    Direction TravelDirection() const { return m_travelDirection; }
    Number TravelProgress() const { return m_travelProgress; }  // 0 to 1

    bool TryBeginTravel(Direction direction);
    bool TryBeginRedirectedTravel(GridCoordinates destination, Direction exit, Direction entry);
    bool TrySetTravelProgress(Number progress);
    bool TryCompleteTravel();

    // Called when the entity has its view.
    void EstablishViewLinks();
    Maybe<EVDVector3> PositionViewDriver() const { return m_positionViewDriver; }

    Listeners<IEntity&> OnCoordinatesChanged;

private:
    const IGridFormat& Format() const;
    void BreakOffTravel();
    void SetPosition(NumberVector2 position);
    void SetCoordinates(GridCoordinates coordinates);
    NumberVector2 PositionOnTheWay() const;
    void UpdateOrder();

    IEntity& m_entity;
    const EntityPositionSpecification& m_specification;
    NumberVector2 m_centreOffset;
    NumberVector2 m_position{};
    GridCoordinates m_coordinates;
    int m_additionalOrderOffset = 0;

    bool m_travelling = false;
    GridCoordinates m_destination;
    Direction m_travelDirection = Direction::Down;
    Number m_travelProgress = 0;

    Maybe<EVDVector3> m_positionViewDriver;
    Maybe<EVDInt> m_orderViewDriver;
};

}  // namespace match3
