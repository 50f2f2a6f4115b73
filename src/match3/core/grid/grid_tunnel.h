#pragma once

#include <string>
#include <vector>

#include "match3/core/basics/callback_list.h"
#include "match3/core/basics/observable.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

class IEntity;
class IGrid;
class IGridLocation;

// Lets pieces fall across a gap in the board. It opens while the cells below have room for one more.
class IGridTunnel : public ICallbackListener<IGridLocation&> {
public:
    // The tunnel leads from the first to the last cell of the gap.
    IGridTunnel(IGridLocation& entrance, IGridLocation& exit) : m_entrance(entrance), m_exit(exit) {}

    // Call it once all cells of the tunnel are in place.
    void Init();
    void OnEntityEnteredTunnel(IEntity& entity);
    void OnEntityExitedTunnel(IEntity& entity);
    void RefreshStatus();
    // Sets the collision flags by which pieces below the exit take up room.
    void SetCollisionFlags(int flags) { m_collisionFlags = flags; }
    std::string ToText() const;

    void ReceiveCallback(IGridLocation&) override { RefreshStatus(); }

    ObservableBool Open;

private:
    // Listens to the first `count` cells below the exit, and no others.
    void ListenToFlowLocations(int count);

    IGridLocation& m_entrance;
    IGridLocation& m_exit;
    std::vector<IEntity*> m_entitiesInTunnel;
    std::vector<IGridLocation*> m_flowLocations;  // the cells below the exit, down to the end of the flow
    int m_flowLocationsListenedTo = 0;
    int m_lastEvaluatedFlowCapacity = 0;
    int m_collisionFlags = 0;
};
// Stands at the top of a gap while its tunnel is closed, so that pieces rest on it.
class EntityTunnelEntranceBehaviourModule : public IEntityBehaviourModule {
public:
    using IEntityBehaviourModule::IEntityBehaviourModule;
    void SetTunnel(IGridTunnel& tunnel);

private:
    void UpdateForTunnelStatus(bool open);
};

class TunnelUtils {
public:
    static constexpr const char* k_entranceType = "TunnelEntrance";

    // Makes a tunnel across every gap that has a cell above and below it.
    static void TryCreateTunnelsInEveryPossibleLocation(IGrid& grid);
    // Makes a tunnel below one cell; false where there is no gap.
    static bool TryCreateTunnelFromLocation(IGridLocation& location);

    // Makes tunnels only where the level has put entrances: each stands in the cell above its gap and moves down into it.
    static void TryCreateTunnelsForAllTunnelEntranceEntities(IGrid& grid);
    static bool TryCreateTunnelForEntrance(EntityTunnelEntranceBehaviourModule& behaviour);
};

}  // namespace match3
