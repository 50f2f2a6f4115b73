#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"
#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_module.h"

namespace match3 {

class EntityData;
class ExtraProxySO;

// What is peculiar to a type of entity: containers, generators, covers. An entity has at most one, which may combine
// several.
class IEntityBehaviourModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;
    // The behaviours that a combined one is made of, in order.
    virtual std::span<IEntityBehaviourModule* const> BehaviourModules() const { return {}; }
};

// Base of the behaviours. Their constructors keep their settings and reach for nothing else of the entity; the other
// modules are there in `Initialise`, the board in `NotifyGridPopulated`.
class EntityBehaviourModule : public IEntityBehaviourModule {
public:
    using IEntityBehaviourModule::IEntityBehaviourModule;
};

// A behaviour that puts new tokens on the board.
class IGeneratorBehaviour {
public:
    virtual ~IGeneratorBehaviour() = default;
    virtual bool Active() const = 0;
};

// The entity's behaviour when it is a T, or the first part of it that is one.
template <class T>
Maybe<T> TryGetBehaviourModule(const IEntity& entity) {
    IEntityBehaviourModule* const behaviour = entity.Behaviour().Get();
    if (!behaviour) return {};
    if (T* found = dynamic_cast<T*>(behaviour)) return found;
    for (IEntityBehaviourModule* part : behaviour->BehaviourModules()) {
        if (T* found = dynamic_cast<T*>(part)) return found;
    }
    return {};
}

// Makes behaviours by the names that entity types know them by.
class EntityBehaviourRegistry {
public:
    // Makes a behaviour of the entity, the type's extra settings and the level's data about this entity, either of which may be absent. It
    // may make nothing.
    using Factory = std::function<Maybe<IEntityBehaviourModule>(IEntity&, const ExtraProxySO*, const EntityData*)>;

    // Sets the factory for a name, in place of an earlier one.
    void RegisterBehaviour(std::string_view behaviourType, Factory factory) { m_behaviourActions.Set(behaviourType, std::move(factory)); }
    // Makes the behaviour of that name; false for an unknown one.
    bool TryInvokeBehaviourAction(std::string_view behaviourType, IEntity& entity, const ExtraProxySO* extra, const EntityData* entityData,
                                  Maybe<IEntityBehaviourModule>& module) const {
        const Factory* const factory = m_behaviourActions.Find(behaviourType);
        module = factory && *factory ? (*factory)(entity, extra, entityData) : Maybe<IEntityBehaviourModule>();
        return factory;
    }

private:
    engine::OrderedMap<std::string, Factory> m_behaviourActions;
};

}  // namespace match3
