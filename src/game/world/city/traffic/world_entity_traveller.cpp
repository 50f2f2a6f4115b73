/*
 * Chooses an entity's next hop on the web, turns it into a path and raises the events of the nodes
 * at either end. The two nodes move along like a window: after a hop from A to B, choosing C makes
 * B the start and C the destination.
 */
#include "game/world/city/traffic/world_entity_traveller.h"

#include <glm/geometric.hpp>

#include "game/world/city/traffic/world_entity.h"

namespace world {

bool WorldEntityTraveller::TryChooseTravelDestination() {
    const glm::vec3 position = m_model.Position();
    const auto next = GetNextNode(position);
    if (!next) return false;
    StartDirection = m_model.Direction();
    WayPoints = {position, next->Position()};
    StartNode = std::exchange(DestinationNode, next.Get());
    return true;
}

engine::Maybe<WorldEntityTraveller::Node> WorldEntityTraveller::GetNextNode(const glm::vec3& position) {
    // Within 1 unit of its destination the entity counts as arrived, which allows for overshoot.
    // StartNode is passed so that it doesn't turn straight back.
    if (DestinationNode && glm::distance(position, DestinationNode->Position()) < k_distanceEpsilon) {
        return DestinationNode->GetRandomNode(Zone, StartNode.Get());
    }
    // Clears the old start and overshoot, so the new journey neither raises leave events nor jumps
    // back.
    CancelJourney();
    return m_navigationWebNetwork.GetNearestNode(position, Zone);
}

void WorldEntityTraveller::BuildPath(foundation::SplineUtils::Continuity continuity) {
    using foundation::SplineUtils;
    const int steps = std::max(m_splineSteps, 1);
    if (continuity == SplineUtils::Continuity::C1) {
        WayPoints = SplineUtils::BuildPathC1Continuity(WayPoints, StartDirection, steps, m_joiningCPOffset);
    } else if (continuity == SplineUtils::Continuity::C2) {
        // The first point is doubled for this spline: {P, N} becomes {P, P, N}.
        WayPoints.insert(WayPoints.begin(), WayPoints.at(0));
        WayPoints = SplineUtils::BuildPathC2Continuity(WayPoints, steps, m_joiningCPOffset);
    }
}

void WorldEntityTraveller::OnStartingJourney() const {
    if (StartNode) StartNode->TriggerLeaveEvents({});
}

void WorldEntityTraveller::OnArriveAtDestination() const {
    if (DestinationNode) DestinationNode->TriggerArriveEvents({});
}

void WorldEntityTraveller::CancelJourney() {
    Overshoot = 0;
    StartNode = DestinationNode = nullptr;
    NextStop = {};
}

}  // namespace world
