#pragma once

#include <string>
#include <vector>

#include "engine/base/curve.h"
#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"
#include "match3/core/basics/base.h"
#include "match3/core/basics/numbers.h"

namespace engine {
struct OperationCall;
}
namespace presentation {
class AnimationFSMMono;
}

namespace match3 {

class IEntity;
struct ResizableCoverParts;

// The chain over a cover, with a pendant that shows what to collect.
class IVerletRope {
public:
    virtual ~IVerletRope() = default;

    // Hangs the chain from the anchor, half as long as the cover is high. An objective without a pendant is an error.
    virtual void Setup(engine::SceneObject& anchor, const ResizableCoverParts& parts, const std::string& objectiveContext,
                       int coverHeight) = 0;
    // Where collected pieces fly to.
    virtual engine::SceneObject& ObjectiveTargetTransform() const = 0;
    // Lets a collected piece knock the pendant.
    virtual void ApplyForceFromEntity(IEntity& entity) = 0;
    // Ends the chain when the objective is complete: it is pulled up, and then the pendant falls.
    virtual void StartRemovalAnimation() = 0;

    Listeners<> OnChainSegmentsRemoved;
};

// The pendant at the end of the chain.
class ResizableCoverPendantViewMono : public engine::Component {
public:
    void GoToAnimationState(const std::string& state);
    // Makes a particle effect. Clips call this.
    void CreatePFX(const engine::OperationCall& event);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<presentation::AnimationFSMMono> m_animationFSMMono;
};

// A chain that swings by Verlet integration: each point moves on as it did last, and is then pulled back to its neighbours.
class VerletRope : public engine::Component, public IVerletRope, public engine::IFixedUpdated {
public:
    void Setup(engine::SceneObject& anchor, const ResizableCoverParts& parts, const std::string& objectiveContext,
               int coverHeight) override;
    engine::SceneObject& ObjectiveTargetTransform() const override { return *m_nodes.back().gameObject; }
    void ApplyForceFromEntity(IEntity& entity) override;
    void StartRemovalAnimation() override;

    void OnFixedUpdate() override;
    void Describe(engine::Fields& f) override;
    void Check(engine::AssetReader& reader) override;

private:
    // A point of the chain; the object of all but the last is the link to the next one.
    struct VerletNode {
        glm::vec2 position{0};
        glm::vec2 oldPosition{0};
        engine::Ref<engine::SceneObject> gameObject;
    };
    enum class Stage { Hanging, Waiting, Removing, Falling, Removed };

    bool IsBeingRemoved() const { return m_stage >= Stage::Removing; }
    VerletNode& EndSegmentNode() { return m_nodes.back(); }
    void AddNode(engine::SceneObject& object, float below);
    void SendPendantTo(const std::string& state);
    void Integrate(VerletNode& node, float dt) const;
    void PullTogether();
    void ShowNodes(float dt);
    void StepRemoval(float dt);
    void StepFallingPendant(float dt);

    int m_iterations = 1;
    float m_nodeDistance = 0.5f;
    float m_appliedForceMultiplier = 1;
    float m_endSegmentOffset = 0;  // the pendant hangs lower than its point
    glm::vec2 m_gravity{0, -9.8f};
    glm::vec2 m_removalSpeed{1};
    float m_velocityDampen = 0;         // the share of its speed that a point loses in a step
    float m_stiffness = 1;              // the share of a wrong distance that is mended in a pass
    float m_restingThreshold = 0.001f;  // a link within so many degrees of the vertical is still
    float m_restingMinDuration = 1;     // after so many seconds in which all links are still, the chain rests
    glm::vec2 m_pendantFallingVelocityOverTime{0};
    glm::vec2 m_maxPendantFallingVelocity{0};
    glm::vec2 m_destroyPendantPosition{0};    // the falling pendant is removed when it is below this place
    float m_pendantFallingRotationSpeed = 0;  // degrees a step
    engine::Curve m_removalAnimationCurve;    // the strength of the pull over seconds
    float m_chainRiseDelay = 0;               // seconds
    std::string m_endSegmentObjectiveUpdatedAnimationState;
    std::string m_endSegmentObjectiveCompleteAnimationState;

    std::vector<VerletNode> m_nodes;  // the first one is the anchor, the last one the pendant
    glm::vec2 m_parentPosition{0};
    Stage m_stage = Stage::Hanging;
    bool m_resting = false;
    float m_timeAtRest = 0;
    float m_timeInStage = 0;
    glm::vec2 m_fallingVelocity{0};
};

}  // namespace match3
