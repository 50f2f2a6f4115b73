#pragma once

#include "match3/specials/behaviours/travelling.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

class DamageableSpecification;
class EntityData;
class IEntityHealth;

class AreaBombBlockerBehaviourExtraProxySO : public ExtraProxySO {
public:
    EVDAnimationSpecification inactiveAnimation;
    EntityViewAnimation activatingAnimation;
    std::string travellingEntityType;
    engine::Shared<const DamageableSpecification> damageFilterSpecification;  // says what damages the blocker while it is open

    void Describe(engine::Fields& f) override;
};

// The settings of the piece that travels along the chain. Animations that have a version for each way end with the suffix of that way.
class AreaBombBlockerTravellingEntityBehaviourExtraProxySO : public TravellingBehaviourExtra {
public:
    EntityViewAnimation travelStartRotationAnimation;
    EntityViewAnimation travelStartStraightAnimation;
    EVDAnimationSpecification landingAnimation;
    EVDAnimationSpecification damageAnimation;
    EntityViewAnimation idleAnimation;
    EVDAnimationSpecification collectAnimation;
    std::string leftToRightAnimationSuffix;
    std::string rightToLeftAnimationSuffix;
    std::string shadowLTRKey, shadowRTLKey, shadowLeftKey, shadowRightKey;

    void Describe(engine::Fields& f) override;
};

// The piece that sits on the open blocker of a chain, jumps to the next one, and is collected at the end.
class AreaBombBlockerTravellingEntityBehaviourModule : public TravellingBehaviourModule {
public:
    AreaBombBlockerTravellingEntityBehaviourModule(IEntity& entity, const AreaBombBlockerTravellingEntityBehaviourExtraProxySO& settings)
        : TravellingBehaviourModule(entity, settings), m_settings(settings) {}

    void StartTravel(IEntity& target);
    void Collect();
    void OnBaseHealthModified();
    Listeners<IEntity&> OnTravelCompleted;

    void Initialise() override;
    void Update() override;

protected:
    void OnLandingTriggered() override;
    void HitTarget() override;

private:
    // Turns the piece towards its way, and chooses its shadow's animation, too.
    EntityViewAnimation GetDirectionalTravelStartAnimation(bool turnLeft);
    const std::string& SuffixFor(bool left) const {
        return left ? m_settings.rightToLeftAnimationSuffix : m_settings.leftToRightAnimationSuffix;
    }
    EntityViewAnimation FacingAnimation(const EVDAnimationSpecification& specification) const;
    // Steps the driver's animation; false when there is none, or it is over.
    bool Advance(Maybe<EVDAnimation> driver);

    const AreaBombBlockerTravellingEntityBehaviourExtraProxySO& m_settings;
    Maybe<EVDAnimation> m_landingAnimationViewDriver;
    Maybe<EVDAnimation> m_collectionAnimationViewDriver;
    Maybe<EVDAnimation> m_damageAnimationViewDriver;
    bool m_currentlyFacingLeft = true;
    bool m_travelling = false;  // set from the flight's start until the landing animation is over
    bool m_landingAnimationStarted = false;
    bool m_playingDamageAnimation = false;
    bool m_collecting = false;
    std::string m_shadowAnimationKey;
};

// One blocker of a chain. Only the first is open to damage; each opens when the travelling piece has reached it.
class AreaBombBlockerBehaviourModule : public EntityBehaviourModule {
public:
    AreaBombBlockerBehaviourModule(IEntity& entity, const AreaBombBlockerBehaviourExtraProxySO& settings, const EntityData* entityData);

    int TargetingOrder() const { return m_order; }

    void NotifyGridPopulated() override;
    void Update() override;

private:
    bool IsFirstOfGroup() const;
    void Activate();
    void InstantiateTravellingEntity();
    void LocateNextTarget(IEntity& entity);
    void OnStartActivating();
    void OnTravellingEntityFinishedTravelling(IEntity& travellingEntity);
    void OnHealthModified(const std::vector<IEntityHealth*>& healths);
    void TriggerInvalidTap();
    Maybe<AreaBombBlockerTravellingEntityBehaviourModule> Traveller() const;

    const AreaBombBlockerBehaviourExtraProxySO& m_settings;
    int m_order;
    bool m_shouldInstantiateTravellingEntity = false;
    bool m_activating = false;
    Maybe<EVDAnimation> m_inactiveAnimationViewDriver;
    Maybe<IEntity> m_travellingEntity;
};

}  // namespace match3
