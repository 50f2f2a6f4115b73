#pragma once

#include "match3/core/entities/extra_proxy.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_specification.h"

namespace match3 {

class EVDAnimation;
class IEntityHealth;
class ILinkedEntityGroup;

class ChildrenBasedLinkedEntityHitBehaviourExtraProxySO : public ExtraProxySO {
public:
    // What counts as the removal of a child.
    enum class ChildRemovalMode { ChildRemovalEvent, ChildHealthDepleted };

    EVDAnimationSpecification animationSpecification;
    EntityViewAnimation remainingEntitiesUponRemovalAnimation;
    EntityViewAnimation idleAnimationOverride;
    EVDAnimationSpecification childrenAnimationSpecification;
    // One of these animations, by chance, is played on the other children when a child is removed.
    std::vector<EntityViewAnimation> remainingChildrenUponRemovalAnimations;
    ChildRemovalMode childRemovalAnimationMode = ChildRemovalMode::ChildRemovalEvent;
    EntityViewAnimation childrenIdleAnimationOverride;
    std::vector<EntityViewAnimation> randomlyAssignedChildIdleAnimations;
    Number delayBetweenRandomChildIdleAnimations = 0;  // seconds
    bool ignoreNonAdjacentSubgroups = false;

    void Describe(engine::Fields& f) override;
};

// Lets the containers of a group shake together when the contents of one are hit or tapped. Now and then some of the contents move by
// themselves.
class ChildrenBasedLinkedEntityHitBehaviourModule : public EntityBehaviourModule {
public:
    ChildrenBasedLinkedEntityHitBehaviourModule(IEntity& entity, const ChildrenBasedLinkedEntityHitBehaviourExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;
    void Update() override;

private:
    enum class AnimationType { InvalidTap, RemainingEntitiesUponRemovalAnimation, RemainingChildrenUponRemovalAnimations };

    // The animation that the container or one of its children shows; its idle animation follows.
    struct Shown {
        Maybe<EVDAnimation> driver;
        bool isIdle = false;
    };

    void OnChildEntityRemoved(IEntity& child);
    void OnInvalidTap();
    // Starts an animation on all members of the group and all their children.
    void TriggerAnimation(AnimationType selfAnimationType, AnimationType childrenAnimationType);
    void Play(AnimationType selfAnimationType, AnimationType childrenAnimationType);
    EntityViewAnimation GetAnimation(AnimationType type) const;
    void Apply(Shown& shown, const EntityViewAnimation& animation, bool isIdle) const;
    // Steps the animation that is shown. Returns false when it is over and the idle animation has taken its place.
    bool Advance(Shown& shown, const EntityViewAnimation& idle) const;

    Maybe<ILinkedEntityGroup> Group();
    std::vector<ChildrenBasedLinkedEntityHitBehaviourModule*> Members();
    void UpdateRandomIdle();
    void StartRandomIdle();

    const ChildrenBasedLinkedEntityHitBehaviourExtraProxySO& m_settings;
    Shown m_self{{}, true};
    std::vector<Shown> m_children;
    Number m_timeSinceRandomIdle = 0;  // seconds
    Maybe<ILinkedEntityGroup> m_group;
};

class HealthBasedLinkedEntityHitBehaviourExtraProxySO : public ExtraProxySO {
public:
    EVDAnimationSpecification animationSpecification;
    EntityViewAnimation indirectHitLinkedEntityAnimation;
    // The animations by the health that is left; each list begins with a health of 1.
    std::vector<EntityViewAnimation> directHitLinkedEntityAnimations;
    std::vector<EntityViewAnimation> healthIdleAnimations;

    void Describe(engine::Fields& f) override;
};

// Lets the other blockers of a group wince when one is hit.
class HealthBasedLinkedEntityHitBehaviourModule : public EntityBehaviourModule {
public:
    HealthBasedLinkedEntityHitBehaviourModule(IEntity& entity, const HealthBasedLinkedEntityHitBehaviourExtraProxySO& settings)
        : EntityBehaviourModule(entity), m_settings(settings) {}

    void Initialise() override;
    void Update() override;

private:
    void OnHealthModified(const std::vector<IEntityHealth*>& healths);
    void OnInvalidTap();
    void PlayHitAnimation();
    // Plays an animation. The idle animation of the present health follows.
    void Play(const EntityViewAnimation& animation);

    const HealthBasedLinkedEntityHitBehaviourExtraProxySO& m_settings;
    Maybe<EVDAnimation> m_animationViewDriver;
    bool m_isHealthModifiedThisFrame = false;
};

}  // namespace match3
