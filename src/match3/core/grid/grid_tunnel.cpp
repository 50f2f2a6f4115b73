/*
 * Bridges gaps in the board with invisible cells and lets pieces in only while there is room
 * below. TunnelUtils finds a gap, fills it with connected cells and places an entrance entity at
 * the first of them; Init then gathers the cells below the exit, and RefreshStatus works out
 * whether the tunnel is open. The entrance entity follows that value: attached to the grid while
 * closed, detached while open. Entities that enter or leave the tunnel make it reckon again.
 */
#include "match3/core/grid/grid_tunnel.h"

#include <algorithm>
#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_connection.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/target.h"

namespace match3 {

// The exit must be connected to the cell below and the collision flags set before this runs: the
// walk follows the connections along each cell's flow until one is missing, and RefreshStatus uses
// the flags.
void IGridTunnel::Init() {
    m_flowLocations.clear();
    Maybe<IGridLocation> location = m_exit;
    while (const Maybe<IGridConnection> connection = location->TryGetConnection(location->Flow())) {
        location = connection->Destination();
        m_flowLocations.push_back(location.Get());
    }
    RefreshStatus();
}

// Nobody sees a piece in the gap, so nobody aims at it: a colour bomb would hold it there.
void IGridTunnel::OnEntityEnteredTunnel(IEntity& entity) {
    // The list must change before RefreshStatus, which counts it. The tunnel itself is the key of
    // the lock, so leaving it takes off just this lock.
    m_entitiesInTunnel.push_back(&entity);
    if (entity.Target()) entity.Target()->AddLock(this);
    RefreshStatus();
}

void IGridTunnel::OnEntityExitedTunnel(IEntity& entity) {
    const auto found = std::find(m_entitiesInTunnel.begin(), m_entitiesInTunnel.end(), &entity);
    if (found != m_entitiesInTunnel.end()) m_entitiesInTunnel.erase(found);
    if (entity.Target()) entity.Target()->RemoveLock(this);
    RefreshStatus();
}

// Opens the tunnel if the cells below its exit have room for the pieces inside and one more. Only the free cells before the first
// piece at rest count. In another gap further down nothing rests, and what falls through it takes a cell below.
void IGridTunnel::RefreshStatus() {
    const int inside = static_cast<int>(m_entitiesInTunnel.size());
    int capacity = 0;
    int seen = 0;
    for (const IGridLocation* location : m_flowLocations) {
        // Counts the cell that stops the search as well, so the tunnel also listens to the cell
        // whose resting piece blocks it.
        ++seen;
        const IGridLocation::Detected detected = location->DetectSupport(m_collisionFlags);
        // One place more than the pieces inside is enough, so the search ends there. With one
        // piece inside, two free cells give 2 and open the tunnel; one free cell above a resting
        // piece gives 1 and closes it.
        if (detected.contained || capacity > inside) break;
        if (location->Tunnel()) {
            // A piece arriving in another tunnel's cell will need one of the places counted so
            // far.
            if (detected.incoming) --capacity;
        } else if (!detected.incoming) {
            ++capacity;
        }
    }
    m_lastEvaluatedFlowCapacity = capacity;
    ListenToFlowLocations(seen);
    Open.SetValue(inside < capacity);
}

// Keeps listeners on exactly the first `count` cells and touches only the difference: going from 3
// to 1 drops the cells at index 2 and 1 and leaves index 0 alone.
void IGridTunnel::ListenToFlowLocations(int count) {
    for (; m_flowLocationsListenedTo < count; ++m_flowLocationsListenedTo)
        m_flowLocations[m_flowLocationsListenedTo]->UnitsChangedCallbackList.AddListener(*this);
    for (; m_flowLocationsListenedTo > count; --m_flowLocationsListenedTo)
        m_flowLocations[m_flowLocationsListenedTo - 1]->UnitsChangedCallbackList.RemoveListener(*this);
}

std::string IGridTunnel::ToText() const {
    std::string text = fmt::format("Tunnel at {}: {}. Exit Capacity: {}. Entities in tunnel: ", m_entrance.Coordinates().ToText(),
                                   Open.Value() ? "Open" : "Closed", m_lastEvaluatedFlowCapacity);
    for (const IEntity* entity : m_entitiesInTunnel) text += entity->ToText() + " ";
    return text;
}

void EntityTunnelEntranceBehaviourModule::SetTunnel(IGridTunnel& tunnel) {
    tunnel.Open.ValueChanged.Add(this, &EntityTunnelEntranceBehaviourModule::UpdateForTunnelStatus);
    // Brings the entrance into line with the present value at once, without waiting for the next
    // change.
    UpdateForTunnelStatus(tunnel.Open.Value());
}

void EntityTunnelEntranceBehaviourModule::UpdateForTunnelStatus(bool open) {
    // Attached means closed, so when the two values differ the entrance is already as it should
    // be. Open and still attached goes on to detach; open and detached returns here.
    if (open != Entity().AttachedToGrid()) return;
    if (open) {
        Entity().TryDetachFromGrid();
    } else {
        Entity().TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
    }
}

namespace {

// A gap in a column of the board: the cells that the level leaves out, and the existing ones above and below them.
struct Gap {
    // The cells run along the flow from `above` to `below`, and there is at least one.
    IGridLocation& above;
    std::vector<GridCoordinates> cells;
    IGridLocation& below;
};

std::optional<Gap> FindGap(IGridLocation& above) {
    const IGrid& grid = above.Grid();
    // A cell that already has a way on has no gap, so a gap that has been filled is not found a
    // second time.
    if (above.TryGetConnection(above.Flow())) return std::nullopt;
    std::vector<GridCoordinates> cells;
    for (GridCoordinates cell = above.Coordinates();;) {
        cell = grid.Format().GetNeighbourCoordinates(cell, above.Flow());
        // Missing cells that reach the edge of the board are no gap, as there is no cell for
        // pieces to come out into.
        if (!cell.InBounds(grid.Size())) return std::nullopt;
        if (const Maybe<IGridLocation> below = grid.TryGetLocation(cell)) {
            return cells.empty() ? std::nullopt : std::optional<Gap>({above, std::move(cells), *below});
        }
        cells.push_back(cell);
    }
}

// Sets both ways, since each cell stores only its own outgoing connections.
void Connect(IGridLocation& from, IGridLocation& to, Direction direction) {
    MatchLife& match = from.Grid().Match();
    const Direction back = from.Grid().Format().GetInverseDirection(direction);
    from.SetConnection(direction, match.New<AdjacentGridConnection>(to, direction));
    to.SetConnection(back, match.New<AdjacentGridConnection>(from, back));
}

IGridTunnel& FillGap(const Gap& gap) {
    IGrid& grid = gap.above.Grid();
    std::vector<IGridLocation*> locations;
    for (const GridCoordinates cell : gap.cells) locations.push_back(&*grid.TryCreateLocation(cell, true));
    // The first cell is the entrance and the last the exit; in a gap of one cell they are the
    // same.
    IGridTunnel& tunnel = grid.Match().New<IGridTunnel>(*locations.front(), *locations.back());
    IGridLocation* previous = &gap.above;
    for (IGridLocation* location : locations) {
        location->SetTunnel(tunnel);
        // The new cells take over the flow of the cell above, so that following each cell's flow
        // leads through the tunnel along the connections made here.
        location->SetFlowDirection(gap.above.Flow());
        Connect(*previous, *location, gap.above.Flow());
        previous = location;
    }
    // Joins the exit to the board. Without this, Init would find no cells below, the capacity
    // would be 0 and the tunnel would stay closed.
    Connect(*previous, gap.below, gap.above.Flow());
    return tunnel;
}

// The behaviour is hooked up and the flags are set before Init, so the first reckoning uses the
// right flags and its result reaches the entrance. Without an entrance entity the tunnel is still
// set up.
void PutEntranceAt(IGridTunnel& tunnel, GridCoordinates cell, Maybe<IEntity> entrance) {
    if (entrance) {
        entrance->Position().TrySetUnattachedCoordinates(cell);
        if (const auto behaviour = TryGetBehaviourModule<EntityTunnelEntranceBehaviourModule>(*entrance)) behaviour->SetTunnel(tunnel);
        if (entrance->Support()) tunnel.SetCollisionFlags(entrance->Support()->SupportCollisionFlags());
    }
    tunnel.Init();
}

}  // namespace

void TunnelUtils::TryCreateTunnelsInEveryPossibleLocation(IGrid& grid) {
    grid.ForEachLocation([](IGridLocation& location) { TryCreateTunnelFromLocation(location); });
}

bool TunnelUtils::TryCreateTunnelFromLocation(IGridLocation& location) {
    const std::optional<Gap> gap = FindGap(location);
    if (!gap) return false;
    IGridTunnel& tunnel = FillGap(*gap);
    const Maybe<IEntity> entrance = location.Grid().EntityFactory().TryCreateEntity(k_entranceType);
    if (entrance) entrance->TryAssociateToGrid(location.Grid());
    PutEntranceAt(tunnel, gap->cells.front(), entrance);
    return true;
}

void TunnelUtils::TryCreateTunnelsForAllTunnelEntranceEntities(IGrid& grid) {
    // Loops over a copy, so changes to the grid's own set while tunnels are made do not disturb
    // it.
    const engine::OrderedSet<IEntity*> entities = grid.AssociatedEntities();
    for (IEntity* entity : entities) {
        const auto behaviour = TryGetBehaviourModule<EntityTunnelEntranceBehaviourModule>(*entity);
        if (!behaviour || TryCreateTunnelForEntrance(*behaviour)) continue;
        foundation::LogUtils::WarningLog(fmt::format("Couldn't create tunnel for tunnel entrance entity {} at {}", entity->ToText(),
                                                     entity->Position().Coordinates().ToText()));
    }
}

// The entrance starts in the cell above the gap and is moved into the gap's first cell. If there
// is no gap it stays attached where it was.
bool TunnelUtils::TryCreateTunnelForEntrance(EntityTunnelEntranceBehaviourModule& behaviour) {
    IEntity& entrance = behaviour.Entity();
    const Maybe<IEntityUnit> unit = entrance.PrimaryUnit();
    const Maybe<IGridLocation> above = unit ? unit->Location() : Maybe<IGridLocation>();
    const std::optional<Gap> gap = above ? FindGap(*above) : std::nullopt;
    if (!gap) return false;
    IGridTunnel& tunnel = FillGap(*gap);
    // Comes first because PutEntranceAt sets the coordinates of an unattached entity.
    entrance.TryDetachFromGrid();
    PutEntranceAt(tunnel, gap->cells.front(), entrance);
    return true;
}

}  // namespace match3
