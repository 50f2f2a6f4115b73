#pragma once

#include <vector>

#include "match3/core/basics/conditions.h"
#include "match3/core/basics/containers.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/damage/damage_specification.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

class IDamageAcceptor;
class ISpecificDamageFilter;

// One way in which an entity takes damage. Without a filter everything concerns it; without an acceptor it takes nothing.
class EntityDamageable {
public:
    EntityDamageable(IEntity& entity, Maybe<ISpecificDamageFilter> filter, Maybe<IDamageAcceptor> acceptor,
                     DamageReasonEnum propagateDamageFlags = DamageReasonEnum::None, Maybe<const EntityConditionBase> anyDamageFilter = {})
        : m_entity(entity),
          m_anyDamageFilter(anyDamageFilter),
          m_specificDamageFilter(filter),
          m_damageAcceptor(acceptor),
          m_propagateDamageFlags(propagateDamageFlags) {}

    DamageResult TryReceiveDamage(const EntityDamagePacket& packet);
    void SetSpecificDamageFilter(Maybe<ISpecificDamageFilter> filter) { m_specificDamageFilter = filter; }
    bool EndsLifecycle() const;

private:
    void ClaimCredit(const EntityDamageBase& damage) const;

    IEntity& m_entity;
    Maybe<const EntityConditionBase> m_anyDamageFilter;  // while this condition doesn't hold, no damage gets through
    Maybe<ISpecificDamageFilter> m_specificDamageFilter;
    Maybe<IDamageAcceptor> m_damageAcceptor;
    DamageReasonEnum m_propagateDamageFlags;  // damage for these reasons has its effect, but counts as not taken
};

// Offers each hit to the entity's damageables in order, then to its parent and its children, and shows that it was hit.
class EntityDamageModule : public IEntityDamageModule {
public:
    // Makes the damageables of the settings, which must live as long as the match.
    EntityDamageModule(IEntity& entity, const DamageSpecification& specification);

    void AddDamageable(EntityDamageable damageable) { m_damageables.Add(damageable); }

    void Initialise() override;
    void Update() override;

    bool TryReceiveDamage(const EntityDamagePacket& packet) override;
    Maybe<EntityDamageBase> LastSeenDamage() const override { return m_lastSeenDamage; }
    Maybe<EntityDamageBase> LastDamage() const override { return m_lastSuccessfulDamage; }

    void AddLocker(const IEntityLocker& locker) override { m_lockers.Add(&locker); }
    void RemoveLocker(const IEntityLocker& locker) override { m_lockers.Remove(&locker); }
    bool IsDamageLocked() const override { return m_lockers.Any(); }
    bool EndsLifecycle() const override;
    void SetSpecificDamageFilter(Maybe<ISpecificDamageFilter> filter, int index) override;

private:
    void PassOn(const EntityDamagePacket& packet);
    // Passes a damage on to the children; each source reaches them once.
    void TryDistributeDamageAmongstChildren(EntityDamageBase& damage);
    bool TryDamageChild(IEntity& child, const EntityDamagePacket& packet);
    EntityDamageBase& MakeChildDamage(EntityDamageBase& damage);
    void PlayHitAnimation();

    const DamageSpecification& m_specification;
    List<EntityDamageable> m_damageables;
    std::vector<const IEntityDamageSource*> m_sourcesDistributedToChildren;
    Maybe<EntityDamageBase> m_lastSuccessfulDamage;
    Maybe<EntityDamageBase> m_lastSeenDamage;
    AndLogicConditionListBase m_damageReadyCondition{true};
    OneOrMore<const IEntityLocker*> m_lockers;
    Maybe<EVDAnimation> m_hitAnimationDriver;
};

}  // namespace match3
