/*
 * Lets a piece fall, slide and land, and drives the animations that go with it. The module owns
 * the parts for support, slides, speed and flow, plus a two-state machine that Update feeds with
 * the frame's time while the piece is attached and its ready condition holds. At rest the machine
 * looks for support and starts to flow when there is none or a slide is open. Flowing turns time
 * into distance, moves the piece by it and lands it once something holds it. Initialise must run
 * before the first Update, since it creates the ready condition and the listeners that schedule
 * updates.
 */
#include "match3/dynamics/movement/gravity_module.h"

#include "engine/base/enum_names.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/modifiers.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

namespace {

// In cells: a piece that fell no further than this lands without a sound.
constexpr Number k_distanceOfSilentLanding = 0.5f;

bool IsUnsupported(IEntityDynamicsModule& module) { return module.Supportable()->SupportState().IsEqual(ContactTrackerStatusEnum::None); }

}  // namespace

DynamicsFlowReadyCondition::DynamicsFlowReadyCondition(IEntity& entity, const std::vector<std::string>& inhibitingModifiers)
    : AndLogicConditionListBase(true) {
    // With no inhibiting condition added, there is none whose change could bring about an
    // evaluation, so it is done here.
    if (AddInhibitingModifiers(*this, entity, inhibitingModifiers) == 0) Evaluate();
}

constexpr EntityGravityDynamicsFSM::State EntityGravityDynamicsFSM::k_resting = {.name = "Resting",
                                                                                 .onEntry = &EntityGravityDynamicsFSM::EnterResting,
                                                                                 .onUpdate = &EntityGravityDynamicsFSM::UpdateResting,
                                                                                 .activityLevel = GridActivityLevelEnum::None};
constexpr EntityGravityDynamicsFSM::State EntityGravityDynamicsFSM::k_flowing = {.name = "Flowing",
                                                                                 .onEntry = &EntityGravityDynamicsFSM::EnterFlowing,
                                                                                 .onUpdate = &EntityGravityDynamicsFSM::UpdateFlowing,
                                                                                 .autoUpdate = true};
// NoTransition has no row here: it is the result with which an update stays in its state.
constexpr EntityGravityDynamicsFSM::Transition EntityGravityDynamicsFSM::k_transitions[2] = {{Result::Flow, &k_resting, &k_flowing},
                                                                                             {Result::Rest, &k_flowing, &k_resting}};

EntityGravityDynamicsFSM::EntityGravityDynamicsFSM(EntityGravityDynamicsModule& module)
    : EnumeratedTransitionEntityFSMBase(module, k_transitions), m_gravity(module) {}

void EntityGravityDynamicsFSM::EnterResting() { m_gravity.StopFlowingAnimation(); }

// The lock is tested first, so a locked piece neither looks for support nor leaves rest.
// OnFlowLockChanged schedules another update when the lock changes.
EntityGravityDynamicsFSM::Result EntityGravityDynamicsFSM::UpdateResting() {
    if (Entity().FlowLock().Locked.Value()) return Result::NoTransition;
    if (IsUnsupported(m_gravity)) m_gravity.Supportable()->EstablishSupport();
    m_gravity.Cascadable()->EstablishSupport();
    // A slide that has just failed without any movement sits out one resting update: UpdateFlowing
    // sets the flag, and reading it here clears it. Without this, a supported piece whose slide is
    // available but blocked could swap between the two states again and again.
    const bool wasSlideBlocked = std::exchange(m_isSlideBlocked, false);
    const bool canSlide = m_gravity.Cascadable()->CascadeAvailable() && !wasSlideBlocked;
    // Missing support starts a fall even when the slide was blocked; the flag holds back slides
    // only.
    return IsUnsupported(m_gravity) || canSlide ? Result::Flow : Result::NoTransition;
}

