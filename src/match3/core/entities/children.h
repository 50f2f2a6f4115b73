#pragma once

#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/entities/entity_module.h"

namespace match3 {

class EVDAnimation;
class IEntityHealth;
struct EntityChildrenSpecification;

// The entities that belong to another one: the contents of a container, the parts of a large blocker. Besides keeping them
// it shows, on the parent and on them, that one has gone.
class IChildrenModule : public EntityUpdatingModuleBase {
public:
    IChildrenModule(IEntity& parent, const EntityChildrenSpecification& specification);

    // Adds each child once; the offsets are from the parent.
    void Add(IEntity& child, NumberVector2 positionOffset, int additionalOrderOffset);
    // The children in the order of their adding; they stay listed when they have gone.
    const std::vector<IEntity*>& ChildEntities() const { return m_childEntities; }
    // Takes in a child that was made during play. Its going is not shown.
    void Adopt(IEntity& child);
    bool HasChild(const IEntity& entity) const;
    bool HasAnyValidChildren() const;

    // Where a child is, from the parent; zero for a stranger.
    NumberVector2 GetChildPositionOffset(const IEntity& child) const;
    int GetChildAdditionalOrderOffset(const IEntity& child) const;
    // Whether the children's views hang from nodes of the parent's view, so that they are not placed on the board.
    bool AreChildrenAttachedToParentEntityViewNodes() const;

    // Called by the factory when it has put the children on the board.
    void OnChildrenAttached() { OnAllChildrenAttached.Raise(); }

    void Initialise() override;
    void Update() override;

    Listeners<> OnAllChildrenAttached;
    Listeners<IEntity&> OnChildEntityRemovedEvent;
    Listeners<> OnAllChildrenRemoved;

private:
    struct Child {
        NumberVector2 positionOffset{};
        int additionalOrderOffset = 0;
        Maybe<EVDAnimation> transition;  // the child's animation that shows that a sibling has gone
        Number transitionProgress = 0;   // seconds
    };

    void OnParentAttached(IEntity& parent);
    void OnHealthModified(const std::vector<IEntityHealth*>& healths);
    void OnChildDetached(IEntity& child);
    void ShowChildRemovedOnParent();
    void ShowChildRemovedOnChildren();
    void ShowAllChildrenRemoved();
    bool AdvanceTransitions();

    const EntityChildrenSpecification& m_specification;
    std::vector<IEntity*> m_childEntities;
    engine::OrderedMap<const IEntity*, Child> m_children;
    Maybe<EVDAnimation> m_anyChildrenRemovedAnimationViewDriver;
    Maybe<EVDAnimation> m_allChildrenRemovedAnimationViewDriver;
};

}  // namespace match3
