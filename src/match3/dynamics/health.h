#pragma once

#include <vector>

#include "match3/core/entity_module.h"

namespace match3 {

// One store of health points. What one hit has too much may roll over to its parent.
class IEntityHealth {
public:
    virtual ~IEntityHealth() = default;
    virtual IEntity& Entity() const = 0;
    virtual int Maximum() const = 0;
    virtual int Remaining() const = 0;
    virtual void SetRemaining(int remaining) = 0;
    virtual Maybe<IEntityHealth> Parent() const = 0;
    virtual bool AllowRollover() const = 0;
    virtual bool TryModifyHealth(int amount) = 0;
};

// How many hits an entity still takes.
class IEntityHealthModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    virtual void AddHealthInstance(IEntityHealth& health) = 0;
    // What is left of each instance, in order.
    virtual std::vector<int> GetRemainingHealths() const = 0;
    // False when no instance took the change; hits are negative.
    virtual bool TryModifyHealth(int amount) = 0;
    virtual bool TryHandleUnlimitedDamage() = 0;
    virtual void ResetToMaximum() = 0;

    Listeners<const std::vector<IEntityHealth*>&> OnHealthModifiedEvent;
    Listeners<IEntity&> OnHealthDepleted;
};

}  // namespace match3
