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

    // The points that are left in each store.
    virtual std::vector<int> GetRemainingHealths() const = 0;
    // Changes the health; false when no store took the change. Hits are negative.
    virtual bool TryModifyHealth(int amount) = 0;
    // Called before unlimited damage changes the health: what follows looks different then.
    virtual void HandleUnlimitedDamage() = 0;
    virtual void ResetToMaximum() = 0;

    Listeners<const std::vector<IEntityHealth*>&> OnHealthModifiedEvent;
    // Raised for each store that is empty after a change.
    Listeners<IEntity&> OnHealthDepleted;
};

// The largest number of points in any of the entity's stores; 0 for an entity without health.
int GetLargestRemainingHealth(const IEntity& entity);

}  // namespace match3
