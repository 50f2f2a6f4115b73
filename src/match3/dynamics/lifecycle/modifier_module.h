#pragma once

#include <vector>

#include "match3/dynamics/lifecycle/modifiers.h"

namespace match3 {

struct EntityModifierSpecification;

class EntityModifier : public IEntityModifier {
public:
    EntityModifier(IEntityModifierModule& module, const std::string& key) : m_module(module), m_key(key) {}

    IEntityModifierModule& Module() const override { return m_module; }
    const std::string& Key() const override { return m_key; }

private:
    IEntityModifierModule& m_module;
    const std::string& m_key;
};

class EntityModifierModule : public IEntityModifierModule {
public:
    // The settings must live as long as the match.
    EntityModifierModule(IEntity& entity, const EntityModifierSpecification& specification);

    bool HasModifiers() const override { return !m_modifiers.empty(); }
    bool HasReceivers() const override { return !m_receivers.empty(); }
    bool TryApplyModifiersToEntity(IEntity& entity) override;
    bool TryRemoveModifiersFromEntity(IEntity& entity) override;
    // Applies a modifier; one that is applied already counts once.
    bool TryAddModifier(IEntityModifier& modifier) override;
    bool TryRemoveModifier(IEntityModifier& modifier) override;
    Maybe<ObservableBool> TryGetObservableBoolForModifierType(std::string_view key) override;

private:
    struct Receiver {
        const std::string& key;
        ObservableList<IEntityModifier*> modifiers{true};
    };

    Maybe<Receiver> FindReceiver(std::string_view key);

    // The two lists are complete from the start, so that others can refer to their items.
    std::vector<EntityModifier> m_modifiers;
    std::vector<Receiver> m_receivers;
};

}  // namespace match3
