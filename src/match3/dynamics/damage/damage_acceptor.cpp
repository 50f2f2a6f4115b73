/*
 * Turns a damage that was let through into its effect on the entity. The factory picks one
 * acceptor by type and creates it in the entity's match. When hit, the acceptor looks up the
 * module, behaviour or parent it works on, and its answer says whether the damage counts as taken.
 */
#include "match3/dynamics/damage/damage_acceptor.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity.h"
#include "match3/core/entities/pressable.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

IDamageAcceptor& CreateDamageAcceptor(IEntity& entity, DamageableSpecification::AcceptorTypes type) {
    using Types = DamageableSpecification::AcceptorTypes;
    MatchLife& match = entity.Match();
    switch (type) {
        case Types::Lifecycle: return match.New<LifecycleDamageAcceptor>(entity);
        case Types::Health: return match.New<HealthDamageAcceptor>(entity);
        case Types::Pressable: return match.New<PressableDamageAcceptor>(entity);
        case Types::SpawningContainer: return match.New<SpawningContainerDamageAcceptor>(entity);
        case Types::Child: return match.New<ChildDamageAcceptor>(entity);
    }
    foundation::LogUtils::ErrorLog("Invalid acceptor type!");
}

bool LifecycleDamageAcceptor::TryAcceptDamage(EntityDamageBase& damage) {
    const Maybe<IEntityLifecycleModule> lifecycle = m_entity.Lifecycle();
    // With no lifecycle there is nothing to end, yet the damage still counts as taken.
    if (!lifecycle) return true;
    using Flags = EntityLifecycleEndFlagsEnum;
    // The flags go in before the end is tried, so the cause is already on record when the
    // lifecycle ends. Only a reason of exactly InGameBoost gets the boost flag.
    lifecycle->AddLifecycleEndFlags(damage.Reason() == DamageReasonEnum::InGameBoost ? Flags::InGameBoostDestroy : Flags::Destroy);
    lifecycle->TryEndLifecycle();
    return true;
}

bool HealthDamageAcceptor::TryAcceptDamage(EntityDamageBase& damage) {
    return m_entity.Health() && m_entity.Health()->TryModifyHealth(damage.DamageAmount());
}

void HealthDamageAcceptor::HandleUnlimitedDamage() {
    if (m_entity.Health()) m_entity.Health()->HandleUnlimitedDamage();
}

bool PressableDamageAcceptor::TryAcceptDamage(EntityDamageBase&) {
    return m_entity.Pressable() && m_entity.Pressable()->TryPress().responded;
}

bool SpawningContainerDamageAcceptor::TryAcceptDamage(EntityDamageBase& damage) {
    // The behaviour must implement IDamageAcceptor as well. A missing behaviour or one of another
    // kind gives null, and the damage is refused.
    auto* const container = dynamic_cast<IDamageAcceptor*>(m_entity.Behaviour().Get());
    return container && container->TryAcceptDamage(damage);
}

bool ChildDamageAcceptor::TryAcceptDamage(EntityDamageBase& damage) {
    const Maybe<IEntity> parent = m_entity.Parent();
    if (!parent) return false;
    if (parent->Damage()) {
        // The parent gets a new damage with its own number, so filters there do not take it for
        // the original hit. It takes credit and is not unlimited, whatever the original was. Scope
        // Child with a null referrer is what BlockDamageFromNonChildrenDamageFilter recognises.
        auto& forwarded =
            m_entity.Match().New<EntityDamage>(damage.Source(), DamageScopeEnum::Child, damage.DamageAmount(), damage.Reason());
        parent->Damage()->TryReceiveDamage({forwarded, nullptr});
    }
    return true;
}

}  // namespace match3
