#pragma once

#include <string>
#include <vector>

#include "match3/core/basics/callback_list.h"
#include "match3/core/basics/conditions.h"
#include "match3/core/entities/entity_module.h"

namespace match3 {

class IGridLocation;
struct EntityTargetSpecification;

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

    // What aims at its cell looks again when other pieces come or go there.
    virtual bool ForceRetargetingOnGridLocationUnitsChanged() const = 0;
    virtual bool AlwaysTrackAsPrioritisedTarget() const = 0;
    virtual const std::string& NonObjectivePrioritisedTargetContext() const = 0;
    virtual bool AlwaysTargetEntityDirectly() const = 0;

    Listeners<> OnTargetRejectionRequested;
};

class EntityTargetModule : public IEntityTargetModule, public ICallbackListener<IGridLocation&> {
public:
    EntityTargetModule(IEntity& entity, const EntityTargetSpecification& specification)
        : IEntityTargetModule(entity), m_specification(specification) {}

    const std::vector<IEntity*>& Targeters() const override { return m_targeters; }
    bool HasValidTargeter() const override;
    bool CanTargetEntity() const override;
    bool TargetAvailabilityCondition() const override { return m_targetAvailabilityCondition.CurrentState(); }

    bool TryTargetEntity(IEntity& targeter) override;
    void ReleaseTargetedEntity(IEntity& targeter) override;
    void DecommissionTarget() override;
    void AddLock(const void* owner) override { m_locks.Add(owner); }
    void RemoveLock(const void* owner) override { m_locks.Remove(owner); }

    bool ForceRetargetingOnGridLocationUnitsChanged() const override;
    bool AlwaysTrackAsPrioritisedTarget() const override;
    const std::string& NonObjectivePrioritisedTargetContext() const override;
    bool AlwaysTargetEntityDirectly() const override;

    void Initialise() override;
    // Called when the units of the cell have changed under those who aim at it.
    void ReceiveCallback(IGridLocation& location) override;

private:
    bool CanAddAdditionalTargeter() const;

    const EntityTargetSpecification& m_specification;
    std::vector<IEntity*> m_targeters;  // in the order in which they began to aim
    ObservableList<const void*> m_locks{false};
    AndLogicConditionListBase m_targetAvailabilityCondition{true};
    bool m_disabled = false;
};

}  // namespace match3
