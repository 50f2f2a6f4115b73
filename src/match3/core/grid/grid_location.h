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
// topmost entity that takes it, and says what a piece would run against or stand on.
class IGridLocation {
public:
    virtual ~IGridLocation() = default;

    virtual IGrid& Grid() const = 0;
    virtual GridCoordinates Coordinates() const = 0;
    virtual bool Invisible() const = 0;  // part of a tunnel
    virtual std::string ToText() const = 0;

    // Units at rest, arriving and leaving, each in the order in which that began.
    virtual const std::vector<IEntityUnit*>& ContainedUnits() const = 0;
    virtual const std::vector<IEntityUnit*>& IncomingUnits() const = 0;
    virtual const std::vector<IEntityUnit*>& OutgoingUnits() const = 0;
    // All of them, the highest layer first.
    virtual const std::vector<IEntityUnit*>& AllUnits() const = 0;
    // Units that are falling and will come to rest here.
    virtual const std::vector<IEntityUnit*>& PredictedUnits() const = 0;

    // Called after each change of the units.
    CallbackList<IGridLocation&> UnitsChangedCallbackList;

    // Where pieces move by gravity.
    virtual Direction Flow() const = 0;
    virtual void SetFlowDirection(Direction direction) = 0;

    virtual void BuildNaturalConnections() = 0;
    virtual Maybe<IGridConnection> TryGetConnection(Direction direction) const = 0;
    virtual void SetConnection(Direction direction, Maybe<IGridConnection> connection) = 0;
    // The way down one of the two diagonals next to the flow.
    virtual Maybe<IGridConnection> TryGetCascadeConnection(EntityCascadePolarityEnum polarity) const = 0;
    // Connections of other cells that lead here diagonally.
    virtual const std::vector<IGridConnection*>& CascadeSources() const = 0;
    virtual void AddCascadeSource(IGridConnection& connection) = 0;

    // Whether a piece may slide in diagonally. The policy is what the cell's own contents say; the status follows from
    // the policies up the track.
    virtual GridLocationCascadePolicyEnum CascadePolicy() const = 0;
    virtual GridLocationCascadeStatusEnum CascadeStatus() const = 0;
    virtual void SetCascadeStatus(GridLocationCascadeStatusEnum status) = 0;
    virtual void OnEntityUnitCascadePolicyChanged(IEntityUnit& unit) = 0;
    CallbackList<IGridLocation&> CascadeStatusCallbackList;

    // The column of gravity that the cell belongs to.
    virtual Maybe<GridTrack> Track() const = 0;
    virtual int TrackIndex() const = 0;
    virtual void SetTrack(GridTrack& track, int index) = 0;
    virtual Maybe<IGridTunnel> Tunnel() const = 0;
    virtual void SetTunnel(Maybe<IGridTunnel> tunnel) = 0;

    // Those that feed the board through this cell.
    virtual const std::vector<IEntitySpawner*>& Spawners() const = 0;
    virtual bool TryAddSpawner(IEntitySpawner& spawner) = 0;
    virtual bool TryRemoveSpawner(IEntitySpawner& spawner) = 0;

    // How units come and go. Each answers false and changes nothing where it does not apply.
    virtual bool CanContainEntityUnit(const IEntityUnit& unit) const = 0;
    virtual void ContainEntityUnit(IEntityUnit& unit) = 0;
    bool TryContainEntityUnit(IEntityUnit& unit);
    virtual bool TryRemoveEntityUnit(IEntityUnit& unit) = 0;
    virtual bool TryBeginEntityUnitEntry(IEntityUnit& unit) = 0;
    virtual bool TryCancelEntityUnitEntry(IEntityUnit& unit) = 0;
    virtual bool TryCompleteEntityUnitEntry(IEntityUnit& unit) = 0;
    virtual bool TryBeginEntityUnitExit(IEntityUnit& unit) = 0;
    virtual bool TryCompleteEntityUnitExit(IEntityUnit& unit) = 0;
    virtual void AddPredictedEntityUnit(IEntityUnit& unit) = 0;
    virtual bool TryRemovePredictedEntityUnit(IEntityUnit& unit) = 0;

    // What a unit would run against here; true when there is something.
    virtual bool GetEntityUnitEntryObstructions(const IEntityUnit& unit, OneOrMore<IEntitySupportRedirect*>& obstructions) const = 0;
    // How far it may come while others are still leaving, 0 to 1.
    virtual Number GetMaxProgressPossibleForIncomingUnit(const IEntityUnit& unit) const = 0;
    // What holds up a piece that touches this cell: units arriving first, then those at rest.
    virtual bool TryGetSupports(int collisionFlags, OneOrMore<IEntitySupportRedirect*>& supports) const = 0;
    struct Detected {
        bool contained = false;
        bool incoming = false;
        explicit operator bool() const { return contained || incoming; }
    };
    virtual Detected DetectSupport(int collisionFlags) const = 0;
    // Whether a piece that arrives then will find something to stand on.
    virtual bool IsSupportPredictedAtTime(int collisionFlags, HighPrecisionNumber time) const = 0;

