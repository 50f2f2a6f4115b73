#pragma once

#include <string>

#include "match3/core/basics/conditions.h"

namespace match3 {

class IEntity;

// The switch that sets a special off, once: by a swap, a bomb that lands on it, a combination or a boost.
class EntityActivatable : public engine::Living {
public:
    // The switch works while the entity has a receiver of that name that no modifier is applied to.
    EntityActivatable(IEntity& entity, const std::string& inhibitingModifier);

    IEntity& Entity() const { return m_entity; }
    bool Ready() const { return m_activatableCondition.CurrentState(); }

    // Sets the entity off, by another one, if one was involved.
    bool TryActivate(Maybe<IEntity> activatingEntity);
    bool IsActivated() const { return m_isActivated; }
    Maybe<IEntity> ActivatingEntity() const { return m_activatingEntity; }

    Listeners<IEntity&> OnActivation;

private:
    IEntity& m_entity;
    Maybe<IEntity> m_activatingEntity;
    bool m_isActivated = false;
    AndLogicConditionListBase m_activatableCondition{true};
};

}  // namespace match3
