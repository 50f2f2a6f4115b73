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
class IGridTunnel {
public:
    virtual ~IGridTunnel() = default;
    // Once all its cells are in place.
    virtual void Init() = 0;
    virtual void OnEntityEnteredTunnel(IEntity& entity) = 0;
    virtual void OnEntityExitedTunnel(IEntity& entity) = 0;
    virtual void RefreshStatus() = 0;
    // Which pieces take up room below.
    virtual void SetCollisionFlags(int flags) = 0;
    virtual std::string ToText() const = 0;

    ObservableBool Open;
};

class GridTunnel : public IGridTunnel, public ICallbackListener<IGridLocation&> {
public:
    // From the first to the last cell of the gap.
    GridTunnel(IGridLocation& entrance, IGridLocation& exit) : m_entrance(entrance), m_exit(exit) {}

    void Init() override;
    void OnEntityEnteredTunnel(IEntity& entity) override;
    void OnEntityExitedTunnel(IEntity& entity) override;
    void RefreshStatus() override;
    void SetCollisionFlags(int flags) override { m_collisionFlags = flags; }
    std::string ToText() const override;

    void ReceiveCallback(IGridLocation&) override { RefreshStatus(); }

private:
    // Listens to the free cells below the exit and the one that ends them.
    void ListenToFlowLocations(int count);

    IGridLocation& m_entrance;
    IGridLocation& m_exit;
    std::vector<IEntity*> m_entitiesInTunnel;
    std::vector<IGridLocation*> m_flowLocations;  // from below the exit down to the end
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
