/*
 * Puts a car on the road and drives it. The controller owns the traveller, the collision test, the
 * state machine and its AI, and joins them to the car in the scene. Activate must come before the
 * updates have any effect, since the machine starts in a state for which the AI has no object.
 */
#include "game/world/city/traffic/world_vehicle.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/world/city/traffic/world_entity_states.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace world {

static const engine::Registered<WorldVehicleMono> s_worldVehicleMono;

void WorldVehicleMono::SetVisible(bool isVisible) { Object().SetActive(isVisible); }

void WorldVehicleMono::Describe(engine::Fields& f) {
    WorldEntityMono::Describe(f);
    f("Animator", Animator)("BoundingShape", m_boundingShape);
}

void WorldVehicleView::SetVisible(bool isVisible) {
    m_mono.SetVisible(isVisible);
    if (isVisible && m_mono.Animator) m_mono.Animator->GoToState(k_showAnimName);
}

bool WorldVehicleView::IsAnimating() const { return m_mono.Animator && m_mono.Animator->IsPlaying(); }

void WorldVehicleView::SetPositionToNode(const WorldEntityTraveller::Node& node) {
    // A node that leads nowhere gives no direction, so the car keeps its own.
    const glm::vec3 ahead = node.WayPoints.empty() ? m_mono.Direction() : node.WayPoints.front()->Position() - node.Position();
    m_mono.SetPositionAndDirection(node.Position(), {ahead.x, 0, ahead.z});
}

WorldVehicleController::WorldVehicleController(WorldVehicleMono& mono, const GameNavigationWebManager& web,
                                               WorldEntityTraveller::Node& startWebNode)
    : m_mono(mono),
      m_traveller(mono, web, web.NavigationWebParent().JoiningCPOffset, web.NavigationWebParent().SplineSteps),
      m_ai(m_fsm, m_signalManager, CreateFSMStateToAIStateMap(mono, m_physics, m_traveller)) {
    m_traveller.Zone = ZoneFlags::Outside;
    // The start node is entered as a destination already reached, so the first plan picks one of
    // its neighbours.
    m_traveller.DestinationNode = startWebNode;
}

void WorldVehicleController::Activate() {
    m_view.SetVisible(true);
    // The car must stand on the node before planning starts, because planning compares its
    // position with that node.
    m_view.SetPositionToNode(*m_traveller.DestinationNode);
    m_fsm.GoToState(WorldEntityStatesEnum::PlanRoute);
}

// Splits the way to the other car into a part along the road and a part across it. A car 0.5 along
// and 0.1 aside is in the way; one 0.5 along and 0.2 aside is not. Ask this before Activate, as
// planning moves DestinationNode on. The start node needs a way point at a different position.
bool WorldVehicleController::WouldStartIn(const WorldVehicleController& other) const {
    constexpr float k_roomOfABus = 0.7f, k_halfLane = 0.18f;
    const WorldEntityTraveller::Node& start = *m_traveller.DestinationNode;
    const glm::vec3 along = glm::normalize(start.WayPoints.at(0)->Position() - start.Position());
    const glm::vec3 between = other.m_mono.Position() - start.Position();
    const float distance = glm::dot(between, along);
    return std::abs(distance) < k_roomOfABus && glm::distance(between, along * distance) < k_halfLane;
}

void WorldVehicleController::Update(const WorldEntityObstacleData& obstacles) {
    // Collisions are tested first, because the moving state reads the result during the AI's
    // update.
    m_physics.Update(obstacles);
    m_ai.Update(m_mono.GetEngine().Time().Delta());
}

}  // namespace world
