#pragma once

#include <string>
#include <string_view>

#include "match3/core/entities/entity_lock.h"
#include "match3/core/entities/entity_module.h"
#include "match3/dynamics/damage/credits.h"
#include "match3/dynamics/damage/damage.h"

namespace match3 {

class DamagePattern;
class EntityViewAnimation;
class IEntityTracker;
class IPassengerEntityDamageSettings;
struct EVDAnimationSpecification;

// What makes a piece a bomb: it waits until it is pressed, swapped or hit, and then clears cells.
class IEntitySpecialModule : public EntityUpdatingModuleBase, public IEntityLocker, public IEntityDamageSource, public IEntityCreditable {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    IEntity& Entity() const override { return EntityUpdatingModuleBase::Entity(); }

    // Whether the special may still be swapped.
    virtual ObservableBool& IsSwappable() = 0;
    // Whether the special has been set off, or will be when its swap has been shown. Nothing else that one does to it costs a move.
    virtual bool IsGoingOff() const = 0;
    // Whether the special goes off as soon as it is made.
    virtual bool Volatile() const = 0;
    virtual void SetVolatile(bool isVolatile) = 0;
    virtual Maybe<IEntityTracker> EntityTracker() const = 0;
    virtual void SetEntityTracker(Maybe<IEntityTracker> tracker) = 0;

    virtual EntityDamageBase& Damage() const = 0;
    virtual void SetDamage(EntityDamageBase& damage) = 0;

    // What the special hits around itself.
    virtual const match3::DamagePattern& DamagePattern() const = 0;

    // The two specials that were merged into this one; none for a plain one. The active one made it: the special that the player's swap
    // moved is the passive one.
    virtual Maybe<IEntity> MergedEntityActive() const = 0;
    virtual Maybe<IEntity> MergedEntityPassive() const = 0;

    // Whether a target bomb carries the special, and decides when it goes off.
    virtual bool IsPassenger() const = 0;
    virtual void SetIsPassenger(bool isPassenger) = 0;
    virtual void SetSkipToActivated(bool skip) = 0;
    virtual void SetSuspendFunctionality(bool suspend) = 0;
    virtual Maybe<const IPassengerEntityDamageSettings> PassengerEntityDamageSettings() const = 0;

    Listeners<> OnRemoveSpecialEvent;
};

// The cells that a special clears when a target bomb carries it.
class IPassengerEntityDamageSettings {
public:
    virtual ~IPassengerEntityDamageSettings() = default;
    virtual int DamageWidth() const = 0;
    virtual int DamageHeight() const = 0;
    virtual bool TargetCentre() const = 0;
    virtual const EVDAnimationSpecification& PassengerIdleAnimationSpecification() const = 0;
    virtual const EntityViewAnimation& PassengerActivatedAnimation() const = 0;
};

}  // namespace match3
