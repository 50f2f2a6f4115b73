#pragma once

#include <optional>

#include "match3/core/entities/extra_proxy.h"
#include "match3/core/entities/movement_curves.h"
#include "match3/dynamics/damage/damage.h"
#include "match3/specials/behaviours/behaviour.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

struct TravelSettings;

// Settings for what a flight does to the piece's picture: it moves, turns and scales it, and keeps its drawing order.
class TravellingBehaviourExtra : public ExtraProxySO {
public:
    EVDVector3Specification positionViewDriver;
    EVDFloatSpecification angleViewDriver;
    EVDVector3Specification scaleViewDriver;
    EVDIntSpecification orderViewDriver{{.priority = -1}};  // keeps the drawing order with which the piece set off

    void Describe(engine::Fields& f) override;
};

// Flies its entity over the board to another one, follows that when it moves, and hits it on arrival. The entity isn't
// attached to the board meanwhile.
class TravellingBehaviourModule : public EntityBehaviourModule, public IEntityDamageSource {
public:
    // Who deals the damage on landing. Indirect damage is dealt by whoever the piece carries.
    enum class DamageOnLandingType { None, Direct, Indirect };

    struct Flight {
        Maybe<const TravelSettings> settings;
        Maybe<IEntity> targetedEntity;
        DamageOnLandingType damageOnLanding = DamageOnLandingType::None;
        bool targetEntityCentre = false;  // whether it flies to the middle of a larger entity, and not to its first cell
        bool sendSpawnMessages = false;
        bool destroyOnLanding = false;
        NumberVector2 spawnOffset{};  // the piece first moves away by this offset, and then flies to its target
        Maybe<EntityDamageBase> spawningEntityDamage;
        Maybe<EntityViewAnimationInstance> animation;
    };

    TravellingBehaviourModule(IEntity& entity, const TravellingBehaviourExtra& settings);

    void SetupTravel(const Flight& flight);
    void Update() override;

    IEntity& Entity() const override { return EntityBehaviourModule::Entity(); }
    Maybe<IEntityCreditTaker> DamageCreditTaker() const override { return {}; }

protected:
    // Looks for another target and sets it; false when there is none.
    virtual bool TryRedirect() { return false; }
    // Called near the target, in every frame.
    virtual void OnLandingTriggered();
    virtual void HitTarget();

    Maybe<IEntity> TargetedEntity() const { return m_targetedEntity; }
    void SetTargetedEntity(Maybe<IEntity> target);
    EntityDamageBase& GetDamage();

    // Ends the entity when its last animation is over; also without a flight.
    void DestroyEntity(const TravelSettings& settings);
    // Ends the flight. The entity stays where it is, for a later one.
    void StopTravelling();
    EVDVector3& ScaleViewDriver() { return m_scaleViewDriver; }

private:
    std::optional<NumberVector2> TryGetTargetPosition() const;
    void OnTargetDisabled();
    void AddViewDrivers();
    void PlayAnimation(float priority, EntityViewAnimationInstance& instance);

    // Plans the way anew; a turning flight keeps its direction at first.
    void Retarget(bool useRetargetingVelocity);
    void PlanPath();
    bool IsOutsideGrid(const BezierCurveData& curve) const;
    bool FindsTarget();

    void UpdateLaunch();
    void UpdateTravel();
    Number CalculateSpeed() const;
    struct Step {
        Number progress;
        NumberVector2 position;
    };
    Step WalkPath(Number distance);
    NumberVector2 FlyTurn(Number distance);
    void MoveTo(NumberVector2 position);
    void Tilt();
    void UpdateHeightAndScale();

    Flight m_flight;
    Maybe<IEntity> m_targetedEntity;
    bool m_shouldUpdate = false;
    bool m_hitTarget = false;
    bool m_isDestroying = false;
    bool m_isLanding = false;
    bool m_landingMessagesSent = false;

    BezierCurveData m_curve;
    Number m_curveSearchStep = 0;
    Number m_travelProgress = 0;  // along the curve, 0 to 1
    Number m_currentSpeed = 0;
    NumberVector2 m_movementDirection{};

    bool m_isInSpawnOffsetCeremony = false;  // the piece still moves away by its first offset
    NumberVector2 m_spawnPosition{};
    NumberVector2 m_spawnOffset{};
    Number m_spawnOffsetCeremonyTimer = 0;

    bool m_wasEverRetargeted = false;  // whether the piece had to turn in flight, as its target had changed or moved
    Number m_retargetingCooldown = 0;  // seconds for which the piece still turns towards its new way
    NumberVector2 m_retargetingPosition{};
    NumberVector2 m_retargetingDirection{};

    Number m_currentTiltAngle = 0;
    Number m_currentHeight = 0;
    Number m_heightAndScaleProgress = 0;

    Maybe<EntityViewAnimationInstance> m_animation;
    Maybe<EVDAnimation> m_animationViewDriver;
    EVDVector3 m_positionViewDriver;
    EVDFloat m_angleViewDriver;
    EVDVector3 m_scaleViewDriver;
    EVDInt m_orderViewDriver;
};

}  // namespace match3
