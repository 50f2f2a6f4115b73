#include "match3/specials/behaviours/travelling.h"

#include <cmath>
#include <fmt/core.h>
#include <numbers>

#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/target.h"
#include "match3/specials/behaviours/travel_settings.h"
#include "match3/specials/pieces/special_module.h"
#include "match3/views/bridge/entity_view.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

namespace {

NumberVector2 PointOf(const BezierCurveData& curve, Number progress) {
    return EntityMovementUtils::GetLineCoordinatesAtPosition(curve.startPoint, curve.controlPoint1, curve.controlPoint2, curve.endPoint,
                                                             progress);
}

NumberVector2 StartDirectionOf(const BezierCurveData& curve) {
    return EntityMovementUtils::DirectionOf(PointOf(curve, 0.01f) - curve.startPoint);
}

// The angle from one direction to the other in radians, counter-clockwise.
Number AngleBetween(NumberVector2 from, NumberVector2 to) {
    return std::atan2(from.x * to.y - from.y * to.x, from.x * to.x + from.y * to.y);
}

constexpr NumberVector2 k_halfCell{0.5f, 0.5f};

}  // namespace

void TravellingBehaviourExtra::Describe(engine::Fields& f) {
    f("PositionViewDriver", positionViewDriver)("AngleViewDriver", angleViewDriver);
    f("ScaleViewDriver", scaleViewDriver)("OrderViewDriver", orderViewDriver);
}

TravellingBehaviourModule::TravellingBehaviourModule(IEntity& entity, const TravellingBehaviourExtra& settings)
    : EntityBehaviourModule(entity),
      m_positionViewDriver("Position", settings.positionViewDriver, settings.positionViewDriver.value),
      m_angleViewDriver("Angle", settings.angleViewDriver, settings.angleViewDriver.value),
      m_scaleViewDriver("Scale", settings.scaleViewDriver, settings.scaleViewDriver.value),
      m_orderViewDriver("Order", settings.orderViewDriver, settings.orderViewDriver.value) {}

void TravellingBehaviourModule::SetupTravel(const Flight& flight) {
    m_flight = flight;
    SetTargetedEntity(flight.targetedEntity);
    m_hitTarget = m_isLanding = m_wasEverRetargeted = false;
    m_retargetingCooldown = 0;
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    if (view && flight.settings->enableShadow) view->SetShadowVisibility(true);
    AddViewDrivers();

    m_isInSpawnOffsetCeremony = true;
    m_spawnOffsetCeremonyTimer = 0;
    m_spawnPosition = Entity().Position().Position();
    m_spawnOffset = flight.spawnOffset * flight.settings->spawnOffsetCeremonyScale;
    m_curveSearchStep = 0;
    PlanPath();
    m_movementDirection = StartDirectionOf(m_curve);

    if (flight.animation) PlayAnimation(flight.settings->travelAnimationSpecification.priority, *flight.animation);
    if (view && flight.sendSpawnMessages) {
        for (const std::string& message : flight.settings->spawningMessages) view->ProcessMessage(message);
    }
    m_shouldUpdate = true;
    ScheduleUpdateNextFrame();
}

void TravellingBehaviourModule::AddViewDrivers() {
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    if (!view) return;
    const auto add = [](auto& driver, auto mixer, auto value) {
        driver.LeaveMixer();
        driver.SetValue(value);
        if (mixer) mixer->AddDriver(driver);
    };
    const Maybe<EVDMInt> order = view->Order();
    m_orderViewDriver.LeaveMixer();
    add(m_positionViewDriver, view->Position(), NumberVector3{});
    add(m_angleViewDriver, view->Angle(), 0.f);
    add(m_scaleViewDriver, view->Scale(), NumberVector3{1, 1, 1});
    Entity().View()->Update();
    if (order) add(m_orderViewDriver, order, order->CurrentValue());
}

void TravellingBehaviourModule::PlayAnimation(float priority, EntityViewAnimationInstance& instance) {
    m_animation = instance;
    const Maybe<EVDMAnimation> mixer = TryGetAnimationMixer(Entity());
    if (!mixer) return;
    if (m_animationViewDriver) m_animationViewDriver->LeaveMixer();
    instance.SetAutoplay(true);
    instance.SetTimeRate(1);
    const float strength = m_flight.settings->travelAnimationSpecification.strength;
    m_animationViewDriver = Entity().Match().New<EVDAnimation>("Travel", true, strength, 0.f, priority, instance);
    mixer->AddDriver(*m_animationViewDriver);
}

