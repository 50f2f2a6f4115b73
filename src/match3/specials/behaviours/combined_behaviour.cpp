/*
 * Lets one entity run several behaviours through its single behaviour slot. The parts are named in
 * the settings, made through the same registry as other behaviours when the entity is first
 * attached, and then driven in the order of the settings.
 */
#include "match3/specials/behaviours/combined_behaviour.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/grid/grid.h"

namespace match3 {

static const engine::Registered<CombinedBehaviourExtraSO> s_combinedBehaviourExtra;

void BehaviourModuleSpecification::Describe(engine::Fields& f) { f("BehaviourModule", behaviourModule)("ExtraProxy", extraProxy); }

void CombinedBehaviourExtraSO::Describe(engine::Fields& f) { f("BehaviourModules", behaviours); }

CombinedBehaviourModule::CombinedBehaviourModule(IEntity& entity, const CombinedBehaviourExtraSO& settings, const EntityData* instanceData)
    : EntityBehaviourModule(entity), m_settings(settings), m_instanceData(instanceData) {
    // Making the parts has to wait for this event, because the registry is reached through the
    // entity's grid.
    entity.OnEntityAttachedEvent.Add(this, &CombinedBehaviourModule::SetupBehaviourModules);
}

void CombinedBehaviourModule::SetupBehaviourModules(IEntity& entity) {
    // the modules are made once; a swap takes the entity off the board and attaches it again
    entity.OnEntityAttachedEvent.Remove(this, &CombinedBehaviourModule::SetupBehaviourModules);
    const EntityBehaviourRegistry& registry = entity.Grid()->EntityFactory().EntityBehaviourRegistry();
    for (const BehaviourModuleSpecification& behaviour : m_settings.behaviours) {
        Maybe<IEntityBehaviourModule> module;
        registry.TryInvokeBehaviourAction(behaviour.behaviourModule, entity, behaviour.extraProxy.get(), m_instanceData, module);
        // An unknown name, or a factory that makes nothing, leaves the module empty, and that part
        // is left out.
        if (module) m_behaviourModules.push_back(module.Get());
    }
    // A separate loop, so that a part can already find its siblings through TryGetBehaviourModule
    // in its Initialise.
    for (IEntityBehaviourModule* module : m_behaviourModules) module->Initialise();
}

void CombinedBehaviourModule::NotifyGridPopulated() {
    for (IEntityBehaviourModule* module : m_behaviourModules) module->NotifyGridPopulated();
}

void CombinedBehaviourModule::Update() {
    for (IEntityBehaviourModule* module : m_behaviourModules) module->Update();
}

}  // namespace match3
