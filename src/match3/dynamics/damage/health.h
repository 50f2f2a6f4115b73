#pragma once

#include <vector>

#include "match3/core/entities/entity_module.h"

namespace match3 {

// One store of health points.
class IEntityHealth {
public:
    virtual ~IEntityHealth() = default;
    virtual int Maximum() const = 0;
    virtual int Remaining() const = 0;
};

// How many hits an entity still takes. Most have one store of points; with several each takes every hit.
class IEntityHealthModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    // What is left in each store.
    virtual std::vector<int> GetRemainingHealths() const = 0;
    // False when no store took the change; hits are negative.
    virtual bool TryModifyHealth(int amount) = 0;
    // Comes before the change itself: what follows looks different after unlimited damage.
    virtual void HandleUnlimitedDamage() = 0;
    virtual void ResetToMaximum() = 0;

    Listeners<const std::vector<IEntityHealth*>&> OnHealthModifiedEvent;
    // For each store that is empty after a change.
    Listeners<IEntity&> OnHealthDepleted;
};

// Of all its stores; 0 for an entity without health.
int GetLargestRemainingHealth(const IEntity& entity);

}  // namespace match3
