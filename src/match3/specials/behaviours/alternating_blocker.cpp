/*
 * Switches a blocker between open and closed whenever the grid leaves limbo, a signal it receives
 * as an owner of the grid's shared limbo state. ApplyState turns the current side into an
 * animation and into locks on damage and targeting. Modifiers can hold up the change through a
 * condition.
 */
#include "match3/specials/behaviours/alternating_blocker.h"

#include <array>

#include "match3/core/grid/grid.h"
#include "match3/core/levels/level_data.h"
#include "match3/core/objectives/target.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

AlternatingBlockerBehaviourModule::AlternatingBlockerBehaviourModule(IEntity& entity, const EntityData* entityData)
    : EntityBehaviourModule(entity), m_closed(EntityData::PropertyOr(entityData, "Open", 0) != 1) {}

void AlternatingBlockerBehaviourModule::Initialise() {
    const std::array<std::string, 1> inhibitingModifiers = {"Target"};
    // With no modifier added, the condition is evaluated here by hand.
    if (AddInhibitingModifiers(m_alternatingCondition, Entity(), inhibitingModifiers) == 0) m_alternatingCondition.Evaluate();
    const EntityViewDriverSpecification settings{.active = false, .additive = 1, .priority = -1000, .strength = 1};
    m_closeAnimationViewDriver =
        AddAnimationDriver(Entity(), "Limbo", settings,
                           EntityViewAnimationInstance::Play(Entity().Match(), EntityViewAnimation("Closed", 0.5833333f, false), true));
    ApplyState();
}

void AlternatingBlockerBehaviourModule::NotifyGridPopulated() {
    // Keeps a second call from registering this owner twice.
    if (m_limboSharedState) return;
    IGrid& grid = *Entity().Grid();
    // The first blocker on a grid makes the shared state through the callback; later ones get the
    // same one.
    m_limboSharedState = grid.SharedStates().TryGetSharedState<LimboSharedState>(
        [&grid] { return Maybe<LimboSharedState>(grid.Match().New<LimboSharedState>(grid)); });
    if (m_limboSharedState) m_limboSharedState->AddOwner(*this);
}

void AlternatingBlockerBehaviourModule::OnSignalValueChanged(bool isInLimbo) {
    const bool isEnding = Entity().Lifecycle() && Entity().Lifecycle()->Ending();
    // A turn that is held up is dropped, not made up for later.
    if (isInLimbo || isEnding || !m_alternatingCondition.CurrentState()) return;
    m_closed = !m_closed;
    ApplyState();
}

void AlternatingBlockerBehaviourModule::ApplyState() {
    if (m_closeAnimationViewDriver) m_closeAnimationViewDriver->SetActive(m_closed);
    const Maybe<IEntityDamageModule> damage = Entity().Damage();
    const Maybe<IEntityTargetModule> target = Entity().Target();
    if (m_closed) {
        // The module is the key of both locks, so opening lifts its own locks and leaves those of
        // others.
        if (damage) damage->AddLocker(*this);
        if (target) target->AddLock(this);
    } else {
        if (damage) damage->RemoveLocker(*this);
        if (target) target->RemoveLock(this);
    }
}

}  // namespace match3
