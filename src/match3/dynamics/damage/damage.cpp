/*
 * Numbers each damage on construction and offers it to an entity's damage module, if that entity
 * has one.
 */
#include "match3/dynamics/damage/damage.h"

#include "match3/core/entities/entity.h"
#include "match3/dynamics/damage/damage_module.h"

namespace match3 {

namespace {

std::uint64_t s_nextID = 0;  // never reset, so damages stay apart across matches

}  // namespace

EntityDamageBase::EntityDamageBase(IEntityDamageSource& source, DamageScopeEnum scope, int amount, DamageReasonEnum reason, bool takeCredit,
                                   bool unlimitedDamage)
    : m_id(s_nextID++),
      m_source(source),
      m_scope(scope),
      m_amount(amount),
      m_reason(reason),
      m_takeCredit(takeCredit),
      m_unlimitedDamage(unlimitedDamage) {}

bool EntityDamageBase::TryApplyToEntity(IEntity& entity) {
    if (!m_unlimitedDamage && &entity == &m_source.Entity()) return false;
    // An entity without a damage module does not take the hit. The null referrer marks it as
    // coming straight from the board, not through a relative.
    return entity.Damage() && entity.Damage()->TryReceiveDamage({*this, nullptr});
}

}  // namespace match3
