#pragma once

#include <string>
#include <vector>

#include "match3/core/entity_module.h"

namespace match3 {

// Lets bombs and boosts aim at an entity, and tells them when to look for another one.
class IEntityTargetModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    virtual const std::vector<IEntity*>& Targeters() const = 0;
    virtual bool HasValidTargeter() const = 0;
    virtual bool CanTargetEntity() const = 0;
    // Nobody holds a lock on it and no modifier keeps it from being one.
    virtual bool TargetAvailabilityCondition() const = 0;

    virtual bool TryTargetEntity(IEntity& targeter) = 0;
    virtual void ReleaseTargetedEntity(IEntity& targeter) = 0;
    // For good.
    virtual void DecommissionTarget() = 0;
    virtual void AddLock(const void* owner) = 0;
    virtual void RemoveLock(const void* owner) = 0;

    virtual bool AlwaysTrackAsPrioritisedTarget() const = 0;
    virtual const std::string& NonObjectivePrioritisedTargetContext() const = 0;
    virtual bool AlwaysTargetEntityDirectly() const = 0;

    Listeners<> OnTargetRejectionRequested;
};

}  // namespace match3
