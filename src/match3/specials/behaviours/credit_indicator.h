#pragma once

#include "match3/core/entities/extra_proxy.h"
#include "match3/dynamics/damage/credit_indicators.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

class CreditIndicatorBehaviourExtraProxySO : public ExtraProxySO {
public:
    NumberVector2 initialSpeed{};  // cells a second
    NumberVector2 acceleration{};
    Number holdTime = 0;            // seconds into the animation at which the indicator waits while it is held
    EntityViewAnimation animation;  // the indicator ends with this animation
    std::string layer;

    void Describe(engine::Fields& f) override;
};

// The "+3" that rises from a piece.
class CreditIndicatorBehaviourModule : public EntityBehaviourModule, public ICreditIndicator {
public:
    CreditIndicatorBehaviourModule(IEntity& entity, const CreditIndicatorBehaviourExtraProxySO& settings);

    void SetCreditTaker(IEntityCreditTakerSingleCount& taker) override { m_creditTaker = taker; }
    void SetHold(bool hold) override { m_hold = hold; }

    void Initialise() override;
    void Update() override;

private:
    void UpdateText();

    const CreditIndicatorBehaviourExtraProxySO& m_settings;
    EVDText m_textViewDriver;
    EntityViewAnimationInstance m_animation;
    EVDAnimation m_animationViewDriver;
    EVDLayer m_layerViewDriver;
    Maybe<IEntityCreditTakerSingleCount> m_creditTaker;
    Number m_time = 0;  // seconds that it has played
    NumberVector2 m_speed;
    bool m_hold = false;
};

}  // namespace match3
