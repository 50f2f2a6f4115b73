#pragma once

#include "match3/dynamics/damage/damage.h"
#include "match3/dynamics/damage/damage_specification.h"

namespace match3 {

// What a damage does to an entity that takes it.
class IDamageAcceptor {
public:
    virtual ~IDamageAcceptor() = default;
    virtual bool TryAcceptDamage(EntityDamageBase& damage) = 0;
    // Called before the damage itself, when that is unlimited.
    virtual void HandleUnlimitedDamage() {}
};

IDamageAcceptor& CreateDamageAcceptor(IEntity& entity, DamageableSpecification::AcceptorTypes type);

// Ends the entity's life.
class LifecycleDamageAcceptor : public IDamageAcceptor {
public:
    explicit LifecycleDamageAcceptor(IEntity& entity) : m_entity(entity) {}
    bool TryAcceptDamage(EntityDamageBase& damage) override;

private:
    IEntity& m_entity;
};

// Costs the entity health.
class HealthDamageAcceptor : public IDamageAcceptor {
public:
    explicit HealthDamageAcceptor(IEntity& entity) : m_entity(entity) {}
    bool TryAcceptDamage(EntityDamageBase& damage) override;
    void HandleUnlimitedDamage() override;

private:
    IEntity& m_entity;
};

// Presses the entity, as the player would.
class PressableDamageAcceptor : public IDamageAcceptor {
public:
    explicit PressableDamageAcceptor(IEntity& entity) : m_entity(entity) {}
    bool TryAcceptDamage(EntityDamageBase& damage) override;

private:
    IEntity& m_entity;
};

// Leaves the damage to the entity's behaviour, which is an acceptor itself: a container gives something out.
class SpawningContainerDamageAcceptor : public IDamageAcceptor {
public:
    explicit SpawningContainerDamageAcceptor(IEntity& entity) : m_entity(entity) {}
    bool TryAcceptDamage(EntityDamageBase& damage) override;

private:
    IEntity& m_entity;
};

// Forwards the damage to the entity's parent, whatever comes of it there.
class ChildDamageAcceptor : public IDamageAcceptor {
public:
    explicit ChildDamageAcceptor(IEntity& entity) : m_entity(entity) {}
    bool TryAcceptDamage(EntityDamageBase& damage) override;

private:
    IEntity& m_entity;
};

}  // namespace match3
