#pragma once

#include "match3/core/basics/observable.h"

namespace match3 {

// Marks whoever may lock an entity: specials, swaps, flights.
class IEntityLocker {
public:
    virtual ~IEntityLocker() = default;
};

// Keeps an entity where it is. The first locker wins, and only that one unlocks.
class EntityLock {
public:
    bool TryLock(IEntityLocker& locker);
    bool TryUnlock(IEntityLocker& locker);
    bool IsLockedBy(const IEntityLocker& locker) const { return m_locker == Maybe<const IEntityLocker>(locker); }
    Maybe<const IEntityLocker> EntityLocker() const { return m_locker; }

    ObservableBool Locked;
    Listeners<EntityLock&> OnLockChangedEvent;

private:
    void SetLocker(Maybe<const IEntityLocker> locker);

    Maybe<const IEntityLocker> m_locker;
};

}  // namespace match3
