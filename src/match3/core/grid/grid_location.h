#pragma once

#include <array>
#include <string>
#include <vector>

#include "match3/core/basics/callback_list.h"
#include "match3/core/basics/containers.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/movement/support.h"

namespace match3 {

class EntityDamageBase;
class GridTrack;
class IDebugDrawer;
class IEntitySpawner;
class IEntityUnit;
class IGrid;
class IGridConnection;
class IGridTunnel;

// One cell of the board. It knows the units that rest in it, arrive, leave or are expected, hands on damage to the
// topmost entity that takes it, and says what a piece would run against or stand on. Only the grid makes cells; they live
// as long as the match.
class IGridLocation {
public:
    IGridLocation(IGrid& grid, GridCoordinates coordinates, bool invisible);

    IGrid& Grid() const { return m_grid; }
    GridCoordinates Coordinates() const { return m_coordinates; }
    bool Invisible() const { return m_invisible; }  // part of a tunnel
    std::string ToText() const;

    // Units at rest, arriving and leaving, each in the order in which that began.
    const std::vector<IEntityUnit*>& ContainedUnits() const { return m_containedUnits; }
    const std::vector<IEntityUnit*>& IncomingUnits() const { return m_incomingUnits; }
    const std::vector<IEntityUnit*>& OutgoingUnits() const { return m_outgoingUnits; }
    // All these units, the highest layer first.
    const std::vector<IEntityUnit*>& AllUnits() const { return m_allUnits; }
    // Units that are falling and will come to rest here.
    const std::vector<IEntityUnit*>& PredictedUnits() const { return m_predictedUnits; }

    // Called after each change of the units.
    CallbackList<IGridLocation&> UnitsChangedCallbackList;

    // The direction in which gravity moves pieces here.
    Direction Flow() const { return m_flow; }
    void SetFlowDirection(Direction direction) { m_flow = direction; }

    void BuildNaturalConnections();
    Maybe<IGridConnection> TryGetConnection(Direction direction) const;
    void SetConnection(Direction direction, Maybe<IGridConnection> connection);
    // The way down one of the two diagonals next to the flow.
    Maybe<IGridConnection> TryGetCascadeConnection(EntityCascadePolarityEnum polarity) const;
    // Connections of other cells that lead here diagonally.
    const std::vector<IGridConnection*>& CascadeSources() const { return m_cascadeSources; }
    void AddCascadeSource(IGridConnection& connection) { m_cascadeSources.push_back(&connection); }

    // Whether a piece may slide in diagonally. The policy is what the cell's own contents say; the status follows from
    // the policies up the track.
    GridLocationCascadePolicyEnum CascadePolicy() const { return m_cascadePolicy; }
    GridLocationCascadeStatusEnum CascadeStatus() const { return m_cascadeStatus; }
    void SetCascadeStatus(GridLocationCascadeStatusEnum status);
    void OnEntityUnitCascadePolicyChanged(IEntityUnit& unit);
    CallbackList<IGridLocation&> CascadeStatusCallbackList;

    // The column of gravity that the cell belongs to.
    Maybe<GridTrack> Track() const { return m_track; }
    int TrackIndex() const { return m_trackIndex; }
    void SetTrack(GridTrack& track, int index);
    Maybe<IGridTunnel> Tunnel() const { return m_tunnel; }
    void SetTunnel(Maybe<IGridTunnel> tunnel) { m_tunnel = tunnel; }

    // The spawners that feed the board through this cell.
    const std::vector<IEntitySpawner*>& Spawners() const { return m_spawners; }
    bool TryAddSpawner(IEntitySpawner& spawner);
    bool TryRemoveSpawner(IEntitySpawner& spawner);

    // How units come and go. Each answers false and changes nothing where it does not apply.
    bool CanContainEntityUnit(const IEntityUnit& unit) const;
    void ContainEntityUnit(IEntityUnit& unit);
    bool TryContainEntityUnit(IEntityUnit& unit);
    bool TryRemoveEntityUnit(IEntityUnit& unit);
    bool TryBeginEntityUnitEntry(IEntityUnit& unit);
    bool TryCancelEntityUnitEntry(IEntityUnit& unit);
    bool TryCompleteEntityUnitEntry(IEntityUnit& unit);
    bool TryBeginEntityUnitExit(IEntityUnit& unit);
    bool TryCompleteEntityUnitExit(IEntityUnit& unit);
    void AddPredictedEntityUnit(IEntityUnit& unit) { m_predictedUnits.push_back(&unit); }
    bool TryRemovePredictedEntityUnit(IEntityUnit& unit);

    // Finds what a unit would run against here; true when there is something.
    bool GetEntityUnitEntryObstructions(const IEntityUnit& unit, OneOrMore<IEntitySupportRedirect*>& obstructions) const;
    // How far a unit may move into this cell while others are still leaving it, from 0 to 1.
    Number GetMaxProgressPossibleForIncomingUnit(const IEntityUnit& unit) const;
    // Finds what holds up a piece that touches this cell: units arriving first, then those at rest.
    bool TryGetSupports(int collisionFlags, OneOrMore<IEntitySupportRedirect*>& supports) const;
    struct Detected {
        bool contained = false;
        bool incoming = false;
        explicit operator bool() const { return contained || incoming; }
    };
    Detected DetectSupport(int collisionFlags) const;
    // Whether a piece that arrives at that time will find something to stand on.
    bool IsSupportPredictedAtTime(int collisionFlags, HighPrecisionNumber time) const;

    // Hits the cell. Unlimited damage reaches everybody here, other damage the topmost entity that takes it.
    void ApplyDamage(EntityDamageBase& damage);
    Listeners<IGridLocation&, EntityDamageBase&> OnDamageAttempted;
    Listeners<IGridLocation&> OnDamaged;

    void DebugDraw(IDebugDrawer& drawer);

private:
    void AddToAllUnits(IEntityUnit& unit);
    void OnUnitsChanged(const IEntityUnit& unit);
    void ExchangeModifiersOnArrival(IEntityUnit& unit);
    void ExchangeModifiersOnDeparture(IEntityUnit& unit);
    void DetermineCascadePolicy();

    IGrid& m_grid;
    GridCoordinates m_coordinates;
    bool m_invisible;
    std::vector<IEntityUnit*> m_containedUnits;
    std::vector<IEntityUnit*> m_incomingUnits;
    std::vector<IEntityUnit*> m_outgoingUnits;
    std::vector<IEntityUnit*> m_allUnits;  // by layer, the highest first
    std::vector<IEntityUnit*> m_predictedUnits;
    Direction m_flow;
    std::array<Maybe<IGridConnection>, static_cast<std::size_t>(Direction::Count)> m_connections;
    std::vector<IGridConnection*> m_cascadeSources;
    GridLocationCascadePolicyEnum m_cascadePolicy = GridLocationCascadePolicyEnum::NoPolicy;
    GridLocationCascadeStatusEnum m_cascadeStatus = GridLocationCascadeStatusEnum::Permitted;
    Maybe<GridTrack> m_track;
    int m_trackIndex = 0;
    Maybe<IGridTunnel> m_tunnel;
    std::vector<IEntitySpawner*> m_spawners;
};
inline bool IGridLocation::TryContainEntityUnit(IEntityUnit& unit) {
    if (!CanContainEntityUnit(unit)) return false;
    ContainEntityUnit(unit);
    return true;
}

}  // namespace match3
