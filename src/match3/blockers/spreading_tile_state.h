#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/basics/shared_states.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/damage/damage.h"

namespace match3 {

class IEntityMatchGroup;
class IEntitySwappable;
class IGridLocation;

class SpreadingTileSharedStateExtraProxySO : public ExtraProxySO {
public:
    std::string spreadTileEntityType;
    std::string blockSpreadTileCreationModifier;                 // no tile is made under an entity that this modifier is applied to
    std::vector<std::string> travellingSpreadingEntityTypes;     // once these have met a tile, they leave tiles on their way
    std::vector<std::string> soloSpreadTileSpawningEntityTypes;  // these leave a tile in their own cell
    std::vector<std::string> areaDamageSpreadingEntityTypes;     // these blow tiles on from where they hit one

    void Describe(engine::Fields& f) override;
};

// A tile that spreads.
class ISpreadingTileSharedStateOwner : public ISharedStateOwner {
public:
    // Whether the tile is in its place, so that others may come from it.
    virtual bool SettledOnGrid() const = 0;
    virtual GridCoordinates Cell() const = 0;
};

// How tiles spread over a board. What the player does while tiles are involved marks cells; each marked cell then gets a
// tile that slides in from a neighbour, so that they advance step by step.
class SpreadingTileSharedState : public SignalMonitoringSharedState<ISpreadingTileSharedStateOwner>, public engine::Living {
public:
    // The settings must live as long as the match.
    SpreadingTileSharedState(IGrid& grid, const SpreadingTileSharedStateExtraProxySO& settings);

    // The cells that have had a tile.
    const engine::OrderedSet<GridCoordinates>& OwnerCoordinates() const { return m_ownerCoordinates; }
    void AddOwnerCoordinates(GridCoordinates cell) { m_ownerCoordinates.Add(cell); }
    void RemoveOwnerCoordinates(GridCoordinates cell) { m_ownerCoordinates.Remove(cell); }

    bool Update(Number dt) override;

private:
    void OnSignalValueChanged(bool value) override;

    void TrySpread();
    void TrySpreadFromSwapping();
    void TrySpreadFromSwap(const IEntitySwappable& swappable);
    void TrySpreadFromMatching();
    void TrySpreadFromMatch(const IEntityMatchGroup& group);

    void OnLocationDamageAttempted(IGridLocation& location, EntityDamageBase& damage);
    void TrySpreadFromSpecialsDamage();
    void TrySpreadFromDamage(IGridLocation& location, EntityDamageBase& damage);
    // Called when something hits a tile from a cell without one: lets the tile spread with it.
    void CarryTileOn(IGridLocation& location, EntityDamageBase& damage);
    bool TrySpreadViaTrackedSpecials(const IGridLocation& location, const IEntity& source);
    void OnTrackedProjectileReachedNewCoordinates(GridCoordinates cell);
    void TrySpreadViaIndirectAreaDamage(EntityDamageBase& damage, GridCoordinates hit);

    void TryVisuallySpreadToNeighbours();
    bool TrySpreadTo(GridCoordinates target);
    void TrySpawnSpreadingTileAtCoordinates(GridCoordinates target, GridCoordinates source);

    bool IsTile(GridCoordinates cell) const { return m_ownerCoordinates.Contains(cell); }
    bool IsPending(GridCoordinates cell) const { return m_pendingSpreadingTiles.Contains(cell); }
    bool IsInhibited(const IGridLocation& location) const;

    IGrid& m_grid;
    const SpreadingTileSharedStateExtraProxySO& m_settings;
    engine::OrderedSet<GridCoordinates> m_ownerCoordinates;
    engine::OrderedSet<GridCoordinates> m_pendingSpreadingTiles;  // cells that are to get a tile
    engine::OrderedMap<IGridLocation*, std::vector<EntityDamageBase*>> m_pendingDamageAttemptAtLocations;
    // For each cell that a blast has marked, that blast.
    engine::OrderedMap<GridCoordinates, EntityDamageBase*> m_indirectSpreadingTileContext;
    engine::OrderedSet<const IEntityMatchGroup*> m_processedMatches;
    engine::OrderedSet<const IEntity*> m_processedEntities;  // pieces whose swap has been looked at
    engine::OrderedSet<const IEntity*> m_trackedSpecials;    // specials that bring tiles wherever they hit
};

}  // namespace match3
