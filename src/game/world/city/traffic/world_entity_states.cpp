/*
 * Implements the states of an entity's endless journey, which share one traveller holding the
 * nodes, the path, the last and next stops and the overshoot. Planning, receiving a route and
 * arriving do their work in Init and name their successor there, while moving spans many updates.
 * When a hop ends, arrival, planning, path building and the start of the next hop thus normally
 * run within the same update. What a state leaves in the traveller is what the next one starts
 * from.
 */
#include "game/world/city/traffic/world_entity_states.h"

#include "engine/base/rotation.h"
#include "game/world/city/traffic/world_entity.h"
#include "game/world/city/traffic/world_entity_traveller.h"
#include "kit/foundation/maths/math_extensions.h"

namespace world {

namespace {

using EntityState = WorldEntityStatesEnum;

// A state of the journey; it hands its travel data on to the next one.
class TravellingState : public WorldEntityAIState {
public:
    explicit TravellingState(WorldEntityTraveller& traveller) : m_traveller(traveller) {}

    std::optional<WorldEntityAITravelData> GetPackage() const override { return m_moveData; }
    void Reset() override {
        // This must come before the base's Reset, which clears m_nextState. If the change was
        // forced from outside, the value is still Invalid, and the states that list their
        // permitted successors then cancel the journey.
        if (DoesStateChangeRequireReset(m_nextState)) m_traveller.CancelJourney();
        WorldEntityAIState::Reset();
    }

protected:
    // Whether leaving for that state breaks off the journey.
    virtual bool DoesStateChangeRequireReset(EntityState) const { return false; }

    WorldEntityTraveller& m_traveller;
    WorldEntityAITravelData m_moveData;
};

class WorldEntityAIPlanRouteState : public TravellingState {
public:
    WorldEntityAIPlanRouteState(const WorldEntityMono& mono, WorldEntityTraveller& traveller) : TravellingState(traveller) {
        // The speed is read once, here, so a later change to the mono's speed doesn't reach the
        // journeys.
        m_moveData = {.PendingState = EntityState::ArriveAtDestination, .Speed = mono.Speed};
    }

    // With nowhere to go the entity stands still.
    void Init(const WorldEntityAITravelData&) override {
        if (!m_traveller.TryChooseTravelDestination()) return;
        // Choosing the destination has already made the node just reached the StartNode, so its
        // leave events are the ones raised.
        m_traveller.OnStartingJourney();
        m_nextState = EntityState::ReceiveRoute;
    }

private:
    bool DoesStateChangeRequireReset(EntityState next) const override { return next != EntityState::ReceiveRoute; }
};

class WorldEntityAIReceiveRouteState : public TravellingState {
public:
    using TravellingState::TravellingState;

    void Init(const WorldEntityAITravelData& data) override {
        m_moveData = data;
        // Replaces the rough way points with the rounded path, so it must run before Moving reads
        // its first stop.
        m_traveller.BuildPath(data.SplineContinuity);
        m_nextState = EntityState::Moving;
    }
};

class WorldEntityAIMovingState : public TravellingState {
public:
    WorldEntityAIMovingState(WorldEntityMono& mono, const WorldEntityPhysics& physics, WorldEntityTraveller& traveller)
        : TravellingState(traveller), m_mono(mono), m_physics(physics) {}

    // Begins a hop. The entity first moves by as much as it has overshot the end of the last hop, so that its speed stays even.
    void Init(const WorldEntityAITravelData& data) override {
        m_moveData = data;
        m_currentWayPointIndex = 0;
        m_traveller.NextStop = m_traveller.WayPoints.at(0);
        // PreviousStop is still the end of the last hop. The entity goes back there and spends the
        // surplus towards the new path, instead of keeping a position beyond the corner.
        if (m_traveller.Overshoot != 0) {
            m_mono.SetPosition(m_traveller.PreviousStop);
            m_currentDirection = TowardsNextStop(m_traveller.PreviousStop);
            Move(m_traveller.Overshoot);
        }
        m_currentDirection = TowardsNextStop(m_mono.Position());
    }

    void Update(float dtSeconds) override {
        if (HasWayPointsLeft()) Move(m_moveData.Speed * dtSeconds);
        // Checked again after the move, so that a hop ends in the update that uses up its last
        // stop.
        if (!HasWayPointsLeft()) return OnMovementComplete();
        if (m_moveData.AllowCollisions) ProcessCollision();
    }

private:
    bool HasWayPointsLeft() const { return m_currentWayPointIndex < m_traveller.WayPoints.size(); }
    glm::vec3 TowardsNextStop(const glm::vec3& from) const {
        return foundation::Vector3Utils::NormalisedDirection(from, m_traveller.NextStop);
    }

