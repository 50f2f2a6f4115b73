#pragma once

#include "match3/core/entities/entity_module.h"
#include "match3/dynamics/damage/damage.h"

namespace match3 {

class IEntityLocker;
class ISpecificDamageFilter;

// Decides which of the entity's damageables takes a hit, and passes it on to relatives.
class IEntityDamageModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    virtual bool TryReceiveDamage(const EntityDamagePacket& packet) = 0;
    // LastSeenDamage is the last damage that found the entity neither locked nor inhibited; LastDamage is the last one that it
    // took.
    virtual Maybe<EntityDamageBase> LastSeenDamage() const = 0;
    virtual Maybe<EntityDamageBase> LastDamage() const = 0;

    // While anybody holds a lock no damage gets through.
    virtual void AddLocker(const IEntityLocker& locker) = 0;
    virtual void RemoveLocker(const IEntityLocker& locker) = 0;
    virtual bool IsDamageLocked() const = 0;
    // Whether the next hit that the entity takes is its last.
    virtual bool EndsLifecycle() const = 0;

    // Changes what harms the entity during play; the index counts the damageables of its type.
    virtual void SetSpecificDamageFilter(Maybe<ISpecificDamageFilter> filter, int index) = 0;
};

}  // namespace match3
