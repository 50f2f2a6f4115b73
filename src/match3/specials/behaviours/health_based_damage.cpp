/*
 * Swaps a blocker's damage filters whenever its health reaches a value that the settings list, and
 * leaves a token for the objective when its lifecycle ends. Initialise subscribes to both events
 * and applies the filters for the starting health; the end of the lifecycle undoes the
 * subscriptions.
 */
#include "match3/specials/behaviours/health_based_damage.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/entities/entity_position.h"
#include "match3/dynamics/damage/damage_filter.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/specials/behaviours/spawning_container.h"

namespace match3 {

// Needed for what its construction does, which is to register the type; nothing else here refers
// to it.
static const engine::Registered<HealthBasedDamageSpecificationSwitcherBehaviourExtraSO> s_switcherExtra;

void HealthBasedDamageSpecificationSwitcherBehaviourExtraSO::HealthBasedDamageSpecificationSetting::Describe(engine::Fields& f) {
    f("Health", health)("Damageables", damageables);
}

void HealthBasedDamageSpecificationSwitcherBehaviourExtraSO::Describe(engine::Fields& f) {
    f("Settings", settings)("SpawnedEntityType", spawnedEntityType);
}

void HealthBasedDamageSpecificationSwitcherBehaviourModule::Initialise() {
    using Module = HealthBasedDamageSpecificationSwitcherBehaviourModule;
    // Comes before the health check, so that a blocker without health still leaves its token.
    if (Entity().Lifecycle()) Entity().Lifecycle()->LifecycleWillEndEvent.Add(this, &Module::OnLifecycleWillEnd);
    if (!Entity().Health()) return;
    Entity().Health()->OnHealthModifiedEvent.Add(this, &Module::OnHealthModified);
    OnHealthModified({});  // sets the filters for the health that the blocker starts with
}

// Health has to match a setting exactly, otherwise the present filters stay. With settings for 3
// and 1, a blocker at 2 keeps those for 3.
void HealthBasedDamageSpecificationSwitcherBehaviourModule::OnHealthModified(const std::vector<IEntityHealth*>&) {
    const int health = GetLargestRemainingHealth(Entity());
    const auto& settings = m_settings.settings;
    // The search runs from the back, so the later of two settings for the same health wins.
    const auto last = std::find_if(settings.rbegin(), settings.rend(), [health](const auto& setting) { return setting.health == health; });
    if (last == settings.rend() || !Entity().Damage()) return;
    // The position in the list is the slot of the filter. An entry without a filter leaves its
    // slot as it was.
    for (std::size_t i = 0; i < last->damageables.size(); ++i) {
        const auto& filter = last->damageables[i]->specificDamageFilter;
        if (filter) Entity().Damage()->SetSpecificDamageFilter(CreateFilter(*filter), static_cast<int>(i));
    }
}

// Makes a filter for the new health. It already knows the damage that led to this health, so that the same hit doesn't hurt the
// entity once more.
ISpecificDamageFilter& HealthBasedDamageSpecificationSwitcherBehaviourModule::CreateFilter(
    const SpecificDamageFilterSpecification& specification) const {
    MatchLife& match = Entity().Match();
    if (!dynamic_cast<const UniqueSpecificDamageFilterSpecification*>(&specification)) {
        return match.New<SpecificDamageFilter>(specification.mask, specification.allowedReasons);
    }
    // Each filter gets its own record of seen damage, so one filter's record doesn't affect
    // another's.
    SeenDamages& seen = match.New<SeenDamages>();
    if (const Maybe<EntityDamageBase> last = Entity().Damage()->LastSeenDamage()) seen.Add(*last);
    return match.New<UniqueSpecificDamageFilter>(specification.mask, specification.allowedReasons, seen);
}

void HealthBasedDamageSpecificationSwitcherBehaviourModule::OnLifecycleWillEnd(IEntityLifecycleModule& lifecycle) {
    using Module = HealthBasedDamageSpecificationSwitcherBehaviourModule;
    // Unsubscribing first means that a repeated event can't spawn a second token.
    lifecycle.LifecycleWillEndEvent.Remove(this, &Module::OnLifecycleWillEnd);
    if (Entity().Health()) Entity().Health()->OnHealthModifiedEvent.Remove(this, &Module::OnHealthModified);
    if (m_settings.spawnedEntityType.empty()) return;
    SpawnObjectiveToken(Entity(), m_settings.spawnedEntityType, Entity().Position().Position());
}

}  // namespace match3