void EntityGravityDynamicsFSM::EnterFlowing() {
    // The distance counts from the start of this fall, because Land compares it with the silent
    // limit.
    m_distanceFlowed = 0;
    if (std::exchange(m_hasPredicted, false)) m_gravity.Flow()->Prediction()->TryClearPrediction();
    m_gravity.TriggerFlowingAnimation();
}

// A delay of 0.05 with a step of 0.02 leaves a delay of 0.03 and no time, so the result is false.
// A delay of 0.02 with a step of 0.05 leaves 0.03 of the step for moving. If both are equal, both
// are used up and the movement begins with the next update.
bool EntityGravityDynamicsFSM::ConsumeDelay() {
    IEntitySpeed& speed = *m_gravity.Speed();
    const Number delay = speed.FlowDelay();
    if (delay <= 0) return true;
    const Number consumed = Min(delay, Delta());
    speed.SetFlowDelay(delay - consumed);
    SetDelta(Delta() - consumed);
    return Delta() > 0;
}

EntityGravityDynamicsFSM::Result EntityGravityDynamicsFSM::UpdateFlowing() {
    if (!ConsumeDelay()) return Result::NoTransition;
    const Number distance = m_gravity.Speed()->IncrementFlowSpeedAndGetDistanceCovered(Delta());
    if (distance <= 0) return Result::NoTransition;  // a piece doesn't move while time stands still
    IEntityFlow& flow = *m_gravity.Flow();
    // The piece may get less far than the distance asked for, so both sums below grow by what it
    // really travelled.
    const auto [result, travelled] = flow.Flow(distance, false);
    m_distanceFlowed += travelled;
    flow.SetDistanceFlowed(flow.DistanceFlowed() + travelled);

    // Support is read after the move, since the move may have brought the piece onto something.
    if (!IsUnsupported(m_gravity)) {
        // Only a move that got nowhere at all counts as a blocked slide; UpdateResting reads this.
        m_isSlideBlocked = result == FlowResultEnum::TravelIncomplete && travelled == 0;
        Land();
        return Result::Rest;
    }
    IEntityFlowPrediction& prediction = *flow.Prediction();
    // The lock must have stopped this move and still be closed; otherwise the piece keeps flowing.
    // This way to rest skips Land, so there is no landing animation and the speed isn't reset.
    if (result == FlowResultEnum::TravelFlowLocked && Entity().FlowLock().Locked.Value()) {
        if (std::exchange(m_hasPredicted, false)) prediction.TryClearPrediction();
        return Result::Rest;
    }
    // Tried at each update until it succeeds. TryPredict also refuses when a prediction was
    // already set from elsewhere; the flag then stays false, and the branch for the lock leaves
    // that prediction alone.
    if (!m_hasPredicted) m_hasPredicted = prediction.TryPredict();
    return Result::NoTransition;
}

void EntityGravityDynamicsFSM::Land() {
    // Exactly 0.5 cells is still silent, while a fall of one whole cell plays the landing and
    // tells the pieces below.
    if (m_distanceFlowed > k_distanceOfSilentLanding) {
        m_gravity.TriggerLandingAnimation(Entity().FlowDirection());
        for (IEntitySupport* supporter : m_gravity.Supportable()->Supporters()) {
            const auto* support = dynamic_cast<const EntityDynamicsSupport*>(supporter);
            // A supporter of another kind, such as the board's edge, has no piece behind it that
            // could react.
            if (!support) continue;
            if (auto* below = dynamic_cast<EntityGravityDynamicsModule*>(support->Entity().Dynamics().Get()))
                below->TriggerLandedOnAnimation();
        }
    }
    m_gravity.ResetSpeed();
    // Clears the prediction whoever set it, unlike the branch for the lock, because the fall is
    // over.
    m_gravity.Flow()->Prediction()->TryClearPrediction();
    m_hasPredicted = false;
}

