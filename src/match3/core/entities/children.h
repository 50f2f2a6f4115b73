#pragma once

#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/entities/entity_module.h"

namespace match3 {

class EVDAnimation;
class IEntityHealth;
struct EntityChildrenSpecification;

// The entities that belong to another one: the contents of a container, the parts of a large blocker.
class IChildrenModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    // In the order of their adding; they stay listed when they have gone.
    virtual const std::vector<IEntity*>& ChildEntities() const = 0;
    // Takes in one that was made during play. Its going is not shown.
    virtual void Adopt(IEntity& child) = 0;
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

// Besides keeping the children it shows, on the parent and on them, that one has gone.
class ChildrenModule : public IChildrenModule {
public:
    ChildrenModule(IEntity& parent, const EntityChildrenSpecification& specification);

    // Each child once; the offsets are from the parent.
    void Add(IEntity& child, NumberVector2 positionOffset, int additionalOrderOffset);

    const std::vector<IEntity*>& ChildEntities() const override { return m_childEntities; }
    void Adopt(IEntity& child) override;
    bool HasChild(const IEntity& entity) const override;
    bool HasAnyValidChildren() const override;
    NumberVector2 GetChildPositionOffset(const IEntity& child) const override;
    int GetChildAdditionalOrderOffset(const IEntity& child) const override;
    bool AreChildrenAttachedToParentEntityViewNodes() const override;
    void OnChildrenAttached() override { OnAllChildrenAttached.Raise(); }

    void Initialise() override;
    void Update() override;

private:
    struct Child {
        NumberVector2 positionOffset{};
        int additionalOrderOffset = 0;
        Maybe<EVDAnimation> transition;  // shows that a sibling has gone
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
