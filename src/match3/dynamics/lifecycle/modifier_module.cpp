/*
 * Keeps the modifiers that an entity gives and, for each key it receives, the list of those
 * applied to it. Applying goes from the giver's module to the other entity's module, which files
 * the modifier under the receiver with the same key.
 */
#include "match3/dynamics/lifecycle/modifier_module.h"

#include "match3/core/entities/entity.h"
#include "match3/dynamics/movement/dynamics_specification.h"

namespace match3 {

EntityModifierModule::EntityModifierModule(IEntity& entity, const EntityModifierSpecification& specification)
    : IEntityModifierModule(entity) {
    // Neither list grows after the constructor, so the addresses of modifiers handed to other
    // modules stay valid.
    m_modifiers.reserve(specification.modifiers.size());
    for (const std::string& key : specification.modifiers) m_modifiers.emplace_back(*this, key);
    m_receivers.reserve(specification.receivers.size());
    for (const std::string& key : specification.receivers) {
        // A key listed twice makes one receiver, as a lookup would never reach the second.
        if (!FindReceiver(key)) m_receivers.push_back({key});
    }
}

bool EntityModifierModule::TryApplyModifiersToEntity(IEntity& entity) {
    // True means that there was something to offer and a module to take it. Whether a receiver had
    // the key is not reported.
    if (m_modifiers.empty() || !entity.Modifier()) return false;
    for (EntityModifier& modifier : m_modifiers) entity.Modifier()->TryAddModifier(modifier);
    return true;
}

bool EntityModifierModule::TryRemoveModifiersFromEntity(IEntity& entity) {
    if (m_modifiers.empty() || !entity.Modifier()) return false;
    for (EntityModifier& modifier : m_modifiers) entity.Modifier()->TryRemoveModifier(modifier);
    return true;
}

bool EntityModifierModule::TryAddModifier(IEntityModifier& modifier) {
    const Maybe<Receiver> receiver = FindReceiver(modifier.Key());
    if (receiver) receiver->modifiers.Add(&modifier);
    return static_cast<bool>(receiver);
}

bool EntityModifierModule::TryRemoveModifier(IEntityModifier& modifier) {
    const Maybe<Receiver> receiver = FindReceiver(modifier.Key());
    if (receiver) receiver->modifiers.Remove(&modifier);
    // The answer tells only whether the key is received, not whether this modifier was in the
    // list.
    return static_cast<bool>(receiver);
}

Maybe<ObservableBool> EntityModifierModule::TryGetObservableBoolForModifierType(std::string_view key) {
    const Maybe<Receiver> receiver = FindReceiver(key);
    return receiver ? Maybe<ObservableBool>(receiver->modifiers.Any) : Maybe<ObservableBool>();
}

Maybe<EntityModifierModule::Receiver> EntityModifierModule::FindReceiver(std::string_view key) {
    for (Receiver& receiver : m_receivers) {
        if (receiver.key == key) return receiver;
    }
    return {};
}

}  // namespace match3
