/*
 * Both locking and unlocking go through SetLocker, which stores the locker first, so Locked and
 * the event's listeners already find the new state.
 */
#include "match3/core/entities/entity_lock.h"

namespace match3 {

bool EntityLock::TryLock(IEntityLocker& locker) {
    // The holder itself gets false too, so locks do not nest.
    if (m_locker) return false;
    SetLocker(locker);
    return true;
}

bool EntityLock::TryUnlock(IEntityLocker& locker) {
    if (!IsLockedBy(locker)) return false;
    SetLocker(nullptr);
    return true;
}

void EntityLock::SetLocker(Maybe<const IEntityLocker> locker) {
    m_locker = locker;
    Locked.SetValue(static_cast<bool>(locker));
    OnLockChangedEvent.Raise(*this);
}

}  // namespace match3
