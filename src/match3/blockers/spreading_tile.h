#pragma once

#include "match3/blockers/spreading_tile_state.h"
#include "match3/blockers/tileable.h"
#include "match3/core/entities/entity_position.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class SpreadingTileBehaviourExtraProxySO : public TileableBehaviourExtraProxySO {
public:
    float travelRate = 1;  // the share of its way that a tile slides in a second
    EVDAnimationSpecification travelAnimation;
    EVDAnimationSpecification endTravelAnimation;
    engine::Shared<const SpreadingTileSharedStateExtraProxySO> spreadingTileSharedStateExtra;
    float neighbourSpreadingDelay = 0;  // seconds after a tile's arrival until others can spread from it

    void Describe(engine::Fields& f) override;
};

// A tile that spreads where the player takes it.
class SpreadingTileBehaviourModule : public TileableBehaviourModule, public ISpreadingTileSharedStateOwner {
public:
    SpreadingTileBehaviourModule(IEntity& entity, const SpreadingTileBehaviourExtraProxySO& settings)
        : TileableBehaviourModule(entity, settings), m_settings(settings) {}

    std::string Name() const override { return Entity().ToText(); }
    bool Valid() const override { return Entity().Valid(); }
    bool SettledOnGrid() const override { return m_settledOnGrid; }
    GridCoordinates Cell() const override { return Entity().Position().Coordinates(); }

    void Initialise() override;
    void NotifyGridPopulated() override;
    void Update() override;
    // Lets the tile slide into its cell from the neighbour at this offset.
    void TryCreateTravelDelegate(GridCoordinates startOffset);

private:
    void ObtainSharedState();
    void OnGeneratedTileArrived(IEntity&) { BeginToSettle(); }
    void BeginToSettle();
    void Settle();

    const SpreadingTileBehaviourExtraProxySO& m_settings;
    Maybe<SpreadingTileSharedState> m_spreadingTileSharedState;
    bool m_settledOnGrid = false;
    bool m_isSettling = false;
    Number m_timeUntilSettled = 0;
    bool m_wasGenerated = false;  // whether a generator has shot the tile here
};

}  // namespace match3
