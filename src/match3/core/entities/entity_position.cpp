/*
 * Keeps an entity's cell, exact position and travel state in step and passes them on to the view's
 * drivers. Placing works only while the entity is unattached, and it ends a travel. A travel runs
 * from its beginning through progress updates to its completion; until then the cell remains the
 * departed one, so neither the coordinate listeners nor the drawing order notice the movement.
 * Before EstablishViewLinks has made the drivers, changes stay in the fields.
 */
#include "match3/core/entities/entity_position.h"

#include "match3/core/entities/entity_specification.h"
#include "match3/core/grid/grid.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

const IGridFormat& IEntityPosition::Format() const { return IGrid::FormatOf(m_entity.Grid()); }

bool IEntityPosition::TrySetUnattachedPosition(NumberVector2 position) {
    if (m_entity.AttachedToGrid()) return false;
    BreakOffTravel();
    // SetCoordinates would not do here: it puts the entity at the cell's own position and loses
    // the exact one given.
    SetPosition(position);
    m_coordinates = Format().GetCoordinatesFromPosition(position);
    OnCoordinatesChanged.Raise(m_entity);
    UpdateOrder();
    return true;
}

bool IEntityPosition::TrySetUnattachedCoordinates(GridCoordinates coordinates) {
    if (m_entity.AttachedToGrid()) return false;
    BreakOffTravel();
    SetCoordinates(coordinates);
    return true;
}

bool IEntityPosition::TrySetAdditionalOrderOffset(int offset) {
    if (m_entity.AttachedToGrid()) return false;
    m_additionalOrderOffset = offset;
    UpdateOrder();
    return true;
}

bool IEntityPosition::TryBeginTravel(Direction direction) {
    return TryBeginRedirectedTravel(Format().GetNeighbourCoordinates(m_coordinates, direction), direction, direction);
}

bool IEntityPosition::TryBeginRedirectedTravel(GridCoordinates destination, Direction exit, Direction) {
    if (m_travelling) return false;
    // Progress is already 0 here, since BreakOffTravel clears it whenever a travel ends.
    m_travelling = true;
    m_travelDirection = exit;
    m_destination = destination;
    return true;
}

bool IEntityPosition::TrySetTravelProgress(Number progress) {
    if (!m_travelling) return false;
    m_travelProgress = progress;
    SetPosition(PositionOnTheWay());
    return true;
}

// Ends a step between two cells when the entity is taken off the board in the middle of it: its units have forgotten the
// destination.
void IEntityPosition::BreakOffTravel() {
    m_travelling = false;
    m_travelProgress = 0;
}

bool IEntityPosition::TryCompleteTravel() {
    if (!m_travelling) return false;
    // The travel ends first so that PositionOnTheWay gives the new cell's position and not a
    // blend. BreakOffTravel leaves m_destination alone, so it can still be read afterwards.
    BreakOffTravel();
    SetCoordinates(m_destination);
    return true;
}

NumberVector2 IEntityPosition::PositionOnTheWay() const {
    const NumberVector2 from = Format().GetPositionFromCoordinates(m_coordinates);
    // Between the positions (4, 5) and (4, 4), a progress of 0.25 gives (4, 4.75).
    return m_travelling ? Lerp(from, Format().GetPositionFromCoordinates(m_destination), m_travelProgress) : from;
}

void IEntityPosition::SetCoordinates(GridCoordinates coordinates) {
    m_coordinates = coordinates;
    SetPosition(PositionOnTheWay());
    OnCoordinatesChanged.Raise(m_entity);
    UpdateOrder();
}

// The view shows the middle of the cell.
void IEntityPosition::SetPosition(NumberVector2 position) {
    m_position = position;
    if (m_positionViewDriver) m_positionViewDriver->SetValue({position.x + 0.5f, position.y + 0.5f, 0});
}

// Lower rows lie in front and, within a row, what is further to the right.
void IEntityPosition::UpdateOrder() {
    // Without an offset, cell (3, 2) gives 3 + 9 * 8 = 75 and cell (3, 3) gives 66. A row counts
    // as much as nine columns, so an additional offset of 9 equals a whole row.
    if (m_orderViewDriver) m_orderViewDriver->SetValue(m_coordinates.x + m_additionalOrderOffset + 9 * (10 - m_coordinates.y));
}

void IEntityPosition::EstablishViewLinks() {
    const Maybe<IEntityView> view = TryGetMainView(m_entity);
    if (!view) return;
    MatchLife& match = m_entity.Match();
    if (view->Position()) {
        // The position driver starts with the specification's value and the order driver with 0.
        // They take on the entity's own values at the next SetPosition and UpdateOrder.
        m_positionViewDriver =
            match.New<EVDVector3>("Position", m_specification.positionViewDriver, m_specification.positionViewDriver.value);
        view->Position()->AddDriver(*m_positionViewDriver);
    }
    if (view->Layer() && view->LayerProvider()) {
        const EVDLayerSpecification& layer = m_specification.layerViewDriver;
        view->Layer()->AddDriver(match.New<EVDLayer>("Position", layer, view->LayerProvider()->GetLayer(layer.layerName)));
    }
    if (view->Order()) {
        m_orderViewDriver = match.New<EVDInt>("Position", m_specification.orderViewDriver, 0);
        view->Order()->AddDriver(*m_orderViewDriver);
    }
}

}  // namespace match3