// The flow keeps working with the speed passed to it here, so m_speed has to be declared before
// m_flow in the class. The ready condition stays empty until Initialise.
EntityGravityDynamicsModule::EntityGravityDynamicsModule(IEntity& entity, const GravityDynamicsSpecification& specification)
    : EntityDynamicsModuleBase(entity),
      m_specification(specification),
      m_support(entity),
      m_supportable(entity),
      m_cascadable(entity),
      m_speed(specification.entitySpeedSettings),
      m_flow(entity, m_speed),
      m_fsm(*this) {}

void EntityGravityDynamicsModule::Initialise() {
    m_readyCondition.emplace(Entity(), m_specification.inhibitingModifiers);
    m_readyCondition->ConditionChanged.Add(this, &EntityGravityDynamicsModule::OnReadyConditionChanged);
    CreateViewDrivers();
    // The speed object starts with zero speed and delay; this loads the initial values from its
    // settings for the first fall.
    ResetSpeed();
    m_fsm.Init();
    Entity().FlowLock().Locked.ValueChanged.Add(this, &EntityGravityDynamicsModule::OnFlowLockChanged);
    m_supportable.SupportState().ValueChanged.Add(this, &EntityGravityDynamicsModule::OnSupportStateChanged);
    m_cascadable.SensorAvailabilityChangedEvent.Add(this, &EntityGravityDynamicsModule::OnCascadeAvailabilityChanged);
}

// A piece that joins the board where nothing holds it up hears of no change of support, so it looks by itself whether it has to
// fall.
void EntityGravityDynamicsModule::OnAttachedToGrid() {
    EntityDynamicsModuleBase::OnAttachedToGrid();
    ScheduleUpdateNextFrame();
}

void EntityGravityDynamicsModule::OnReadyConditionChanged(bool isReady) {
    // Losing readiness needs no action, because Update checks the condition itself before it runs
    // the state machine.
    if (!isReady || !Entity().AttachedToGrid()) return;
    EstablishSupport();
    ScheduleUpdateThisFrame();
}

// The one-shot animations advance even while the piece is detached or inhibited; only the movement
// stops. The flowing animation isn't advanced here, as it is set to autoplay.
void EntityGravityDynamicsModule::Update() {
    if (Entity().AttachedToGrid() && m_readyCondition->CurrentState()) {
        m_fsm.SetDelta(Delta());
        m_fsm.Update(true);
    }
    UpdateAnimation(m_oneShotAnimationViewDriver);
    UpdateAnimation(m_landedOnAnimationViewDriver);
}

void EntityGravityDynamicsModule::ResetSpeed() {
    m_speed.SetInitialFlowSpeed();
    m_speed.SetInitialFlowDelay();
}

std::string EntityGravityDynamicsModule::DebugString() const { return EntityDynamicsModuleBase::DebugString() + " " + m_fsm.DebugString(); }

void EntityGravityDynamicsModule::CreateViewDrivers() {
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(Entity());
    // Without a mixer the drivers stay empty, and the methods that trigger animations return
    // early.
    if (!mixer) return;
    MatchLife& match = Entity().Match();

    const EVDAnimationSpecification& base = m_specification.baseAnimationViewDriver;
    auto& baseInstance = match.New<EntityViewAnimationInstance>(ViewSpecificationUtils::CreateEntityViewAnimation(base));
    baseInstance.SetTimeRate(1);
    baseInstance.SetAutoplay(true);
    mixer->AddDriver(match.New<EVDAnimation>("GravityBase", base, baseInstance));

    m_oneShotAnimationViewDriver = match.New<EVDAnimation>("GravityOneShot", m_specification.oneShotAnimationViewDriver, nullptr);
    mixer->AddDriver(*m_oneShotAnimationViewDriver);

    const auto addOptional = [&](const char* name, const std::optional<EVDAnimationSpecification>& specification) -> Maybe<EVDAnimation> {
        if (!specification) return {};
        auto& driver = match.New<EVDAnimation>(name, *specification, nullptr);
        // Inactive until Play gives it an animation and switches it on.
        driver.SetActive(false);
        mixer->AddDriver(driver);
        return driver;
    };
    m_flowingAnimationViewDriver = addOptional("GravityFlowing", m_specification.flowingAnimationViewDriver);
    m_landedOnAnimationViewDriver = addOptional("LandedOn", m_specification.landedOnAnimationViewDriver);
}

