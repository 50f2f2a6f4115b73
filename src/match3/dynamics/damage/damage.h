#pragma once

#include "match3/core/basics/base.h"
#include "match3/core/basics/flags.h"
#include "match3/dynamics/matching/match_color.h"

namespace match3 {

class IEntity;
class IEntityCreditTaker;

// How a damage reached an entity, and why.
enum class DamageScopeEnum { None = 0, Direct = 1, Location = 2, Adjacent = 4, Grid = 8, Child = 16 };
enum class DamageReasonEnum { None = 0, Match = 1, Removal = 2, Special = 4, InGameBoost = 8 };
template <>
inline constexpr bool k_isFlags<DamageScopeEnum> = true;
template <>
inline constexpr bool k_isFlags<DamageReasonEnum> = true;

// Who deals damage, and who gets the credit for what it removes.
class IEntityDamageSource {
public:
    virtual ~IEntityDamageSource() = default;
    virtual IEntity& Entity() const = 0;
    virtual Maybe<IEntityCreditTaker> DamageCreditTaker() const = 0;
};

// One hit on the board. It may be offered to many entities, which know it again by its number.
class EntityDamageBase {
public:
    virtual ~EntityDamageBase() = default;

    std::uint64_t ID() const { return m_id; }
    IEntityDamageSource& Source() const { return m_source; }
    DamageScopeEnum Scope() const { return m_scope; }
    int DamageAmount() const { return m_amount; }  // a change of health, -1 for an ordinary hit
    DamageReasonEnum Reason() const { return m_reason; }
    bool TakeCredit() const { return m_takeCredit; }
    // Unlimited damage reaches everybody in a cell, its own source too, and passes most protections.
    bool UnlimitedDamage() const { return m_unlimitedDamage; }

    // Offers the damage to an entity; false when that does not take it. Ordinary damage spares its source's own entity.
    bool TryApplyToEntity(IEntity& entity);

protected:
    EntityDamageBase(IEntityDamageSource& source, DamageScopeEnum scope, int amount, DamageReasonEnum reason, bool takeCredit,
                     bool unlimitedDamage);

private:
    std::uint64_t m_id;
    IEntityDamageSource& m_source;
    DamageScopeEnum m_scope;
    int m_amount;
    DamageReasonEnum m_reason;
    bool m_takeCredit;
    bool m_unlimitedDamage;
};

class EntityDamage : public EntityDamageBase {
public:
    EntityDamage(IEntityDamageSource& source, DamageScopeEnum scope, int amount, DamageReasonEnum reason, bool takeCredit = true,
                 bool unlimitedDamage = false)
        : EntityDamageBase(source, scope, amount, reason, takeCredit, unlimitedDamage) {}
};

// A damage that was caused by another one.
class EntityDamageWithParent : public EntityDamage {
public:
    EntityDamageWithParent(IEntityDamageSource& source, EntityDamageBase& parent, DamageScopeEnum scope, int amount,
                           DamageReasonEnum reason, bool takeCredit = true, bool unlimitedDamage = false)
        : EntityDamage(source, scope, amount, reason, takeCredit, unlimitedDamage), m_parent(parent) {}

    EntityDamageBase& DamageParent() const { return m_parent; }

private:
    EntityDamageBase& m_parent;
};

// The damage by a match of that colour.
class ColourEntityDamage : public EntityDamageBase {
public:
    ColourEntityDamage(IEntityDamageSource& source, DamageScopeEnum scope, int amount, DamageReasonEnum reason, MatchColorEnum colour)
        : EntityDamageBase(source, scope, amount, reason, true, false), m_colour(colour) {}

    MatchColorEnum SourceColour() const { return m_colour; }

private:
    MatchColorEnum m_colour;
};

// An earlier damage that is passed on under new terms.
class ModifiedEntityDamage : public EntityDamageBase {
public:
    ModifiedEntityDamage(IEntityDamageSource& source, DamageScopeEnum scope, int amount, DamageReasonEnum reason, bool takeCredit,
                         bool unlimitedDamage, EntityDamageBase& original)
        : EntityDamageBase(source, scope, amount, reason, takeCredit, unlimitedDamage), m_original(original) {}

    EntityDamageBase& OriginalDamage() const { return m_original; }

private:
    EntityDamageBase& m_original;
};

// A damage on its way to one entity, with the relative that passed it on, if any.
struct EntityDamagePacket {
    EntityDamageBase& damage;
    Maybe<IEntity> referrer;
};

// What became of a damage: whether it was taken, and whether the entity's further damageables still see it.
struct DamageResult {
    bool allowed = false;
    bool canContinue = false;
};

}  // namespace match3
