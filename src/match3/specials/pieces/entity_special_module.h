#pragma once

#include "match3/specials/bombs/damage_pattern.h"
#include "match3/specials/pieces/special_fsm.h"
#include "match3/specials/pieces/special_module.h"

namespace match3 {

class IEntitySwappable;

// The special's module; every special has one. Its type chooses the machine that it lives by; a swap with another special makes a combined
// one.
class EntitySpecialModule : public IEntitySpecialModule {
public:
    // Naming a type that no machine is known for is an error.
    EntitySpecialModule(IEntity& entity, const EntitySpecialSpecification& specification, DamageOffsets& damageOffsets);

    EntitySpecialFSM& FSM() const { return m_fsm; }

    ObservableBool& IsSwappable() override { return m_fsm.IsSwappable; }
    bool IsGoingOff() const override;
    bool Volatile() const override { return m_isVolatile; }
    void SetVolatile(bool isVolatile) override { m_isVolatile = isVolatile; }
    Maybe<IEntityTracker> EntityTracker() const override { return m_entityTracker; }
    void SetEntityTracker(Maybe<IEntityTracker> tracker) override { m_entityTracker = tracker; }

    EntityDamageBase& Damage() const override { return *m_damage; }
    void SetDamage(EntityDamageBase& damage) override { m_damage = damage; }
    const match3::DamagePattern& DamagePattern() const override { return m_damagePattern; }

    // Sets the special off, or takes it off the board for what the two specials make together.
    void OnSwapCompleted(Maybe<IEntitySwappable> other);
    Maybe<IEntity> MergedEntityActive() const override { return m_mergedEntityActive; }
    Maybe<IEntity> MergedEntityPassive() const override { return m_mergedEntityPassive; }

    bool IsPassenger() const override { return m_isPassenger; }
    void SetIsPassenger(bool isPassenger) override { m_isPassenger = isPassenger; }
    bool SkipToActivated() const { return m_skipToActivated; }
    void SetSkipToActivated(bool skip) override { m_skipToActivated = skip; }
    // Whether the special is left alone: nothing happens to it then.
    void SetSuspendFunctionality(bool suspend) override { m_suspendFunctionality = suspend; }
    Maybe<const IPassengerEntityDamageSettings> PassengerEntityDamageSettings() const override;

    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return m_creditTaker; }
    Maybe<IEntityCreditTaker> CreditTaker() const override { return m_creditTaker; }
    void TrySetCreditTaker(Maybe<IEntityCreditTaker> taker) override { m_creditTaker = taker; }

    void Initialise() override;
    void SetDelta(Number delta) override;
    void Update() override;
    std::string DebugString() const override;

private:
    void CreateSpecialCombo(IEntitySwappable& other);

    const EntitySpecialSpecification& m_specification;
    match3::DamagePattern m_damagePattern;
    EntitySpecialFSM& m_fsm;
    Maybe<EntityDamageBase> m_damage;
    Maybe<IEntityTracker> m_entityTracker;
    Maybe<IEntityCreditTaker> m_creditTaker;
    Maybe<IEntity> m_mergedEntityActive;
    Maybe<IEntity> m_mergedEntityPassive;
    bool m_isVolatile;
    bool m_skipToActivated = false;
    bool m_isPassenger = false;
    bool m_suspendFunctionality = false;
};

}  // namespace match3
