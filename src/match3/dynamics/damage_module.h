#pragma once

#include "match3/core/entity_module.h"
#include "match3/dynamics/damage.h"

namespace match3 {

// Decides which of the entity's damageables takes a hit, and remembers the last one seen.
class IEntityDamageModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    virtual bool TryReceiveDamage(const EntityDamagePacket& packet) = 0;
    virtual Maybe<EntityDamageBase> LastSeenDamage() const = 0;

    // While anybody holds a lock no damage gets through.
    virtual void AddLocker(const void* locker) = 0;
    virtual void RemoveLocker(const void* locker) = 0;
    virtual bool IsDamageLocked() const = 0;
};

}  // namespace match3
