#pragma once

#include <optional>
#include <string_view>

#include "match3/core/basics/conditions.h"
#include "match3/core/entities/entity_fsm.h"
#include "match3/dynamics/movement/entity_dynamics_modules.h"

namespace match3 {

class EVDAnimation;
class EntityGravityDynamicsModule;
class EntityViewAnimation;

// Whether a piece may fall: true while no modifier of the given keys keeps it from that.
class DynamicsFlowReadyCondition : public AndLogicConditionListBase {
public:
    DynamicsFlowReadyCondition(IEntity& entity, const std::vector<std::string>& inhibitingModifiers);
};

enum class EntityGravityDynamicsFSMTransitionEnum { NoTransition, Flow, Rest };

// Rests until nothing holds the piece up or it can slide, then flows until it lies on something.
class EntityGravityDynamicsFSM
    : public EnumeratedTransitionEntityFSMBase<EntityGravityDynamicsFSM, EntityGravityDynamicsFSMTransitionEnum> {
public:
    explicit EntityGravityDynamicsFSM(EntityGravityDynamicsModule& module);
    void Init() { TryStart(k_resting); }
    using EnumeratedTransitionEntityFSMBase::StateName;

private:
    using Result = EntityGravityDynamicsFSMTransitionEnum;

    void EnterResting();
    Result UpdateResting();
    void EnterFlowing();
    Result UpdateFlowing();
    // Waits until the delay before the piece's movement is over; false while it lasts. Then the time step is cut to what the delay
    // has left of it.
    bool ConsumeDelay();
    void Land();

    static const State k_resting, k_flowing;
    static const Transition k_transitions[2];

    EntityGravityDynamicsModule& m_gravity;
    Number m_distanceFlowed = 0;    // in cells, since this fall began
    bool m_isSlideBlocked = false;  // the piece could slide but found no way
    bool m_hasPredicted = false;    // whether this fall's end was predicted here; a spawner's own prediction doesn't count
};

// Makes a piece fall, slide and land. It runs only while the piece moves or when its support, a free cell next to it or
// a lock changed.
class EntityGravityDynamicsModule : public EntityDynamicsModuleBase, public IDebugDrawable {
public:
    // The specification must live as long as the match.
    EntityGravityDynamicsModule(IEntity& entity, const GravityDynamicsSpecification& specification);

    const GravityDynamicsSpecification& Specification() const { return m_specification; }
    Maybe<IEntitySupport> Support() override { return m_support; }
    Maybe<IEntitySupportable> Supportable() override { return m_supportable; }
    Maybe<IEntityCascadable> Cascadable() override { return m_cascadable; }
    Maybe<IEntitySpeed> Speed() override { return m_speed; }
    Maybe<IEntityFlow> Flow() override { return m_flow; }
    // Whether pieces slide in from the side. None does into a cell with a piece, or one that a piece is falling into: such cells are fed
    // from above.
    GridLocationCascadePolicyEnum CascadePolicy() const override { return GridLocationCascadePolicyEnum::DenyCascades; }

    void Initialise() override;
    void OnAttachedToGrid() override;
    void Update() override;
    std::string DebugString() const override;
    void DebugDraw(IDebugDrawer& drawer) override { m_cascadable.DebugDraw(drawer); }

    const char* StateName() const { return m_fsm.StateName(); }

    void ResetSpeed();
    void TriggerFlowingAnimation();
    void StopFlowingAnimation();
    void TriggerLandingAnimation(Direction direction);
    // Shows that another piece has landed on this one.
    void TriggerLandedOnAnimation();

private:
    using Overrides = std::vector<HealthBasedGravityFlowingSettingsOverride>;

    void CreateViewDrivers();
    // The animation that the settings name for the piece's remaining health, or else the usual one.
    EntityViewAnimation ChooseAnimation(Overrides HealthBasedGravityFlowingSettingsProxy::* overrides,
                                        const EVDAnimationSpecification& usual, std::string_view suffix = "") const;
    void Play(EVDAnimation& driver, EntityViewAnimation animation);
    void UpdateAnimation(Maybe<EVDAnimation> driver);

    void OnReadyConditionChanged(bool isReady);
    void OnFlowLockChanged(bool) { ScheduleUpdateThisFrame(); }
    void OnSupportStateChanged(ContactTrackerStatusEnum) { ScheduleUpdateThisFrame(); }
    void OnCascadeAvailabilityChanged() { ScheduleUpdateThisFrame(); }

    const GravityDynamicsSpecification& m_specification;
    EntityDynamicsSupport m_support;
    EntityDynamicsSupportable m_supportable;
    EntityDynamicsCascadable m_cascadable;
    IEntitySpeed m_speed;
    EntityGravityDynamicsFlow m_flow;
    EntityGravityDynamicsFSM m_fsm;
    std::optional<DynamicsFlowReadyCondition> m_readyCondition;

    Maybe<EVDAnimation> m_oneShotAnimationViewDriver;
    Maybe<EVDAnimation> m_flowingAnimationViewDriver;
    Maybe<EVDAnimation> m_landedOnAnimationViewDriver;
};

}  // namespace match3
