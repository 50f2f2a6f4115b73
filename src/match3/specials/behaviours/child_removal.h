#pragma once

#include "match3/core/entities/extra_proxy.h"
#include "match3/specials/behaviours/behaviour.h"

namespace match3 {

class ReceiveDamageFromRemovedChildEntitiesBehaviourExtraSO : public ExtraProxySO {
public:
    bool destroyRemainingChildrenOnRemoval = false;

    void Describe(engine::Fields& f) override;
};

// Takes a point of health from a blocker whenever one of its child entities has lost all of its own health.
class ReceiveDamageFromRemovedChildEntitiesBehaviourModule : public EntityBehaviourModule {
public:
    ReceiveDamageFromRemovedChildEntitiesBehaviourModule(IEntity& entity,
                                                         const ReceiveDamageFromRemovedChildEntitiesBehaviourExtraSO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;

private:
    void OnChildRemoved(IEntity& child);
    void DestroyChildren(IEntity& entity);

    const ReceiveDamageFromRemovedChildEntitiesBehaviourExtraSO& m_settings;
};

// Lets a container go with the last of its contents.
class RemoveWhenAllChildrenRemovedBehaviourModule : public EntityBehaviourModule {
public:
    using EntityBehaviourModule::EntityBehaviourModule;
    void Initialise() override;

private:
    void AllChildrenRemoved();
};

class EntityGroupDestructionOnAllContentsRemovedBehaviourExtraProxySO : public ExtraProxySO {
public:
    std::vector<std::string> destroyMessages;  // sent to the view of the container that became empty last

    void Describe(engine::Fields& f) override;
};

// Lets the containers of a group go together, when all are empty.
class EntityGroupDestructionOnAllContentsRemovedBehaviourModule : public EntityBehaviourModule {
public:
    EntityGroupDestructionOnAllContentsRemovedBehaviourModule(
        IEntity& entity, const EntityGroupDestructionOnAllContentsRemovedBehaviourExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;

private:
    void OnAllChildrenRemoved();

    const EntityGroupDestructionOnAllContentsRemovedBehaviourExtraProxySO& m_settings;
    bool m_isContentRemoved = false;
};

}  // namespace match3
