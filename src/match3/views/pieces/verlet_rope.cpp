/*
 * Simulates a hanging chain with a pendant at its end and then takes it away. Setup makes a node
 * for each link and a last one for the pendant; each fixed step moves the nodes, pulls them back
 * to their distance, places the pictures and advances the removal. A node's speed isn't stored but
 * follows from its present and last positions. StartRemovalAnimation starts the way out: a wait,
 * the chain's rise past the anchor until its links are hidden, and the pendant's fall, after which
 * listeners are told.
 */
#include "match3/views/pieces/verlet_rope.h"

#include "engine/app/engine.h"
#include "engine/assets/asset_reader.h"
#include "engine/base/numbers.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/foundation/log_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_position.h"
#include "match3/views/bridge/entity_view_mono.h"
#include "match3/views/bridge/scene_effects.h"
#include "match3/views/pieces/cover_views.h"

namespace match3 {

using engine::SceneObject;

static const engine::Registered<VerletRope> s_rope;
static const engine::Registered<ResizableCoverPendantViewMono> s_pendant;

namespace {

void Place(const engine::Ref<SceneObject>& object, glm::vec2 position) {
    if (object) object->SetPosition({position, object->Position().z});
}

// The angle in degrees that turns a link, which is drawn upright, from one point towards the next.
float AngleOfLink(glm::vec2 from, glm::vec2 to) {
    // A link straight down gives 0. From (0, 1) to (1, 0) this is (-1, 1), and atan2(1, 1) makes
    // 45 degrees, which swings the lower end to the right.
    const glm::vec2 up = from - to;
    return glm::degrees(std::atan2(-up.x, up.y));
}

}  // namespace

void ResizableCoverPendantViewMono::Describe(engine::Fields& f) {
    f("AnimationFSMMono", m_animationFSMMono)("CreatePFX", &ResizableCoverPendantViewMono::CreatePFX);
}

void ResizableCoverPendantViewMono::GoToAnimationState(const std::string& state) {
    if (m_animationFSMMono) m_animationFSMMono->GoToState(state);
}

void ResizableCoverPendantViewMono::CreatePFX(const engine::OperationCall& event) {
    const auto view = Object().FindInParents<EntityViewMono>();
    if (view && view->SceneEffects()) view->SceneEffects()->PfxManager().CreateChildParticleFX(event, Object());
}

void VerletRope::Describe(engine::Fields& f) {
    f("Iterations", m_iterations)("NodeDistance", m_nodeDistance)("AppliedForceMultiplier", m_appliedForceMultiplier);
    f("EndSegmentOffset", m_endSegmentOffset)("Gravity", m_gravity)("RemovalSpeed", m_removalSpeed)("VelocityDampen", m_velocityDampen);
    f("Stiffness", m_stiffness)("RestingThreshold", m_restingThreshold)("RestingMinDuration", m_restingMinDuration);
    f("PendantFallingVelocityOverTime", m_pendantFallingVelocityOverTime)("MaxPendantFallingVelocity", m_maxPendantFallingVelocity);
    f("DestroyPendantPosition", m_destroyPendantPosition)("PendantFallingRotationSpeed", m_pendantFallingRotationSpeed);
    f("RemovalAnimationCurve", m_removalAnimationCurve)("ChainRiseDelay", m_chainRiseDelay);
    f("EndSegmentObjectiveUpdatedAnimationState", m_endSegmentObjectiveUpdatedAnimationState);
    f("EndSegmentObjectiveCompleteAnimationState", m_endSegmentObjectiveCompleteAnimationState);
}

void VerletRope::Check(engine::AssetReader& reader) {
    constexpr int k_mostIterations = 100;
    constexpr float k_shortestLink = 0.05f;
    // Both limits bound the work of a fixed step, which is iterations times links. The distance is
    // also a divisor in Setup, so it must not be 0.
    if (m_iterations > k_mostIterations) reader.AddProblem(fmt::format("a chain can't be pulled together {} times a step", m_iterations));
    if (m_nodeDistance < k_shortestLink) reader.AddProblem(fmt::format("a chain can't have links of {}", m_nodeDistance));
}

void VerletRope::Setup(SceneObject& anchor, const ResizableCoverParts& parts, const std::string& objectiveContext, int coverHeight) {
    const auto* const pendant = parts.objectivePrefabs.Find(objectiveContext);
    if (!pendant || !*pendant) {
        foundation::LogUtils::ErrorLog(
            fmt::format("The objective \"{}\" of a resizable cover is not in the dictionary of objective templates", objectiveContext));
    }
    engine::Stage& stage = anchor.GetStage();
    // The chain is half as long as the cover is high: a height of 4 and a distance of 0.25 give 8
    // links, with the pendant 2 below the anchor. Halves round to the even number, so 2.5 becomes
    // 2. With no links, the pendant is the only node.
    const int links = static_cast<int>(engine::RoundHalfEven(static_cast<float>(coverHeight) * 0.5f / m_nodeDistance));
    m_parentPosition = anchor.Position();
    m_nodes.clear();
    for (int i = 0; i < links; ++i) {
        AddNode(stage.Create(*parts.objectiveCordSegment, &anchor), m_nodeDistance * static_cast<float>(i));
    }
    AddNode(stage.Create(**pendant, &anchor), m_nodeDistance * static_cast<float>(links));
}

// Integrate reads the gap between the two positions as speed, so a node that hangs 0.5 below the
// anchor starts with a downward movement of 0.5 a step, before damping and gravity.
void VerletRope::AddNode(SceneObject& object, float below) {
    // The point's last place is the anchor, so the chain drops from there into its place.
    m_nodes.push_back({m_parentPosition - glm::vec2(0, below), m_parentPosition, object});
}

void VerletRope::SendPendantTo(const std::string& state) {
    const auto pendant = ObjectiveTargetTransform().Find<ResizableCoverPendantViewMono>();
    if (pendant) pendant->GoToAnimationState(state);
}

void VerletRope::ApplyForceFromEntity(IEntity& entity) {
    VerletNode& pendant = EndSegmentNode();
    const glm::vec2 away = pendant.position - entity.Position().Position();
    // Only the present position moves, so the next Integrate takes the push for speed as well. It
    // grows with the distance from the entity: 2 apart, with a step of 0.02 and a multiplier of 5,
    // it is 0.2.
    pendant.position += away * (engine::FrameTime::k_fixedStep * m_appliedForceMultiplier);
    SendPendantTo(m_endSegmentObjectiveUpdatedAnimationState);
    // A resting chain skips its steps, so without this the push wouldn't show.
    m_resting = false;
}

void VerletRope::StartRemovalAnimation() {
    // Later calls are ignored, so they can't restart the wait.
    if (m_stage != Stage::Hanging) return;
    m_stage = Stage::Waiting;
    m_timeInStage = 0;
    SendPendantTo(m_endSegmentObjectiveCompleteAnimationState);
}

void VerletRope::OnFixedUpdate() {
    // Rest counts only while the chain hangs; the removal has to go on even if the links are
    // still.
    if (m_nodes.empty() || m_stage == Stage::Removed || (m_resting && m_stage == Stage::Hanging)) return;
    const float dt = engine::FrameTime::k_fixedStep;
    // A falling pendant has left the chain and is moved by StepFallingPendant. Counted here, it
    // would be moved twice in a step.
    const std::size_t hanging = m_stage == Stage::Falling ? m_nodes.size() - 1 : m_nodes.size();
    for (std::size_t i = 0; i < hanging; ++i) {
        if (i > 0 || !IsBeingRemoved()) {
            Integrate(m_nodes[i], dt);
        } else {
            const float pull = m_removalAnimationCurve.Evaluate(m_timeInStage) * m_removalSpeed.y;
            // The first node is led by the curve instead of its own speed. With a gravity of -10,
            // 9 nodes, a pull of 2 and a step of 0.02, it rises by 10 * 9 * 2 * 0.0004 = 0.072; a
            // longer chain is pulled harder.
            m_nodes[0].position.y -= m_gravity.y * static_cast<float>(m_nodes.size()) * pull * dt * dt;
        }
    }
    for (int i = 0; i < m_iterations; ++i) PullTogether();
    ShowNodes(dt);
    if (m_stage != Stage::Hanging) StepRemoval(dt);
}

void VerletRope::Integrate(VerletNode& node, float dt) const {
    // A dampening of 0 keeps all the speed and 1 leaves only gravity. The old position has to be
    // saved before the node moves, or the speed would be lost.
    const glm::vec2 moved = (node.position - node.oldPosition) * (1 - m_velocityDampen) + m_gravity * (dt * dt);
    node.oldPosition = node.position;
    node.position += moved;
}

void VerletRope::PullTogether() {
    const std::size_t hanging = m_stage == Stage::Falling ? m_nodes.size() - 1 : m_nodes.size();
    for (std::size_t i = 0; i + 1 < hanging; ++i) {
        // Mending the first link shifts the first node too, so it is put back on the anchor before
        // the next link is measured, and once more after the loop.
        if (!IsBeingRemoved()) m_nodes[0].position = m_parentPosition;
        const glm::vec2 apart = m_nodes[i].position - m_nodes[i + 1].position;
        const float length = glm::length(apart);
        // Two nodes in one place have no direction to part in, and the division below would be by
        // 0.
        if (length == 0) continue;
        // Each end takes half of the error. At a distance of 0.5 and a length of 0.7, a stiffness
        // of 1 moves both by 0.1 towards each other, which makes 0.5; a stiffness of 0.5 leaves
        // 0.6.
        const glm::vec2 mend = apart * ((m_nodeDistance - length) / length * 0.5f * m_stiffness);
        m_nodes[i].position += mend;
        m_nodes[i + 1].position -= mend;
    }
    if (!IsBeingRemoved()) m_nodes[0].position = m_parentPosition;
}

void VerletRope::ShowNodes(float dt) {
    bool isStill = true;
    for (std::size_t i = 0; i + 1 < m_nodes.size(); ++i) {
        const glm::vec2 from = m_nodes[i].position;
        const glm::vec2 to = m_nodes[i + 1].position;
        const float angle = AngleOfLink(from, to);
        isStill = isStill && std::abs(angle) <= m_restingThreshold;
        if (!m_nodes[i].gameObject) continue;
        Place(m_nodes[i].gameObject, (from + to) * 0.5f);
        m_nodes[i].gameObject->SetEuler({0, 0, angle});
    }
    // Stillness is judged by the angles, not the speed, so a swinging chain can look still for a
    // moment. It rests only after an unbroken time, and one link that leans too far starts the
    // count again.
    m_timeAtRest = isStill ? m_timeAtRest + dt : 0;
    m_resting = m_timeAtRest >= m_restingMinDuration;
    // The comparison relies on the order of the stages. From Falling on, StepFallingPendant places
    // the pendant.
    if (m_stage < Stage::Falling) Place(EndSegmentNode().gameObject, EndSegmentNode().position - glm::vec2(0, m_endSegmentOffset));
}

void VerletRope::StepRemoval(float dt) {
    m_timeInStage += dt;
    if (m_stage == Stage::Waiting) {
        if (m_timeInStage <= m_chainRiseDelay) return;
        m_stage = Stage::Removing;
        m_timeInStage = 0;
    }
    bool isChainHidden = true;
    for (std::size_t i = 0; i + 1 < m_nodes.size(); ++i) {
        SceneObject* const link = m_nodes[i].gameObject.Get();
        if (link && m_nodes[i].position.y > m_parentPosition.y) link->SetActive(false);
        // A link without an object counts as hidden, so a chain of nothing but its pendant goes on
        // to fall as soon as the wait is over.
        isChainHidden = isChainHidden && !(link && link->IsActive());
    }
    if (m_stage == Stage::Removing && isChainHidden) m_stage = Stage::Falling;
    if (m_stage == Stage::Falling) StepFallingPendant(dt);
}

void VerletRope::StepFallingPendant(float dt) {
    VerletNode& pendant = EndSegmentNode();
    Integrate(pendant, dt);
    // The falling velocity is a distance per step, not per second. Integrate finds it again in the
    // next step as part of the node's speed, so it adds up.
    pendant.position += m_fallingVelocity;
    if (m_fallingVelocity.y < -m_maxPendantFallingVelocity.y) m_fallingVelocity += m_pendantFallingVelocityOverTime;
    if (pendant.gameObject) {
        pendant.gameObject->SetPosition({pendant.position, 0});
        pendant.gameObject->SetEuler(pendant.gameObject->Euler() + glm::vec3(0, 0, m_pendantFallingRotationSpeed));
    }
    // The limit is a height in the scene, not a distance from the anchor.
    if (pendant.position.y >= m_destroyPendantPosition.y) return;
    // The stage changes before the listeners are called and ends all further steps, so they hear
    // of it once. The objects aren't destroyed here.
    m_stage = Stage::Removed;
    OnChainSegmentsRemoved.Raise();
}

}  // namespace match3
