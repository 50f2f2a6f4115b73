#pragma once

#include "log_lines.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/dynamics/damage/entity_damage_module.h"
#include "match3/dynamics/damage/health_module.h"
#include "match3/dynamics/lifecycle/lifecycle_module.h"
#include "match3/dynamics/lifecycle/modifier_module.h"
#include "match3/test_board.h"
#include "match3/views/bridge/null_entity_view.h"

namespace match3::test {

// Deals damage in the name of an entity.
class Hitter : public IEntityDamageSource {
public:
    explicit Hitter(IEntity& entity) : m_entity(entity) {}
    IEntity& Entity() const override { return m_entity; }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return taker; }

    Maybe<IEntityCreditTaker> taker;

private:
    IEntity& m_entity;
};

// A board on which entities live and take damage as their types say, in views without a picture.
class LifeBoard : public TestBoard {
public:
    explicit LifeBoard(const std::vector<std::string>& rows) : TestBoard(rows) {
        factory.addModules = [this](IEntity& entity) { AddModules(entity); };
    }
    ~LifeBoard() { EXPECT_TRUE(log.errors.empty()) << log.errors.front(); }

    EntitySpecification& Type(const std::string& name) {
        EntitySpecification& type = factory.types[name];
        type.entityType = name;
        return type;
    }
    // Adds a target of damage that takes each blow once, from any side and for any reason.
    DamageableSpecification& AddDamageable(EntitySpecification& type, DamageableSpecification::AcceptorTypes acceptor) {
        return AddDamageable<UniqueSpecificDamageFilterSpecification>(type, acceptor);
    }
    template <class Filter>
    DamageableSpecification& AddDamageable(EntitySpecification& type, DamageableSpecification::AcceptorTypes acceptor) {
        auto filter = std::make_shared<Filter>();
        filter->mask = static_cast<DamageScopeEnum>(31);
        filter->allowedReasons = static_cast<DamageReasonEnum>(15);
        auto damageable = std::make_shared<DamageableSpecification>();
        damageable->acceptorType = acceptor;
        damageable->specificDamageFilter = filter;
        if (!type.damage) type.damage.emplace();
        type.damage->damageables.push_back(damageable);
        return *damageable;
    }

    EntityDamage& Damage(DamageReasonEnum reason = DamageReasonEnum::Special, bool isUnlimited = false, int amount = -1) {
        return match.New<EntityDamage>(hitter, DamageScopeEnum::Location, amount, reason, true, isUnlimited);
    }
    void Frames(int count, Number dt = 0.1f) {
        for (int i = 0; i < count; ++i) Frame(dt);
    }

    // The animation that the entity's view plays.
    static std::string Playing(const IEntity& entity) {
        EVDMAnimation& mixer = *entity.View()->Main()->Animation();
        mixer.Update();
        return mixer.CurrentValue() && mixer.CurrentValue()->Animation() ? mixer.CurrentValue()->Animation()->Name() : "";
    }

    LogLines log;
    Hitter hitter{match.New<IEntity>(match, Type("Hitter"))};

private:
    void AddModules(IEntity& entity) {
        const EntitySpecification& type = *factory.TryGetEntitySpecification(entity.EntityType());
        entity.SetLifecycle(match.New<EntityLifecycleModule>(entity, type.lifecycle ? &*type.lifecycle : nullptr));
        if (type.damage) entity.SetDamage(match.New<EntityDamageModule>(entity, *type.damage));
        if (type.health) entity.SetHealth(match.New<EntityHealthModule>(entity, *type.health, nullptr));
        if (type.modifier) entity.SetModifier(match.New<EntityModifierModule>(entity, *type.modifier));
        entity.SetView(match.New<IEntityViewModule>(entity));
        entity.View()->TrySetView(match.New<NullEntityView>());
        entity.Initialise();
    }
};

}  // namespace match3::test
