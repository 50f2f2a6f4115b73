#pragma once

#include "match3/core/entities/extra_proxy.h"
#include "match3/dynamics/damage/damage_specification.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

class IEntityHealth;
class IEntityLifecycleModule;
class ISpecificDamageFilter;

class HealthBasedDamageSpecificationSwitcherBehaviourExtraSO : public ExtraProxySO {
public:
    struct HealthBasedDamageSpecificationSetting {
        int health = 0;
        // only the damage filters of these specifications are used
        std::vector<std::shared_ptr<const DamageableSpecification>> damageables;

        void Describe(engine::Fields& f);
    };

    std::vector<HealthBasedDamageSpecificationSetting> settings;
    std::string spawnedEntityType;  // the token that the blocker sends to its objective when it ends; none when empty

    void Describe(engine::Fields& f) override;
};

// A blocker that is hurt by other things the weaker it gets: first only by specials, then by matches too.
class HealthBasedDamageSpecificationSwitcherBehaviourModule : public EntityBehaviourModule {
public:
    HealthBasedDamageSpecificationSwitcherBehaviourModule(IEntity& entity,
                                                          const HealthBasedDamageSpecificationSwitcherBehaviourExtraSO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;

private:
    void OnHealthModified(const std::vector<IEntityHealth*>& healths);
    void OnLifecycleWillEnd(IEntityLifecycleModule& lifecycle);
    ISpecificDamageFilter& CreateFilter(const SpecificDamageFilterSpecification& specification) const;

    const HealthBasedDamageSpecificationSwitcherBehaviourExtraSO& m_settings;
};

}  // namespace match3
