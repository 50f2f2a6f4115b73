#pragma once

#include <span>
#include <string>
#include <string_view>

#include "match3/core/basics/conditions.h"
#include "match3/core/entities/entity_module.h"

namespace match3 {

class IEntityModifierModule;

// An influence that one entity has on those that share its cell, named by a key.
class IEntityModifier {
public:
    virtual ~IEntityModifier() = default;
    virtual IEntityModifierModule& Module() const = 0;
    virtual const std::string& Key() const = 0;
};

// Gives modifiers to the entities in its cell and receives theirs. So a cover could keep a piece from matching, if the piece's type
// receives the key and names it where it matches. No cover does so yet; only the mark of blocked growth gives a modifier, "Target".
class IEntityModifierModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    virtual bool HasModifiers() const = 0;
    virtual bool HasReceivers() const = 0;
    virtual bool TryApplyModifiersToEntity(IEntity& entity) = 0;
    virtual bool TryRemoveModifiersFromEntity(IEntity& entity) = 0;
    virtual bool TryAddModifier(IEntityModifier& modifier) = 0;
    virtual bool TryRemoveModifier(IEntityModifier& modifier) = 0;

    // Whether a modifier of that key is applied, as a value to listen to; none when the entity does not receive such modifiers.
    virtual Maybe<ObservableBool> TryGetObservableBoolForModifierType(std::string_view key) = 0;
};

// Adds to the list, for each key that the entity receives, that no such modifier is applied; warns of keys that it does
// not receive. Without a modifier module nothing is added. Answers how many were.
int AddInhibitingModifiers(ConditionListBase& to, IEntity& entity, std::span<const std::string> keys);

}  // namespace match3
