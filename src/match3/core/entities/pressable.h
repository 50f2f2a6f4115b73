#pragma once

#include "match3/core/basics/conditions.h"
#include "match3/core/entities/entity_module.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

class EVDAnimation;
class IDebugDrawer;
class PressMoveOption;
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
    // The settings are for the feedback only and may be absent. The entity can be pressed while it has a receiver of the rule's name that
    // no modifier is applied to; without a rule never.
    IEntityPressableModule(IEntity& entity, const EntityPressableSpecification* specification, const std::string& ruleName);

    EntityConditionBase& PressableCondition() { return m_pressableCondition; }
    bool Ready() { return PressableCondition().CurrentState(); }
    // Whether the entity was pressed, for good, by the player or by damage.
    bool IsPressed() const { return m_isPressed; }
    void SetPressShouldConsumeMove(bool value) { m_pressShouldConsumeMove = value; }

    PressResult TryPress();
    // Called when the finger comes down.
    PressResult TryPressDown();
    // Answers a tap that presses nothing, such as one with a boost that can't be used here.
    void GiveFeedback();

    // How a tap without effect is shown; none when the type has no such settings.
    const EVDAnimationSpecification* GetAnimationSpecification() const;
    void PlayInvalidTapAnimation(std::optional<EntityViewAnimation> animationOverride);
    void DisableInvalidTapAnimation() { m_invalidTapAnimationDisabled = true; }

    void Initialise() override;
    void Update() override;
    void OnAttachedToGrid() override;
    void OnDetachedFromGrid() override;
    // Marks the move that pressing would be.
    void DebugDraw(IDebugDrawer& drawer);

    Listeners<IEntity&> OnPressed;
    Listeners<> OnInvalidTapTriggeredEvent;

private:
    void PlayInvalidTapAnimations();
    void SendPressMessages();
    EntityViewAnimation ChooseInvalidTapAnimation() const;
    bool IsCovered() const;

    const EntityPressableSpecification* m_specification;
    AndLogicConditionListBase m_pressableCondition{true};
    bool m_isPressed = false;
    bool m_pressShouldConsumeMove = false;
    PressMoveOption& m_moveOption;
    Maybe<EVDAnimation> m_animationViewDriver;
    bool m_invalidTapAnimationDisabled = false;
};

}  // namespace match3
