#pragma once

#include <vector>

#include "match3/core/entity_module.h"

namespace match3 {

// The entities that belong to another one: the contents of a container, the parts of a large blocker.
class IChildrenModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    // In the order of their adding; they stay listed when they have gone.
    virtual const std::vector<IEntity*>& ChildEntities() const = 0;
    virtual bool HasChild(const IEntity& entity) const = 0;
    virtual bool HasAnyValidChildren() const = 0;

    // From the parent; zero for a stranger.
    virtual NumberVector2 GetChildPositionOffset(const IEntity& child) const = 0;
    virtual int GetChildAdditionalOrderOffset(const IEntity& child) const = 0;
    // Their views hang from nodes of the parent's view, and they are not placed on the board.
    virtual bool AreChildrenAttachedToParentEntityViewNodes() const = 0;

    // Told by the factory when it has put them on the board.
    virtual void OnChildrenAttached() = 0;

    Listeners<> OnAllChildrenAttached;
    Listeners<IEntity&> OnChildEntityRemovedEvent;
    Listeners<> OnAllChildrenRemoved;
};

}  // namespace match3
