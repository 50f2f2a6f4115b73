#pragma once

#include "match3/dynamics/movement/travel.h"

namespace engine {
class Curve;
}

namespace match3 {

// The flight of a new entity to its cell. Until it arrives nothing can hurt it, if whoever made it locked its damage
// with the delegate.
class EntityTravelSpawnLifecycleDelegateBase : public EntityTravelLifecycleDelegateBase {
public:
    using EntityTravelLifecycleDelegateBase::EntityTravelLifecycleDelegateBase;

    int Priority() const override { return k_normalPriority; }
    int ConditionFlags() const override { return static_cast<int>(EntityLifecycleBeginFlagsEnum::Spawn); }
    int ClearFlags() const override { return ConditionFlags(); }

protected:
    const char* ViewDriverName() const override { return "Spawn"; }
    bool OnSequenceComplete() override;

    // Puts the entity into its cell; true also when it stands there already.
    bool TryAttach();
    void UnlockDamage();
};

// Lets a new entity live from this frame on, so that it is seen from the first one on in the way in which it comes. Else it would flash up
// for a frame as it is at rest.
void BeginAtOnce(IEntity& entity);
// Shows a new entity where it sets off, before it gets its cell and a flight there.
void PlaceForTravel(IEntity& entity, NumberVector2 start, GridCoordinates destination);

// How a generated entity flies. All settings must live as long as the match.
struct GeneratedEntityTravel {
    const LifecycleSpecification& lifecycle;
    const EVDAnimationSpecification& travelAnimation;     // played during the flight
    const EVDAnimationSpecification& endTravelAnimation;  // played on arrival
    NumberVector2 initialPosition{};                      // where the flight begins, seen from the entity's cell
    Number rate = 1;
};

// Flies in a curve and at a constant speed, the rate being in cells a second.
class GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate : public EntityTravelSpawnLifecycleDelegateBase {
public:
    struct Settings {
        NumberVector2 controlPoint1{};
        const engine::Curve* easeFunction = nullptr;  // null for the default easing
        Number initialDuration = 0;                   // seconds until it sets off, if there is a travel animation
        const EVDIntSpecification& orderViewDriver;
        int additionalOrder = 0;
        const EVDLayerSpecification& layerViewDriver;
    };
    GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate(const GeneratedEntityTravel& travel, const Settings& settings);

    // 1 divided by the length of the way; the flight takes 1 / (rate × this) seconds.
    Number TravelDistanceReciprocal() const { return m_travelDistanceReciprocal; }

    void OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate> previous) override;

    // Raised on arrival, and again for each vain attempt to enter the cell.
    Listeners<IEntity&> OnTravelDelegateComplete;

protected:
    BezierCurveData CalculatePath() override;
    Number CalculateRate() override { return m_travel.rate * m_travelDistanceReciprocal; }
    Number GetInitialDuration() const override { return m_settings.initialDuration; }
    Number Ease(Number progress) const override;
    NumberVector2 CalculatePositionCorrectionFromEntityMovement() const override;
    Maybe<EntityViewAnimationInstance> CreateInitialAnimationInstance() override;
    Maybe<EntityViewAnimationInstance> CreateTravelAnimationInstance() override;
    Maybe<EntityViewAnimationInstance> CreateTravelCompletedAnimationInstance() override;
    bool OnSequenceComplete() override;
    const EVDAnimationSpecification& AnimationViewDriverSpecification() const override { return m_travel.travelAnimation; }
    const EVDLayerSpecification& LayerViewDriverSpecification() const override { return m_settings.layerViewDriver; }
    void CreateAndAddViewDrivers(IEntityView& view) override;

private:
    GeneratedEntityTravel m_travel;
    Settings m_settings;
    Number m_travelDistanceReciprocal;
};

// Flies straight, the rate being progress a second. An entity that has no way to go is there at once.
class GeneratedEntityLinearTravelSpawnLifecycleDelegate : public EntityTravelSpawnLifecycleDelegateBase {
public:
    GeneratedEntityLinearTravelSpawnLifecycleDelegate(const GeneratedEntityTravel& travel, bool attachOnCompletion);

    using EntityTravelSpawnLifecycleDelegateBase::SetTravelProgress;

    // Raised once, on arrival.
    Listeners<IEntity&> OnSequenceCompleteEvent;

protected:
    BezierCurveData CalculatePath() override {
        const NumberVector2 start = m_travel.initialPosition;
        return {start, start * (2 / 3.0f), start * (1 / 3.0f), {}};  // a straight line
    }
    Number CalculateRate() override { return m_travel.rate; }
    Number Ease(Number progress) const override;
    Maybe<EntityViewAnimationInstance> CreateTravelAnimationInstance() override;
    Maybe<EntityViewAnimationInstance> CreateTravelCompletedAnimationInstance() override;
    bool OnSequenceComplete() override;
    const EVDAnimationSpecification& AnimationViewDriverSpecification() const override { return m_travel.travelAnimation; }

private:
    GeneratedEntityTravel m_travel;
    bool m_attachOnCompletion;
    bool m_finished = false;
};

}  // namespace match3