// Takes the first override whose health equals the first entry of the remaining healths. With
// healths {2, 1}, an override for 2 matches and one for 1 doesn't. A piece without health counts
// as 0. The usual animation is used when no override matches or the settings are of another type.
// The suffix is added in both cases.
EntityViewAnimation EntityGravityDynamicsModule::ChooseAnimation(Overrides HealthBasedGravityFlowingSettingsProxy::* overrides,
                                                                 const EVDAnimationSpecification& usual, std::string_view suffix) const {
    const auto* settings = dynamic_cast<const HealthBasedGravityFlowingSettingsProxy*>(m_specification.gravityFlowingSettingsExtra.get());
    if (settings) {
        const std::vector<int> healths = Entity().Health() ? Entity().Health()->GetRemainingHealths() : std::vector<int>();
        const int health = healths.empty() ? 0 : healths.front();
        for (const HealthBasedGravityFlowingSettingsOverride& candidate : settings->*overrides) {
            if (candidate.healthRemaining == health)
                return {candidate.animationName + std::string(suffix), candidate.animationDuration, false};
        }
    }
    return {usual.animationName + std::string(suffix), usual.animationDuration, false};
}

void EntityGravityDynamicsModule::Play(EVDAnimation& driver, EntityViewAnimation animation) {
    // The instance is made on the first play and restarted from then on.
    if (!driver.Value()) driver.SetValue(Entity().Match().New<EntityViewAnimationInstance>(std::nullopt));
    driver.Value()->Restart(std::move(animation));
    driver.SetActive(true);
}

void EntityGravityDynamicsModule::UpdateAnimation(Maybe<EVDAnimation> driver) {
    // The one-shot driver isn't switched off when it is created, so it can be active before it has
    // a value.
    if (!driver || !driver->Active() || !driver->Value()) return;
    driver->Value()->Update(Delta());
    if (driver->Value()->Complete()) {
        driver->SetActive(false);
    } else {
        // Keeps updates coming until the animation ends, even if the piece is at rest and nothing
        // else schedules one.
        ScheduleUpdateNextFrame();
    }
}

void EntityGravityDynamicsModule::TriggerFlowingAnimation() {
    if (!m_flowingAnimationViewDriver) return;
    Play(*m_flowingAnimationViewDriver,
         ChooseAnimation(&HealthBasedGravityFlowingSettingsProxy::flowingAnimationOverrides, *m_specification.flowingAnimationViewDriver));
    m_flowingAnimationViewDriver->Value()->SetAutoplay(true);
}

void EntityGravityDynamicsModule::StopFlowingAnimation() {
    if (m_flowingAnimationViewDriver) m_flowingAnimationViewDriver->SetActive(false);
}

void EntityGravityDynamicsModule::TriggerLandingAnimation(Direction direction) {
    if (!m_oneShotAnimationViewDriver || !m_specification.landingAnimationViewDriver) return;
    // The direction's name is appended to the animation name, so each flow direction needs an
    // animation of its own.
    Play(*m_oneShotAnimationViewDriver, ChooseAnimation(&HealthBasedGravityFlowingSettingsProxy::landingAnimationOverrides,
                                                        *m_specification.landingAnimationViewDriver, engine::EnumName(direction)));
    ScheduleUpdateNextFrame();
}

void EntityGravityDynamicsModule::TriggerLandedOnAnimation() {
    if (!m_landedOnAnimationViewDriver) return;
    Play(*m_landedOnAnimationViewDriver, ChooseAnimation(&HealthBasedGravityFlowingSettingsProxy::landedOnAnimationOverrides,
                                                         *m_specification.landedOnAnimationViewDriver));
    // The piece below may be resting with no update due, and its animation advances only in
    // Update.
    ScheduleUpdateNextFrame();
}

}  // namespace match3
