/*
 * Keeps an entity's health points and applies hits and healing to them. The module offers each
 * change to every store, then raises the events and schedules updates for the animation; a store
 * does the counting, draws on its parent when it runs dry, and informs its view and depletion
 * delegates. Construction only links these objects together. Their Init waits for Initialise,
 * because they look up the entity's mixer and lifecycle.
 */
#include "match3/dynamics/damage/health_module.h"

#include <algorithm>

#include "match3/core/entities/entity.h"
#include "match3/core/levels/level_data.h"
#include "match3/dynamics/damage/health_depletion.h"
#include "match3/dynamics/damage/health_stages.h"
#include "match3/dynamics/lifecycle/lifecycle_specification.h"

namespace match3 {

EntityDelegateComposedHealth::EntityDelegateComposedHealth(IEntity& entity, const HealthSpecification& specification, int initial)
    : m_specification(specification), m_remaining(initial) {
    MatchLife& match = entity.Match();
    // Parents are built recursively, so a chain of settings becomes a chain of stores. A parent
    // starts with its own initial value, even if the level's data sets the health of the store
    // below it.
    if (specification.parent) {
        m_parent = match.New<EntityDelegateComposedHealth>(entity, *specification.parent, specification.parent->initial);
    }
    if (specification.viewDelegate) {
        m_viewDelegate = match.New<HealthStagedAnimationViewDelegate>(entity, *this, *specification.viewDelegate);
    }
    if (specification.depletionDelegate) {
        m_depletionDelegate = match.New<HealthLifecycleDepletionDelegate>(entity, *specification.depletionDelegate);
    }
}

int EntityDelegateComposedHealth::Maximum() const { return m_specification.maximum; }

void EntityDelegateComposedHealth::Init() {
    if (m_parent) m_parent->Init();
    if (m_viewDelegate) m_viewDelegate->Init();
    if (m_depletionDelegate) m_depletionDelegate->Init();
}

bool EntityDelegateComposedHealth::TryModifyHealth(int amount) {
    // No change counts as success, even for an empty store.
    if (amount == 0) return true;
    if (amount > 0) m_remaining = std::min(m_remaining + amount, Maximum());
    // Healing skips this loop. Example with rollover, maximum 3, 2 points left, a hit of -4 and a
    // parent with 2 points: 2 points go, the parent gives one, the store is refilled to 3, and the
    // other 2 points of the hit leave 1. Without rollover the store would stay at 3.
    for (int left = amount; left < 0;) {
        // Keeps a further hit on an empty store from running the depletion again.
        if (m_remaining == 0) return false;
        const int taken = std::min(-left, m_remaining);
        m_remaining -= taken;
        left += taken;
        if (m_remaining > 0) continue;
        // A parent that gives its last point still returns true, after its own depletion has run,
        // so the store is refilled once more. Only a parent that was already empty refuses; then
        // this store is depleted and the rest of the hit is dropped.
        if (!m_parent || !m_parent->TryModifyHealth(-1)) {
            if (m_depletionDelegate) m_depletionDelegate->OnDepleted();
            return true;
        }
        m_remaining = Maximum();
        if (!m_specification.allowRollover) return true;
    }
    ShowChange();
    return true;
}

void EntityDelegateComposedHealth::HandleUnlimitedDamage() {
    if (!m_depletionDelegate) return;
    // The events have to be collected now, before the points go down, because their choice depends
    // on the health that remains.
    m_depletionDelegate->OnReceivedUnlimitedDamage(m_viewDelegate ? m_viewDelegate->GetAnimationEvents()
                                                                  : std::vector<engine::OperationCall>());
}

void EntityDelegateComposedHealth::ResetToMaximum() {
    m_remaining = Maximum();
    ShowChange();
}

bool EntityDelegateComposedHealth::TryUpdateAnimation(Number dt) { return m_viewDelegate && m_viewDelegate->TryUpdateAnimation(dt); }

void EntityDelegateComposedHealth::ShowChange() {
    if (m_viewDelegate) m_viewDelegate->OnChanged();
}

EntityHealthModule::EntityHealthModule(IEntity& entity, const HealthModuleSpecification& specification, const EntityData* entityData)
    : IEntityHealthModule(entity) {
    const std::optional<int> level = entityData ? entityData->TryGetIntProperty("Health") : std::nullopt;
    for (const auto& health : specification.healths) {
        if (!health) continue;
        // The level's value is kept between 1 and the maximum, so that no entity starts out
        // depleted by it: with a maximum of 3, 0 becomes 1 and 5 becomes 3. The initial value from
        // the settings is taken unchanged.
        const int initial = level ? std::max(1, std::min(*level, health->maximum)) : health->initial;
        m_healths.push_back(&entity.Match().New<EntityDelegateComposedHealth>(entity, *health, initial));
    }
}

void EntityHealthModule::Initialise() {
    for (EntityDelegateComposedHealth* health : m_healths) health->Init();
}

void EntityHealthModule::Update() {
    bool isAnimating = false;
    // The |= calls every store, even after one has reported true; a short-circuiting || would
    // leave the later ones standing still.
    for (EntityDelegateComposedHealth* health : m_healths) isAnimating |= health->TryUpdateAnimation(Delta());
    if (isAnimating) ScheduleUpdateNextFrame();
}

int GetLargestRemainingHealth(const IEntity& entity) {
    int largest = 0;
    if (!entity.Health()) return largest;
    for (const int remaining : entity.Health()->GetRemainingHealths()) largest = std::max(largest, remaining);
    return largest;
}

std::vector<int> EntityHealthModule::GetRemainingHealths() const {
    std::vector<int> remaining;
    for (const EntityDelegateComposedHealth* health : m_healths) remaining.push_back(health->Remaining());
    return remaining;
}

bool EntityHealthModule::TryModifyHealth(int amount) {
    bool isModified = false;
    for (EntityDelegateComposedHealth* health : m_healths) {
        // An empty store refuses the hit without holding up the others.
        if (!health->TryModifyHealth(amount)) continue;
        isModified = true;
        if (health->Remaining() < 1) {
            // The store's own depletion has already run inside TryModifyHealth, so listeners hear
            // of it afterwards.
            OnHealthDepleted.Raise(Entity());
        } else {
            ScheduleUpdateNextFrame();  // the next update shows the change
        }
    }
    // Raised once for the whole change, when every store has its new value.
    if (isModified) OnHealthModifiedEvent.Raise({m_healths.begin(), m_healths.end()});
    return isModified;
}

void EntityHealthModule::HandleUnlimitedDamage() {
    if (!m_healths.empty()) m_healths.front()->HandleUnlimitedDamage();
}

void EntityHealthModule::ResetToMaximum() {
    for (EntityDelegateComposedHealth* health : m_healths) health->ResetToMaximum();
    ScheduleUpdateNextFrame();  // the next update shows the change
}

}  // namespace match3
