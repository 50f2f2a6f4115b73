#pragma once

#include "game/world/city/traffic/world_entity.h"
#include "game/world/city/traffic/world_entity_ai.h"
#include "game/world/city/traffic/world_entity_traveller.h"

namespace presentation {
class AnimationFSMMono;
}

namespace world {

// A car in a city's template. It is switched off until it joins the traffic.
class WorldVehicleMono : public WorldEntityMono, public IWorldEntityCollider {
public:
    engine::Ref<presentation::AnimationFSMMono> Animator;

    void SetVisible(bool isVisible);
    WorldEntityBoundingShape BoundingShape() const override { return m_boundingShape; }
    glm::vec3 Position() const override { return WorldEntityMono::Position(); }

    void Describe(engine::Fields& f) override;

private:
    WorldEntityBoundingShape m_boundingShape;
};

// How a car appears.
class WorldVehicleView {
public:
    static constexpr const char* k_showAnimName = "Show";

    explicit WorldVehicleView(WorldVehicleMono& mono) : m_mono(mono) {}

    void SetVisible(bool isVisible);
    bool IsAnimating() const;
    // Puts the car on the node. It faces down the road from there.
    void SetPositionToNode(const WorldEntityTraveller::Node& node);

private:
    WorldVehicleMono& m_mono;
};

// Drives a car over the city's roads, from the node that it is given.
class WorldVehicleController {
public:
    WorldVehicleController(WorldVehicleMono& mono, const GameNavigationWebManager& web, WorldEntityTraveller::Node& startWebNode);

    void Activate();
    void Update(const WorldEntityObstacleData& obstacles);
    // Whether this car would stand in the other one if it started now.
    bool WouldStartIn(const WorldVehicleController& other) const;

private:
    WorldVehicleMono& m_mono;
    WorldEntityFSM::Signals m_signalManager;
    WorldEntityTraveller m_traveller;
    WorldEntityPhysics m_physics{m_mono};
    WorldEntityFSM m_fsm{m_signalManager};
    WorldEntityAI m_ai;
    WorldVehicleView m_view{m_mono};
};

}  // namespace world