void TravellingBehaviourModule::StopTravelling() {
    m_shouldUpdate = false;
    m_currentSpeed = m_flight.settings->initialSpeed;
    m_travelProgress = 0;
    m_currentTiltAngle = 0;
    m_angleViewDriver.SetValue(0);
    m_positionViewDriver.SetValue({0, 0, 0});
    m_scaleViewDriver.SetValue({1, 1, 1});
    m_orderViewDriver.LeaveMixer();  // from now on the piece's cell decides the drawing order again
}

void TravellingBehaviourModule::SetTargetedEntity(Maybe<IEntity> target) {
    const auto listen = [this](Maybe<IEntity> entity, bool isNew) {
        if (!entity || !entity->Target()) return;
        auto& event = entity->Target()->OnTargetRejectionRequested;
        event.Remove(this, &TravellingBehaviourModule::OnTargetDisabled);
        if (isNew) event.Add(this, &TravellingBehaviourModule::OnTargetDisabled);
    };
    listen(m_targetedEntity, false);
    m_targetedEntity = target;
    listen(target, true);
}

void TravellingBehaviourModule::OnTargetDisabled() {
    if (!Entity().Valid() || !m_targetedEntity || !m_targetedEntity->Valid() || m_hitTarget) return;
    SetTargetedEntity(nullptr);
    TryRedirect();
}

std::optional<NumberVector2> TravellingBehaviourModule::TryGetTargetPosition() const {
    if (!m_targetedEntity) return std::nullopt;
    const IEntityPosition& position = m_targetedEntity->Position();
    return m_flight.targetEntityCentre ? position.Centre() : position.Position();
}

void TravellingBehaviourModule::Retarget(bool useRetargetingVelocity) {
    if (useRetargetingVelocity) m_retargetingCooldown = m_flight.settings->retargetingCooldown;
    m_retargetingPosition = Entity().Position().Position();
    m_retargetingDirection = m_movementDirection;
    m_wasEverRetargeted = useRetargetingVelocity && !m_isInSpawnOffsetCeremony;
    PlanPath();
}

bool TravellingBehaviourModule::IsOutsideGrid(const BezierCurveData& curve) const {
    const NumberVector2 middle = PointOf(curve, 0.5f);
    const NumberVector2 end = NumberVector2(Entity().Grid()->Size()) - k_halfCell;
    return middle.x < -0.5f || middle.y < -0.5f || middle.x > end.x || middle.y > end.y;
}

void TravellingBehaviourModule::PlanPath() {
    const TravelSettings& settings = *m_flight.settings;
    m_travelProgress = m_heightAndScaleProgress = 0;
    m_currentSpeed = Max(m_currentSpeed, settings.initialSpeed);
    const std::optional<NumberVector2> target = TryGetTargetPosition();
    if (!target) {
        foundation::LogUtils::WarningLog(
            fmt::format("Couldn't find target position (target entity is {}) - using fallback target position {}",
                        m_targetedEntity ? m_targetedEntity->ToText() : "null", ToText(NumberVector2{})));
    }
    const NumberVector2 start = Entity().Position().Position();
    const NumberVector2 end = target.value_or(NumberVector2{});
    if (m_curveSearchStep == 0) {
        m_curveSearchStep = Max(Magnitude(end - start) * settings.curveSamplingInitialStepFactor, settings.curveSamplingStepMin);
    }

    std::vector<BezierCurveData> candidates;
    for (const bool isInverted : {false, true}) {
        const auto control = EntityMovementUtils::CreateCurveControlPointsWithPerpendicularDirection(isInverted, start, end);
        candidates.push_back({start, control.first, control.second, end});
    }
    if (IsOutsideGrid(candidates[0])) {
        candidates.erase(candidates.begin());
    } else if (IsOutsideGrid(candidates[1])) {
        candidates.pop_back();
    }
    if (m_retargetingCooldown <= 0) {
        m_curve = Entity().Match().Random().Choose(candidates);
    } else {
        m_curve = *std::min_element(candidates.begin(), candidates.end(), [this](const auto& a, const auto& b) {
            const auto turnTo = [this](const auto& curve) {
                return std::abs(AngleBetween(m_retargetingDirection, StartDirectionOf(curve)));
            };
            return turnTo(a) < turnTo(b);
        });
    }
}

bool TravellingBehaviourModule::FindsTarget() { return (m_targetedEntity && m_targetedEntity->Valid()) || TryRedirect(); }

