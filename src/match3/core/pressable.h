#pragma once

#include "match3/blockers_views/view_animation.h"
#include "match3/core/conditions.h"
#include "match3/core/entity_module.h"

namespace match3 {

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

}  // namespace match3
