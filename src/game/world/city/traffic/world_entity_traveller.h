#pragma once

#include "game/world/city/traffic/navigation_web.h"
#include "kit/foundation/maths/spline_utils.h"

namespace world {

class WorldEntityMono;

// An entity's journey over the web: it chooses the next hop, and rounds it into a path of stops.
class WorldEntityTraveller {
public:
    using Node = GameNavigationWebManager::Node;

    WorldEntityTraveller(const WorldEntityMono& model, const GameNavigationWebManager& navigationWebNetwork, float joiningCPOffset,
                         int splineSteps)
        : m_model(model), m_navigationWebNetwork(navigationWebNetwork), m_joiningCPOffset(joiningCPOffset), m_splineSteps(splineSteps) {}

    ZoneFlags Zone{};
    engine::Ref<Node> StartNode, DestinationNode;
    glm::vec3 StartDirection{0};
    foundation::SplineUtils::Path WayPoints;
    glm::vec3 PreviousStop{0}, NextStop{0};
    float Overshoot = 0;  // how far the entity got beyond the end of its last path

    // Chooses a neighbour of the node that the entity has reached; the nearest node when it has strayed. False when there is none.
    bool TryChooseTravelDestination();
    void BuildPath(foundation::SplineUtils::Continuity continuity);
    void OnStartingJourney() const;
    void OnArriveAtDestination() const;
    void CancelJourney();

private:
    static constexpr float k_distanceEpsilon = 1;

    engine::Maybe<Node> GetNextNode(const glm::vec3& position);

    const WorldEntityMono& m_model;
    const GameNavigationWebManager& m_navigationWebNetwork;
    const float m_joiningCPOffset;
    const int m_splineSteps;
};

}  // namespace world
