/*
 * Guards a one-time switch behind a condition list and tells listeners when it flips.
 */
#include "match3/core/entities/activatable.h"

#include "match3/dynamics/lifecycle/modifiers.h"

namespace match3 {

EntityActivatable::EntityActivatable(IEntity& entity, const std::string& inhibitingModifier) : m_entity(entity) {
    if (!inhibitingModifier.empty()) AddInhibitingModifiers(m_activatableCondition, entity, {&inhibitingModifier, 1});
}

bool EntityActivatable::TryActivate(Maybe<IEntity> activatingEntity) {
    if (m_isActivated || !Ready()) return false;
    m_activatingEntity = activatingEntity;
    m_isActivated = true;
    // The flag and the activating entity are set first, so listeners can read both and a nested
    // call returns false.
    OnActivation.Raise(m_entity);
    return true;
}

}  // namespace match3
