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

class EntityPosition : public IEntityPosition {
public:
    // The offset leads from the origin to the entity's centre.
    EntityPosition(IEntity& entity, const EntityPositionSpecification& specification, NumberVector2 centreOffset)
        : m_entity(entity), m_specification(specification), m_centreOffset(centreOffset) {}

    GridCoordinates Coordinates() const override { return m_coordinates; }
    NumberVector2 Position() const override { return m_position; }
    NumberVector2 Centre() const override { return m_position + m_centreOffset; }

    bool TrySetUnattachedPosition(NumberVector2 position) override;
    bool TrySetUnattachedCoordinates(GridCoordinates coordinates) override;
    bool TrySetAdditionalOrderOffset(int offset) override;

    bool Travelling() const override { return m_travelling; }
    GridCoordinates Destination() const override { return m_destination; }
    Direction TravelDirection() const override { return m_travelDirection; }
    Number TravelProgress() const override { return m_travelProgress; }
    bool TryBeginTravel(Direction direction) override;
    bool TryBeginRedirectedTravel(GridCoordinates destination, Direction exit, Direction entry) override;
    bool TrySetTravelProgress(Number progress) override;
    bool TryCompleteTravel() override;

    void EstablishViewLinks() override;
    Maybe<EVDVector3> PositionViewDriver() const override { return m_positionViewDriver; }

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