    // Unlimited damage reaches everybody here, other damage the topmost entity that takes it.
    virtual void ApplyDamage(EntityDamageBase& damage) = 0;
    Listeners<IGridLocation&, EntityDamageBase&> OnDamageAttempted;
    Listeners<IGridLocation&> OnDamaged;

    virtual void DebugDraw(IDebugDrawer& drawer) = 0;
};

// The cell itself. Made only by the grid; it lives as long as the match.
class GridLocation : public IGridLocation {
public:
    GridLocation(IGrid& grid, GridCoordinates coordinates, bool invisible);

    IGrid& Grid() const override { return m_grid; }
    GridCoordinates Coordinates() const override { return m_coordinates; }
    bool Invisible() const override { return m_invisible; }
    std::string ToText() const override;

    const std::vector<IEntityUnit*>& ContainedUnits() const override { return m_containedUnits; }
    const std::vector<IEntityUnit*>& IncomingUnits() const override { return m_incomingUnits; }
    const std::vector<IEntityUnit*>& OutgoingUnits() const override { return m_outgoingUnits; }
    const std::vector<IEntityUnit*>& AllUnits() const override { return m_allUnits; }
    const std::vector<IEntityUnit*>& PredictedUnits() const override { return m_predictedUnits; }

    Direction Flow() const override { return m_flow; }
    void SetFlowDirection(Direction direction) override { m_flow = direction; }

    void BuildNaturalConnections() override;
    Maybe<IGridConnection> TryGetConnection(Direction direction) const override;
    void SetConnection(Direction direction, Maybe<IGridConnection> connection) override;
    Maybe<IGridConnection> TryGetCascadeConnection(EntityCascadePolarityEnum polarity) const override;
    const std::vector<IGridConnection*>& CascadeSources() const override { return m_cascadeSources; }
    void AddCascadeSource(IGridConnection& connection) override { m_cascadeSources.push_back(&connection); }

    GridLocationCascadePolicyEnum CascadePolicy() const override { return m_cascadePolicy; }
    GridLocationCascadeStatusEnum CascadeStatus() const override { return m_cascadeStatus; }
    void SetCascadeStatus(GridLocationCascadeStatusEnum status) override;
    void OnEntityUnitCascadePolicyChanged(IEntityUnit& unit) override;

    Maybe<GridTrack> Track() const override { return m_track; }
    int TrackIndex() const override { return m_trackIndex; }
    void SetTrack(GridTrack& track, int index) override;
    Maybe<IGridTunnel> Tunnel() const override { return m_tunnel; }
    void SetTunnel(Maybe<IGridTunnel> tunnel) override { m_tunnel = tunnel; }

    const std::vector<IEntitySpawner*>& Spawners() const override { return m_spawners; }
    bool TryAddSpawner(IEntitySpawner& spawner) override;
    bool TryRemoveSpawner(IEntitySpawner& spawner) override;

    bool CanContainEntityUnit(const IEntityUnit& unit) const override;
    void ContainEntityUnit(IEntityUnit& unit) override;
    bool TryRemoveEntityUnit(IEntityUnit& unit) override;
    bool TryBeginEntityUnitEntry(IEntityUnit& unit) override;
    bool TryCancelEntityUnitEntry(IEntityUnit& unit) override;
    bool TryCompleteEntityUnitEntry(IEntityUnit& unit) override;
    bool TryBeginEntityUnitExit(IEntityUnit& unit) override;
    bool TryCompleteEntityUnitExit(IEntityUnit& unit) override;
    void AddPredictedEntityUnit(IEntityUnit& unit) override { m_predictedUnits.push_back(&unit); }
    bool TryRemovePredictedEntityUnit(IEntityUnit& unit) override;

    bool GetEntityUnitEntryObstructions(const IEntityUnit& unit, OneOrMore<IEntitySupportRedirect*>& obstructions) const override;
    Number GetMaxProgressPossibleForIncomingUnit(const IEntityUnit& unit) const override;
    bool TryGetSupports(int collisionFlags, OneOrMore<IEntitySupportRedirect*>& supports) const override;
    Detected DetectSupport(int collisionFlags) const override;
    bool IsSupportPredictedAtTime(int collisionFlags, HighPrecisionNumber time) const override;

    void ApplyDamage(EntityDamageBase& damage) override;
    void DebugDraw(IDebugDrawer& drawer) override;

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