void TravellingBehaviourModule::Update() {
    if (!m_shouldUpdate) return;
    Entity().ReportActivity(GridActivityLevelEnum::Positive, GridActivityFlags::Special);
    if (m_animation) m_animation->Update(Delta());
    if (m_isDestroying && (!m_animation || m_animation->Complete())) {
        Entity().TryDestroy();
        return;
    }
    UpdateHeightAndScale();
    ScheduleUpdateNextFrame();
    if (!m_isDestroying && !FindsTarget()) DestroyEntity(*m_flight.settings);
    if (m_isDestroying) return;
    const std::optional<NumberVector2> target = TryGetTargetPosition();
    if (!target || (*target != m_curve.endPoint && !m_isInSpawnOffsetCeremony)) Retarget(true);
    if (m_isInSpawnOffsetCeremony) {
        UpdateLaunch();
    } else {
        UpdateTravel();
    }
}

void TravellingBehaviourModule::UpdateLaunch() {
    const Number duration = m_flight.settings->spawnOffsetCeremonyDuration;
    m_spawnOffsetCeremonyTimer += Delta();
    if (m_spawnOffsetCeremonyTimer > duration) {
        m_spawnOffsetCeremonyTimer = duration;
        m_isInSpawnOffsetCeremony = false;
    }
    MoveTo(m_spawnPosition + m_spawnOffset * (duration > 0 ? m_spawnOffsetCeremonyTimer / duration : 1));
    if (!m_isInSpawnOffsetCeremony) Retarget(false);
}

void TravellingBehaviourModule::MoveTo(NumberVector2 position) {
    const NumberVector2 step = position - Entity().Position().Position();
    if (!IsZero(step)) m_movementDirection = EntityMovementUtils::DirectionOf(step);
    Entity().Position().TrySetUnattachedPosition(position);
}

Number TravellingBehaviourModule::CalculateSpeed() const {
    const TravelSettings& s = *m_flight.settings;
    const auto accelerate = [this](Number acceleration, Number maximum) { return Min(m_currentSpeed + acceleration * Delta(), maximum); };
    if (m_wasEverRetargeted) return accelerate(s.retargetingAccelerationRate, s.retargetingMaxSpeed);
    if (m_isLanding) return accelerate(s.landingAccelerationRate, s.landingMaxSpeed);
    return accelerate(s.accelerationRate, s.maxSpeed);
}

void TravellingBehaviourModule::UpdateTravel() {
    const TravelSettings& settings = *m_flight.settings;
    m_currentSpeed = CalculateSpeed();
    const Number distance = m_currentSpeed * Delta();
    const Step step = WalkPath(distance);
    const bool isTurning = m_retargetingCooldown > 0;
    MoveTo(isTurning ? FlyTurn(distance) : step.position);
    Tilt();
    if (!isTurning) m_travelProgress = Max(m_travelProgress, step.progress);

    const std::optional<NumberVector2> target = TryGetTargetPosition();
    if (!target) return;
    const NumberVector2 way = *target - Entity().Position().Position();
    const Number distanceSquared = way.x * way.x + way.y * way.y;
    m_isLanding = distanceSquared < settings.landingDistance * settings.landingDistance;
    if (distanceSquared <= settings.detonationProximitySquared || m_travelProgress >= 1) HitTarget();
    if (m_isLanding) OnLandingTriggered();
}

// The curve is sampled in steps that adjust themselves until one is enough for a frame.
TravellingBehaviourModule::Step TravellingBehaviourModule::WalkPath(Number distance) {
    Step from{m_travelProgress, PointOf(m_curve, m_travelProgress)};
    Step to = from;
    Number walked = 0;
    Number last = 0;
    int samples = 0;
    do {
        from = to;
        to.progress = Min(from.progress + m_curveSearchStep, 1);
        to.position = PointOf(m_curve, to.progress);
        last = Magnitude(to.position - from.position);
        walked += last;
        ++samples;
    } while (walked < distance && to.progress < 1);
    if (walked > 0) {
        m_curveSearchStep =
            Max(m_curveSearchStep * static_cast<Number>(samples) * distance / walked, m_flight.settings->curveSamplingStepMin);
    }
    const Number part = last > 0 ? Clamp((distance - (walked - last)) / last, 0, 1) : 1;
    return {Lerp(from.progress, to.progress, part), Lerp(from.position, to.position, part)};
}

// After a change of target: flies on in the present direction and bends towards the new way, by half a turn at most.
NumberVector2 TravellingBehaviourModule::FlyTurn(Number distance) {
    PlanPath();
    m_retargetingCooldown = Max(m_retargetingCooldown - Delta(), 0);
    m_retargetingPosition += m_retargetingDirection * distance;
    const Number limit = std::numbers::pi_v<float> * Delta() / m_flight.settings->retargetingCooldown;
    m_retargetingDirection =
        Rotate(m_retargetingDirection, Clamp(AngleBetween(m_retargetingDirection, StartDirectionOf(m_curve)), -limit, limit));
    const NumberVector2 end = NumberVector2(Entity().Grid()->Size()) - k_halfCell;
    const NumberVector2 position{Clamp(m_retargetingPosition.x, -0.5f, end.x), Clamp(m_retargetingPosition.y, -0.5f, end.y)};
    // While its target falls, each frame begins a new turn; one that the board's edge holds must turn on the spot, or it never gets away.
    if (IsZero(position - Entity().Position().Position())) m_movementDirection = m_retargetingDirection;
    return position;
}

