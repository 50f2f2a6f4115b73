/*
 * Carries out the end of an entity whose health has run out. Init registers a destruction delegate
 * with the lifecycle before any hit; OnDepleted replaces it, since unlimited damage may have been
 * reported in between and calls for another animation. The entity is then destroyed or left
 * standing, and in both cases the skipped animation events are fired, other entities are spawned
 * and the cascade policy may change. OnReceivedUnlimitedDamage must therefore come before
 * OnDepleted to have an effect on it.
 */
#include "match3/dynamics/damage/health_depletion.h"

#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/dynamics/lifecycle/destruction.h"
#include "match3/dynamics/lifecycle/lifecycle_specification.h"
#include "match3/dynamics/movement/dynamics_module.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/specials/behaviours/spawned_objective_token.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

void HealthLifecycleDepletionDelegate::Init() {
    if (m_entity.Lifecycle()) CreateDestructionDelegate();
}

// Just remembers the facts; the delegate that Init registered stays in place until OnDepleted
// builds a new one.
void HealthLifecycleDepletionDelegate::OnReceivedUnlimitedDamage(std::vector<engine::OperationCall> skippedAnimationEvents) {
    m_receivedUnlimitedDamage = true;
    m_skippedAnimationEvents = std::move(skippedAnimationEvents);
}

// The entity must have a lifecycle, which both callers check. The previous delegate is taken out
// first, so that this object has one registered at a time.
void HealthLifecycleDepletionDelegate::CreateDestructionDelegate() {
    IEntityLifecycleModule& lifecycle = *m_entity.Lifecycle();
    if (m_healthDepletedDelegate) lifecycle.TryRemoveEndDelegate(*m_healthDepletedDelegate);
    const EVDAnimationSpecification& driver =
        m_receivedUnlimitedDamage ? m_specification.unlimitedDamageAnimationSpecification : m_specification.animationSpecification;
    // The ordinary animation takes its length from animationClipDuration, the one for unlimited
    // damage is made from its own driver settings.
    const EntityViewAnimation animation = m_receivedUnlimitedDamage
                                              ? ViewSpecificationUtils::CreateEntityViewAnimation(driver)
                                              : EntityViewAnimation(driver.animationName, m_specification.animationClipDuration, false);
    m_healthDepletedDelegate =
        m_entity.Match().New<EntityDestructionLifecycleDelegate>(driver, animation, m_specification.detachmentDeadline);
    lifecycle.TryAddEndDelegate(*m_healthDepletedDelegate);
}

void HealthLifecycleDepletionDelegate::OnDepleted() {
    const Maybe<IEntityLifecycleModule> lifecycle = m_entity.Lifecycle();
    if (!lifecycle) return;
    CreateDestructionDelegate();
    if (m_specification.endLifecycleOnDepletion) {
        // The flag goes first, so that it is already set when the lifecycle tries to end.
        lifecycle->AddLifecycleEndFlags(EntityLifecycleEndFlagsEnum::Destroy);
        lifecycle->TryEndLifecycle();
    } else {
        // The entity stays, so no end is requested: the ending event is raised by hand and the
        // animation goes straight to the mixer.
        lifecycle->InvokeLifecycleEndingEvent();
        PlayDepletionAnimation();
    }
    // After ordinary damage the list is empty and this does nothing.
    FireSkippedAnimationEvents();
    for (const SpawnEntitySpecification& spawned : m_specification.spawnEntities) SpawnEntity(spawned);
    // Null if the dynamics can't change their cascade policy; the setting then has no effect.
    auto* const dynamics = dynamic_cast<IEntityDynamicsModuleDynamicCascadePolicy*>(m_entity.Dynamics().Get());
    if (m_specification.changeDynamicsCascadePolicyOnDepletion && dynamics) {
        dynamics->SetCascadePolicy(m_specification.depletionCascadePolicy);
    }
}

void HealthLifecycleDepletionDelegate::PlayDepletionAnimation() {
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(m_entity);
    if (!mixer) return;
    const EVDAnimationSpecification& specification = m_specification.animationSpecification;
    MatchLife& match = m_entity.Match();
    auto& animation =
        EntityViewAnimationInstance::Play(match, {specification.animationName, m_specification.animationClipDuration, true}, true);
    mixer->AddDriver(match.New<EVDAnimation>("HealthDepletion", specification, animation));
}

void HealthLifecycleDepletionDelegate::FireSkippedAnimationEvents() const {
    const Maybe<IEntityView> view = TryGetMainView(m_entity);
    const Maybe<IViewAnimationEvents> animations = view ? view->TryGet<IViewAnimationEvents>() : Maybe<IViewAnimationEvents>();
    if (!animations) return;
    for (const engine::OperationCall& event : m_skippedAnimationEvents) animations->FireAnimationEvent(event);
}

void HealthLifecycleDepletionDelegate::SpawnEntity(const SpawnEntitySpecification& specification) const {
    // The spawn position is an offset or a place of its own: for an entity at (3, 4) and a setting
    // of (0, 1), the token appears at (3, 5) if relative, else at (0, 1).
    const NumberVector2 origin = specification.spawnRelativeToEntity ? m_entity.Position().Position() : NumberVector2{};
    SpawnObjectiveToken(m_entity, specification.id, origin + specification.spawnPosition);
}

}  // namespace match3
