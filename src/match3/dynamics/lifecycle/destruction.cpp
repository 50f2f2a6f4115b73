/*
 * Plays an entity's destruction animation and takes the entity off the grid once a deadline has
 * passed, which may be before the animation is over. Entry stores the lifecycle module that
 * Entity() reads, so it has to come before the updates. The match variant announces the match on
 * entry and lets its group go when the base class reports the end.
 */
#include "match3/dynamics/lifecycle/destruction.h"

#include "match3/core/entities/entity.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

IEntity& EntityDestructionLifecycleDelegate::Entity() const { return m_lifecycle->Entity(); }

void EntityDestructionLifecycleDelegate::OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate>) {
    m_lifecycle = lifecycle;
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(Entity());
    if (!mixer || !m_specification.active) return;
    MatchLife& match = Entity().Match();
    m_animationInstance = EntityViewAnimationInstance::Play(match, m_animation, true);
    mixer->AddDriver(match.New<EVDAnimation>(ViewDriverName(), m_specification, m_animationInstance));
}

bool EntityDestructionLifecycleDelegate::OnLifecycleDelegateUpdate(Number dt) {
    if (Entity().AttachedToGrid()) {
        m_detachmentTimer += dt;
        if (m_detachmentTimer >= m_detachmentDeadline) Entity().TryDetachFromGrid();
    }
    // With no animation the delegate is done in its first update, even if the detachment deadline
    // hasn't been reached.
    if (!m_animationInstance) return true;
    m_animationInstance->Update(dt);
    return m_animationInstance->Complete();
}

void EntityMatchDestructionLifecycleDelegate::OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle,
                                                                       Maybe<IEntityLifecycleDelegate> previous) {
    // The base class goes first, because it sets the module through which Entity() finds the
    // entity.
    EntityDestructionLifecycleDelegate::OnLifecycleDelegateEntry(lifecycle, previous);
    EntityMatchingUtils::AnnounceMatchLedBy(Entity());
}

bool EntityMatchDestructionLifecycleDelegate::OnLifecycleDelegateUpdate(Number dt) {
    if (!EntityDestructionLifecycleDelegate::OnLifecycleDelegateUpdate(dt)) return false;
    if (const Maybe<IEntityMatchable> matchable = EntityMatchingUtils::TryGetMatchableFromEntity(Entity()))
        matchable->PermitReleaseOfMatchGroup();
    return true;
}

}  // namespace match3
