#pragma once

#include "match3/core/basics/conditions.h"
#include "match3/core/entities/entity_module.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

class EVDAnimation;
class IMoveOption;
struct EntityPressableSpecification;
struct EVDAnimationSpecification;

struct PressResult {
    bool responded = false;
    bool shouldConsumeMove = false;

    void Combine(PressResult other) {
        responded |= other.responded;
        shouldConsumeMove |= other.shouldConsumeMove;
    }
};

// Lets the player press an entity; one that cannot be pressed now shows that it was tapped.
class IEntityPressableModule : public EntityUpdatingModuleBase {
public:
    using EntityUpdatingModuleBase::EntityUpdatingModuleBase;

    virtual EntityConditionBase& PressableCondition() = 0;
    bool Ready() { return PressableCondition().CurrentState(); }
    // For good, by the player or by damage.
    virtual bool IsPressed() const = 0;
    virtual void SetPressShouldConsumeMove(bool value) = 0;

    virtual PressResult TryPress() = 0;
    // When the finger comes down.
    virtual PressResult TryPressDown() = 0;

    // None when the type has no such settings.
    virtual const EVDAnimationSpecification* GetAnimationSpecification() const = 0;
    virtual void PlayInvalidTapAnimation(std::optional<EntityViewAnimation> animationOverride) = 0;
    virtual void DisableInvalidTapAnimation() = 0;

    Listeners<IEntity&> OnPressed;
    Listeners<> OnInvalidTapTriggeredEvent;
};

class EntityPressableModule : public IEntityPressableModule {
public:
    // The settings are for the feedback only and may be absent. It can be pressed while the entity has a receiver of the
    // rule's name that no modifier is applied to; without a rule never.
    EntityPressableModule(IEntity& entity, const EntityPressableSpecification* specification, const std::string& ruleName);

    EntityConditionBase& PressableCondition() override { return m_pressableCondition; }
    bool IsPressed() const override { return m_isPressed; }
    void SetPressShouldConsumeMove(bool value) override { m_pressShouldConsumeMove = value; }

    PressResult TryPress() override;
    PressResult TryPressDown() override;

    const EVDAnimationSpecification* GetAnimationSpecification() const override;
    void PlayInvalidTapAnimation(std::optional<EntityViewAnimation> animationOverride) override;
    void DisableInvalidTapAnimation() override { m_invalidTapAnimationDisabled = true; }

    void Initialise() override;
    void Update() override;
    void OnAttachedToGrid() override;
    void OnDetachedFromGrid() override;

private:
    void GiveFeedback();
    void PlayInvalidTapAnimations();
    void SendPressMessages();
    EntityViewAnimation ChooseInvalidTapAnimation() const;
    bool IsCovered() const;

    const EntityPressableSpecification* m_specification;
    AndLogicConditionListBase m_pressableCondition{true};
    bool m_isPressed = false;
    bool m_pressShouldConsumeMove = false;
    IMoveOption& m_moveOption;
    Maybe<EVDAnimation> m_animationViewDriver;
    Number m_animationProgress = 0;  // seconds
    bool m_invalidTapAnimationDisabled = false;
};

}  // namespace match3