    void Move(float distance) {
        glm::vec3 position = m_mono.Position();
        while (true) {
            // How far the step goes beyond the next stop. With a step of 5 and a stop 3 away, rest
            // is 2: the entity continues from the stop for 2 in the new direction. At the last
            // stop it stays 2 beyond it instead. A rest of exactly 0 counts as reached.
            const float rest = distance - glm::distance(position, m_traveller.NextStop);
            position += m_currentDirection * distance;
            if (rest < 0) break;
            m_traveller.PreviousStop = m_traveller.NextStop;
            ++m_currentWayPointIndex;
            // Leaving here keeps NextStop on the last way point, from which OnMovementComplete
            // measures the overshoot.
            if (!HasWayPointsLeft()) break;
            position = m_traveller.PreviousStop;
            m_traveller.NextStop = m_traveller.WayPoints[m_currentWayPointIndex];
            m_currentDirection = TowardsNextStop(position);
            distance = rest;
        }
        // The height is dropped from the heading only, so the entity stays level on a slope while
        // its position still follows the path.
        m_mono.SetPositionAndDirection(position, {m_currentDirection.x, 0, m_currentDirection.z});
    }

    void OnMovementComplete() {
        m_nextState = m_moveData.PendingState;
        m_traveller.Overshoot = glm::distance(m_traveller.NextStop, m_mono.Position());
    }

    // Lets the entity swerve when it touches an obstacle, but not again before it is clear of all.
    void ProcessCollision() {
        if (m_physics.IsColliding() && !m_isAvoiding) m_nextState = EntityState::Collision;
        // Set after the test, so that only the first update of a contact counts.
        m_isAvoiding = m_physics.IsColliding();
    }

    bool DoesStateChangeRequireReset(EntityState next) const override {
        // These successors still need the nodes and the overshoot; any other one ends the journey.
        return next != EntityState::ReceiveRoute && next != EntityState::ArriveAtDestination && next != EntityState::Collision;
    }

    WorldEntityMono& m_mono;
    const WorldEntityPhysics& m_physics;
    std::size_t m_currentWayPointIndex = 0;
    glm::vec3 m_currentDirection{0};
    // Init leaves this alone, so a contact that outlasts a swerve doesn't cause another one.
    bool m_isAvoiding = false;
};

class WorldEntityAIArriveDestination : public TravellingState {
public:
    using TravellingState::TravellingState;

    void Init(const WorldEntityAITravelData& data) override {
        m_moveData = data;
        m_nextState = EntityState::PlanRoute;
        m_traveller.OnArriveAtDestination();
    }

private:
    // Planning needs the reached node and the overshoot to carry on smoothly, so only other
    // changes clear them.
    bool DoesStateChangeRequireReset(EntityState next) const override { return next != EntityState::PlanRoute; }
};

// The entity swerves: it moves a short way to the right, then on to the end of its path.
class WorldEntityAICollisionState : public TravellingState {
public:
    WorldEntityAICollisionState(const WorldEntityMono& model, WorldEntityTraveller& traveller)
        : TravellingState(traveller), m_model(model) {}

    void Init(const WorldEntityAITravelData& data) override {
        constexpr float k_degrees = 45, k_length = 0.4f;
        m_moveData = data;
        // Otherwise Moving would put the entity back at PreviousStop before it swerves.
        m_traveller.Overshoot = 0;
        const glm::vec3 ahead = foundation::Vector3Utils::NormalisedDirection(m_traveller.PreviousStop, m_traveller.NextStop);
        const glm::vec3 aside = engine::RotationFromDegrees({0, k_degrees, 0}) * ahead * k_length;
        // The detour is 0.4 long at 45 degrees, so it leads about 0.28 forwards and 0.28 sideways.
        // The destination node is kept, and as planning is skipped, no leave events are raised
        // again.
        m_traveller.WayPoints = {m_model.Position(), m_model.Position() + aside, m_traveller.WayPoints.back()};
        m_nextState = EntityState::ReceiveRoute;
    }

private:
    const WorldEntityMono& m_model;
};

}  // namespace

// The states keep references to all three arguments, which must outlive the map.
WorldEntityAI::States CreateFSMStateToAIStateMap(WorldEntityMono& mono, const WorldEntityPhysics& physics,
                                                 WorldEntityTraveller& traveller) {
    WorldEntityAI::States states;
    states.Set(EntityState::Moving, std::make_unique<WorldEntityAIMovingState>(mono, physics, traveller));
    states.Set(EntityState::PlanRoute, std::make_unique<WorldEntityAIPlanRouteState>(mono, traveller));
    states.Set(EntityState::ReceiveRoute, std::make_unique<WorldEntityAIReceiveRouteState>(traveller));
    states.Set(EntityState::ArriveAtDestination, std::make_unique<WorldEntityAIArriveDestination>(traveller));
    states.Set(EntityState::Collision, std::make_unique<WorldEntityAICollisionState>(mono, traveller));
    return states;
}

}  // namespace world