void TravellingBehaviourModule::Tilt() {
    const TravelSettings& settings = *m_flight.settings;
    const Number step = settings.tiltSpeed * Delta();
    if (m_movementDirection.x < 0 && m_currentTiltAngle < settings.tiltMaxAngle) m_currentTiltAngle += step;
    if (m_movementDirection.x > 0 && m_currentTiltAngle > -settings.tiltMaxAngle) m_currentTiltAngle -= step;
    m_angleViewDriver.SetValue(m_currentTiltAngle);
}

void TravellingBehaviourModule::UpdateHeightAndScale() {
    const TravelSettings& s = *m_flight.settings;
    const Number progress = Clamp((m_spawnOffsetCeremonyTimer + m_travelProgress) / (s.spawnOffsetCeremonyDuration + 1), 0, 1);
    m_heightAndScaleProgress = m_wasEverRetargeted ? progress : Max(progress, m_heightAndScaleProgress);
    Number scale;
    if (m_wasEverRetargeted) {
        const Number range = s.maxHeight - s.minHeight;
        const Number height = range * std::sin(std::numbers::pi_v<float> * m_heightAndScaleProgress) + s.minHeight;
        m_currentHeight = Lerp(m_currentHeight, height, s.heightInterpolationFactor);
        scale = s.minScale + (range != 0 ? (m_currentHeight - s.minHeight) / range : 0) * (s.maxScale - s.minScale);
    } else {
        m_currentHeight = s.heightCurve.Evaluate(m_heightAndScaleProgress);
        scale = s.scaleCurve.Evaluate(m_heightAndScaleProgress);
    }
    const Number lift = m_currentHeight * s.heightToPositionMultiplier;
    m_positionViewDriver.SetValue({0, lift, 0});
    m_scaleViewDriver.SetValue({scale, scale, scale});
    if (const Maybe<IEntityView> view = TryGetMainView(Entity())) view->SetShadowHeight(-lift);
}

void TravellingBehaviourModule::OnLandingTriggered() {
    if (std::exchange(m_landingMessagesSent, true)) return;
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    if (!view) return;
    for (const std::string& message : m_flight.settings->landingMessages) view->ProcessMessage(message);
}

void TravellingBehaviourModule::HitTarget() {
    if (m_isDestroying) return;
    m_hitTarget = true;
    if (m_flight.damageOnLanding == DamageOnLandingType::Direct) {
        const Maybe<IGridLocation> location = Entity().Grid()->TryGetLocation(m_targetedEntity->Position().Coordinates());
        if (location) location->ApplyDamage(GetDamage());
        if (m_targetedEntity->Target()) m_targetedEntity->Target()->ReleaseTargetedEntity(Entity());
    }
    const Maybe<IEntityView> view = TryGetMainView(Entity());
    if (view && m_flight.settings->enableShadow) view->SetShadowVisibility(false);
    if (m_flight.destroyOnLanding) DestroyEntity(*m_flight.settings);
}

EntityDamageBase& TravellingBehaviourModule::GetDamage() {
    MatchLife& match = Entity().Match();
    if (m_flight.spawningEntityDamage) {
        return match.New<EntityDamageWithParent>(*this, *m_flight.spawningEntityDamage, DamageScopeEnum::Location, -1,
                                                 DamageReasonEnum::Special);
    }
    if (Entity().Special()) return Entity().Special()->Damage();
    return match.New<EntityDamage>(*this, DamageScopeEnum::Location, -1, DamageReasonEnum::Special);
}

void TravellingBehaviourModule::DestroyEntity(const TravelSettings& settings) {
    if (std::exchange(m_isDestroying, true)) return;
    m_flight.settings = settings;
    const EVDAnimationSpecification& last = settings.destroyAnimationSpecification;
    PlayAnimation(last.priority,
                  Entity().Match().New<EntityViewAnimationInstance>(ViewSpecificationUtils::CreateEntityViewAnimation(last)));
    m_animation->SetTimeRate(1);
    m_shouldUpdate = true;
    ScheduleUpdateNextFrame();
}

}  // namespace match3
