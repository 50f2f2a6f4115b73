#pragma once

#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/basics/callback_list.h"
#include "match3/core/entities/extra_proxy.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/pieces/tile_view.h"

namespace match3 {

class IGridLocation;

class TileableBehaviourExtraProxySO : public ExtraProxySO {
public:
    bool tileSameGroupEntitiesOnly = false;
    bool setDirtyOnUnitChangesInNeighbouringLocations = false;

    void Describe(engine::Fields& f) override;
};

// A tile whose picture joins those of its equals around it, point of health by point of health.
class TileableBehaviourModule : public EntityBehaviourModule, public ICallbackListener<IGridLocation&> {
public:
    TileableBehaviourModule(IEntity& entity, const TileableBehaviourExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;
    void NotifyGridPopulated() override { CalculateOwnAndNeighbourPositions(); }
    void Update() override;
    void ClearEntityRelationships() override;
    // Called when new units come next to the tile.
    void ReceiveCallback(IGridLocation& location) override;

    void SetDirty(IGridLocation&) { m_dirty = true; }
    void UpdateViewIfDirty();
    void RefreshSelfAndNeighbours();

    static TileableDirection OffsetToDirection(GridCoordinates offset);

    bool CanTile = true;  // whether other tiles may join this one

protected:
    // Looks anew which neighbours the tile joins.
    void CalculateOwnAndNeighbourPositions();

private:
    void StopListening();
    void OnCalculatePositionsInvoked();
    void RefreshViewState();
    void RefreshTileLayer(int layer);
    Maybe<IEntity> TryGetTileNeighbourFromLocation(const IGridLocation& location) const;
    bool IsJoinable(const IEntity& other) const;

    const TileableBehaviourExtraProxySO& m_settings;
    engine::Ref<ITileView> m_view;
    Maybe<IGridLocation> m_ownLocation;
    engine::OrderedMap<TileableDirection, IGridLocation*> m_neighboursByDirection;
    std::vector<IEntity*> m_cachedNeighbourTiles;  // this tile and those that it has joined
    bool m_dirty = false;
    bool m_newlyGeneratedEntitiesPresent = false;  // some of the board's entities are still on their way
};

}  // namespace match3
