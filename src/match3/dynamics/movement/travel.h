#pragma once

#include "match3/core/basics/match_life.h"
#include "match3/core/entities/entity_lock.h"
#include "match3/core/entities/movement_curves.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/views/bridge/view_animation.h"
#include "match3/views/bridge/view_driver.h"

namespace match3 {

class IEntityView;

// Flies an entity's picture along a curve while its life begins or ends: first an animation on the spot, then the
// flight, then perhaps an animation on arrival. The entity itself stays where it is on the board. Points are offsets
// from there, in cells. Without a view the flight takes just as long.
class EntityTravelLifecycleDelegateBase : public IEntityLifecycleDelegate, public IEntityLocker {
public:
    // The settings must live as long as the match.
    explicit EntityTravelLifecycleDelegateBase(const LifecycleSpecification& specification) : m_specification(specification) {}

    void OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle, Maybe<IEntityLifecycleDelegate> previous) override;
    bool OnLifecycleDelegateUpdate(Number dt) override;

protected:
    const LifecycleSpecification& Specification() const { return m_specification; }
    IEntityLifecycleModule& Lifecycle() const { return *m_lifecycle; }
    IEntity& Entity() const { return m_lifecycle->Entity(); }
    // The delegate that ran before this one in the same beginning or ending.
    Maybe<IEntityLifecycleDelegate> PreviousDelegate() const { return m_previousDelegate; }

    // The next functions are asked once when the flight starts, in this order.
    virtual BezierCurveData CalculatePath() = 0;
    virtual int CalculateStaggerIndex() { return 0; }  // how many of its group set off before it
    virtual Number CalculateRate() = 0;                // progress a second
    virtual Number GetInitialDuration() const;         // seconds on the spot, if there is something to play

    // The usual curve between two points, bent as the settings say.
    BezierCurveData Curve(NumberVector2 start, NumberVector2 target) const;
    virtual Number Ease(Number progress) const;
    virtual Number CalculateTravelStep(Number dt) const { return dt * m_rate; }
    // Flies on; true on arrival.
    virtual bool UpdateTravel(Number dt);
    Number TravelProgress() const { return m_travelProgress; }
    void SetTravelProgress(Number progress) { m_travelProgress = progress; }
    // What is added to the place of the picture when the entity has moved since the start.
    virtual NumberVector2 CalculatePositionCorrectionFromEntityMovement() const { return {}; }
    NumberVector2 MovementSinceEntry() const;

    // What the picture plays in each phase; none skips that phase. An animation that does not play by itself follows the flight.
    virtual Maybe<EntityViewAnimationInstance> CreateInitialAnimationInstance() { return {}; }
    virtual Maybe<EntityViewAnimationInstance> CreateTravelAnimationInstance() { return {}; }
    virtual Maybe<EntityViewAnimationInstance> CreateTravelCompletedAnimationInstance() { return {}; }
    // Plays an animation; none when its settings are not active.
    Maybe<EntityViewAnimationInstance> Play(const EVDAnimationSpecification& specification, bool autoplay) const;

    virtual void OnInitialAnimationComplete() {}
    // Ends the flight; asked again in the next update until it answers true.
    virtual bool OnSequenceComplete() { return true; }

    // The flight moves the picture through view drivers. Those for place, angle, layer and animation are always there.
    virtual const char* ViewDriverName() const = 0;
    virtual const EVDAnimationSpecification& AnimationViewDriverSpecification() const;
    virtual const EVDLayerSpecification& LayerViewDriverSpecification() const;
    virtual void CreateAndAddViewDrivers(IEntityView& view);
    void RemoveViewDrivers();

    template <class Driver, class Mixer, class Value>
    Maybe<Driver> AddViewDriver(Maybe<Mixer> mixer, const EntityViewDriverSpecification& specification, Value value) {
        if (!mixer) return {};
        auto& driver = Match().New<Driver>(ViewDriverName(), specification, std::move(value));
        mixer->AddDriver(driver);
        return driver;
    }

    Maybe<EVDLayer> m_layerViewDriver;
    Maybe<EVDInt> m_orderViewDriver;

private:
    enum class EntityTravelLifecycleStateEnum { Initial, Travel, Completing, Complete };

    MatchLife& Match() const;
    void EnterInitialState();
    void EnterTravelState();
    void CompleteTravel();
    void ShowAnimation(Maybe<EntityViewAnimationInstance> instance);

    const LifecycleSpecification& m_specification;
    Maybe<IEntityLifecycleModule> m_lifecycle;
    Maybe<IEntityLifecycleDelegate> m_previousDelegate;

    EntityTravelLifecycleStateEnum m_state = EntityTravelLifecycleStateEnum::Initial;
    BezierCurveData m_path;
    NumberVector2 m_positionAtEntry{};
    int m_staggerIndex = 0;
    Number m_rate = 0;
    Number m_initialTimer = 0;
    Number m_travelProgress = 0;     // 0 to 1
    bool m_isBehindSpecial = false;  // what merged into a special comes out from behind it, and then flies over all

    Maybe<EntityViewAnimationInstance> m_animationInstance;
    Maybe<EVDAnimation> m_animationViewDriver;
    Maybe<EVDVector3> m_positionViewDriver;
    Maybe<EVDFloat> m_angleViewDriver;
};

}  // namespace match3
