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
class IEntityTargetModule : public EntityUpdatingModuleBase, public ICallbackListener<IGridLocation&> {
public:
    IEntityTargetModule(IEntity& entity, const EntityTargetSpecification& specification)
        : EntityUpdatingModuleBase(entity), m_specification(specification) {}

    const std::vector<IEntity*>& Targeters() const { return m_targeters; }
    bool HasValidTargeter() const;
    bool CanTargetEntity() const;
    // Whether the entity can be a target now: nobody holds a lock on it and no modifier keeps it from being one.
    bool TargetAvailabilityCondition() const { return m_targetAvailabilityCondition.CurrentState(); }

    bool TryTargetEntity(IEntity& targeter);
    void ReleaseTargetedEntity(IEntity& targeter);
    // Ends the entity's time as a target, for good.
    void DecommissionTarget();
    void AddLock(const void* owner) { m_locks.Add(owner); }
    void RemoveLock(const void* owner) { m_locks.Remove(owner); }

    // Whether those who aim at the entity's cell look again when other pieces come or go there.
    bool ForceRetargetingOnGridLocationUnitsChanged() const;
    bool AlwaysTrackAsPrioritisedTarget() const;
    const std::string& NonObjectivePrioritisedTargetContext() const;
    bool AlwaysTargetEntityDirectly() const;

    void Initialise() override;
    // Called when the units of the cell have changed under those who aim at it.
    void ReceiveCallback(IGridLocation& location) override;

    Listeners<> OnTargetRejectionRequested;

private:
    bool CanAddAdditionalTargeter() const;

    const EntityTargetSpecification& m_specification;
    std::vector<IEntity*> m_targeters;  // in the order in which they began to aim
    ObservableList<const void*> m_locks{false};
    AndLogicConditionListBase m_targetAvailabilityCondition{true};
    bool m_disabled = false;
};

}  // namespace match3
