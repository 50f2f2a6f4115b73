#pragma once

#include "match3/dynamics/movement/prediction.h"

namespace match3 {

class IEntityDynamicsModule;
class IEntitySupportRedirect;
class IEntityUnit;
class IGridConnection;

// Turns distance into cell steps. A step claims the cells that it leads to, lets go of everything that the piece held
// up or rested on, and ends at a progress of exactly 1; what is left of the distance goes into the next one.
class EntityDynamicsFlowBase : public IEntityFlow {
public:
    IEntity& Entity() const override { return m_entity; }
    Maybe<IEntityFlowPrediction> Prediction() override { return {}; }
    Number DistanceFlowed() const override { return m_distanceFlowed; }
    void SetDistanceFlowed(Number distance) override { m_distanceFlowed = distance; }
    Maybe<IGridTunnel> Tunnel() const override { return m_tunnel; }
    void SetTunnel(Maybe<IGridTunnel> tunnel) override;
    Flowed Flow(Number distance, bool deferSupport) override;

protected:
    EntityDynamicsFlowBase(IEntity& entity, bool allowTravelOffGrid) : m_entity(entity), m_allowTravelOffGrid(allowTravelOffGrid) {}

private:
    bool TryBeginAnyTravel(IEntityDynamicsModule& dynamics);
    bool TryBeginTravel(match3::Direction direction);
    Maybe<IGridConnection> FindTravelObstructionsOrSetPendingDestination(IEntityUnit& unit, match3::Direction direction,
                                                                         OneOrMore<IEntitySupportRedirect*>& obstructions) const;
    // Goes on with a step; true when it is complete.
    bool TryCompleteTravel(Number distance, Number& travelled);
    Number GetMaxProgressAvailableAcrossAllUnits() const;
    void CompleteTravelOnAllUnits();

    IEntity& m_entity;
    bool m_allowTravelOffGrid;
    Number m_distanceFlowed = 0;
    Maybe<IGridTunnel> m_tunnel;
};

// Moves a piece along the flow of the cells, and lets it slide down diagonally where the way is blocked.
class EntityGravityDynamicsFlow : public EntityDynamicsFlowBase {
public:
    EntityGravityDynamicsFlow(IEntity& entity, const IEntitySpeed& speed)
        : EntityDynamicsFlowBase(entity, false), m_prediction(entity, speed) {}

    match3::Direction Direction() const override;
    Maybe<IEntityFlowPrediction> Prediction() override { return m_prediction; }

private:
    EntityFlowPrediction m_prediction;
};

// Moves a projectile straight on, and off the board.
class EntityRocketDynamicsFlow : public EntityDynamicsFlowBase {
public:
    EntityRocketDynamicsFlow(IEntity& entity, match3::Direction direction) : EntityDynamicsFlowBase(entity, true), m_direction(direction) {}

    match3::Direction Direction() const override { return m_direction; }

private:
    match3::Direction m_direction;
};

}  // namespace match3
