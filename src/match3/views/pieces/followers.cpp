#include "match3/views/pieces/followers.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"

namespace match3 {

static const engine::Registered<FollowTargetConstraint> s_constraint;
static const engine::Registered<SpawnFollowConstrainedObject> s_spawner;
static const engine::Registered<StopWithInvalidTarget> s_stopper;

void FollowTargetConstraint::Describe(engine::Fields& f) { f("Target", Target)("EndVFXEarly", EndVFXEarly); }

bool FollowTargetConstraint::HasValidTarget() const { return Target && Target->IsActiveInHierarchy(); }

void FollowTargetConstraint::OnUpdate() {
    if (HasValidTarget()) Object().SetPosition(Target->Position());
}

void SpawnFollowConstrainedObject::Describe(engine::Fields& f) {
    f("Locator", m_locator)("SpawnedObject", m_spawnedObject);
    f("EndEffectWithoutDestroying", &SpawnFollowConstrainedObject::EndEffectWithoutDestroying);
}

void SpawnFollowConstrainedObject::OnStarted() {
    if (!m_locator || !m_locator->IsActiveInHierarchy() || !m_spawnedObject) return;
    engine::SceneObject& made = Object().GetStage().CreateAt(*m_spawnedObject, m_locator->Position());
    m_spawnedObjectInstance = made.Find<FollowTargetConstraint>().Get();
    if (m_spawnedObjectInstance) m_spawnedObjectInstance->Target = m_locator;
}

void SpawnFollowConstrainedObject::EndEffectWithoutDestroying() {
    if (m_spawnedObjectInstance) m_spawnedObjectInstance->EndVFXEarly = true;
}

void StopWithInvalidTarget::Describe(engine::Fields& f) { f("Constraint", m_constraint)("Vfx", m_vfx); }

void StopWithInvalidTarget::OnUpdate() {
    const bool goesOn = m_constraint && m_constraint->HasValidTarget() && !m_constraint->EndVFXEarly;
    if (m_stopped || goesOn) return;
    m_stopped = true;
    if (m_vfx) m_vfx->Stop();
}

}  // namespace match3
