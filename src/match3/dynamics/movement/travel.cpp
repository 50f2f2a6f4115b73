/*
 * Flies a piece's picture along a Bezier curve to its target, in up to four stages: an animation
 * on the spot, the flight, a closing animation and completion. Entry fixes the path, the stagger
 * and the rate before it adds the view drivers and starts the first stage. Each update then
 * advances the current stage, and UpdateTravel turns progress into position, tilt and layer. The
 * stages share the current animation instance, whose absence makes the flight begin at once.
 */
#include "match3/dynamics/movement/travel.h"

#include <cmath>
#include <numbers>

#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_position.h"
#include "match3/dynamics/lifecycle/lifecycle_specification.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

// progress at which a piece that leaves its cell covers no more than the edge of what stands there
constexpr Number k_outOfCell = 0.7f;

// Flights to the left mirror those to the right.
Number MirrorFactor(NumberVector2 start, NumberVector2 target) { return target.x < start.x ? -1 : 1; }

}  // namespace

MatchLife& EntityTravelLifecycleDelegateBase::Match() const { return Entity().Match(); }

Number EntityTravelLifecycleDelegateBase::GetInitialDuration() const { return m_specification.entityClaimInitialDuration; }

const EVDAnimationSpecification& EntityTravelLifecycleDelegateBase::AnimationViewDriverSpecification() const {
    return m_specification.entityClaimInitialAnimationViewDriver;
}

const EVDLayerSpecification& EntityTravelLifecycleDelegateBase::LayerViewDriverSpecification() const {
    return m_specification.entityClaimLayerViewDriver;
}

// The second control point lies 30% of the way from the target back to the first. With start (0,
// 0), target (-4, 0) and a mirrored offset of (1, 2), the first is (-1, 2) and the second (-3.1,
// 0.6).
BezierCurveData EntityTravelLifecycleDelegateBase::Curve(NumberVector2 start, NumberVector2 target) const {
    NumberVector2 offset = m_specification.entityClaimTravelControlPointOffset;
    if (m_specification.entityClaimTravelControlPointMirrorTarget) offset.x *= MirrorFactor(start, target);
    const NumberVector2 controlPoint1 = start + offset;
    return {start, controlPoint1, target + (controlPoint1 - target) * 0.3f, target};
}

Number EntityTravelLifecycleDelegateBase::Ease(Number progress) const {
    return m_specification.useEntityClaimEaseFunction ? m_specification.entityClaimEaseFunction.Evaluate(progress)
                                                      : EntityMovementUtils::DefaultEaseFunction(progress);
}

// Only meaningful after entry, which records the position that this is measured from.
NumberVector2 EntityTravelLifecycleDelegateBase::MovementSinceEntry() const { return Entity().Position().Position() - m_positionAtEntry; }

Maybe<EntityViewAnimationInstance> EntityTravelLifecycleDelegateBase::Play(const EVDAnimationSpecification& specification,
                                                                           bool autoplay) const {
    if (!specification.active) return {};
    return EntityViewAnimationInstance::Play(Match(), ViewSpecificationUtils::CreateEntityViewAnimation(specification), autoplay);
}

void EntityTravelLifecycleDelegateBase::OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle,
                                                                 Maybe<IEntityLifecycleDelegate> previous) {
    m_lifecycle = lifecycle;
    m_previousDelegate = previous;
    m_positionAtEntry = Entity().Position().Position();
    // The path comes before the drivers and the first stage, as EnterInitialState already places
    // the picture on it.
    m_path = CalculatePath();
    m_staggerIndex = CalculateStaggerIndex();
    m_rate = CalculateRate();
    if (const Maybe<IEntityView> view = TryGetMainView(Entity())) CreateAndAddViewDrivers(*view);
    EnterInitialState();
    // Follows the same setting as the curve, so that the tilt turns over together with the bend.
    if (m_angleViewDriver && m_specification.entityClaimTravelControlPointMirrorTarget) {
        m_angleViewDriver->SetValue(m_angleViewDriver->Value() * MirrorFactor(m_path.startPoint, m_path.endPoint));
    }
}

void EntityTravelLifecycleDelegateBase::CreateAndAddViewDrivers(IEntityView& view) {
    m_animationViewDriver = AddViewDriver<EVDAnimation>(view.Animation(), AnimationViewDriverSpecification(), nullptr);
    const EVDVector3Specification& position = m_specification.entityClaimPositionViewDriver;
    m_positionViewDriver = AddViewDriver<EVDVector3>(view.Position(), position, position.value);
    const EVDFloatSpecification& angle = m_specification.entityClaimAngleViewDriver;
    m_angleViewDriver = AddViewDriver<EVDFloat>(view.Angle(), angle, angle.value);
    const EVDLayerSpecification& layer = LayerViewDriverSpecification();
    m_layerViewDriver = AddViewDriver<EVDLayer>(
        view.Layer(), layer, view.LayerProvider() ? view.LayerProvider()->GetLayer(layer.layerName) : Maybe<IViewLayer>());
    // The layer waits for EnterTravelState, which decides whether the piece may be raised at once.
    if (m_layerViewDriver) m_layerViewDriver->SetActive(false);
}

void EntityTravelLifecycleDelegateBase::RemoveViewDrivers() {
    if (m_animationViewDriver) m_animationViewDriver->LeaveMixer();
    if (m_positionViewDriver) m_positionViewDriver->LeaveMixer();
    if (m_angleViewDriver) m_angleViewDriver->LeaveMixer();
    if (m_layerViewDriver) m_layerViewDriver->LeaveMixer();
    if (m_orderViewDriver) m_orderViewDriver->LeaveMixer();
}

void EntityTravelLifecycleDelegateBase::ShowAnimation(Maybe<EntityViewAnimationInstance> instance) {
    // Stored even without a driver, because the stages also take their timing from the instance.
    m_animationInstance = instance;
    if (!m_animationViewDriver) return;
    m_animationViewDriver->SetValue(instance);
    m_animationViewDriver->SetActive(static_cast<bool>(instance));
}

void EntityTravelLifecycleDelegateBase::EnterInitialState() {
    // Staggered pieces start one after another: with a duration of 0.2, a stagger time of 0.05 and
    // index 3, the wait is 0.35.
    m_initialTimer = GetInitialDuration() + m_specification.entityClaimStaggerTime * static_cast<Number>(m_staggerIndex);
    ShowAnimation(CreateInitialAnimationInstance());
    // The initial stage updates its instance without a check, so it must not be entered without
    // one.
    if (!m_animationInstance) EnterTravelState();
    // A flight that begins at once, without an animation on the spot, isn't tilted.
    if (m_angleViewDriver) m_angleViewDriver->SetActive(false);
    UpdateTravel(0);
}

void EntityTravelLifecycleDelegateBase::EnterTravelState() {
    m_state = EntityTravelLifecycleStateEnum::Travel;
    OnInitialAnimationComplete();
    ShowAnimation(CreateTravelAnimationInstance());
    if (m_angleViewDriver) m_angleViewDriver->SetActive(true);
    const Maybe<EntityClaimInformation> claim = m_lifecycle->ClaimInformation();
    const bool fliesForAnother = claim && &claim->entity != &Entity();  // a duplicate that flies in place of a piece that merges
    // Such a piece starts on its usual layer, and UpdateTravel raises it once it is far enough
    // from its start.
    m_isBehindSpecial = fliesForAnother || dynamic_cast<const IViewDriverBaton*>(m_previousDelegate.Get());
    if (m_layerViewDriver) m_layerViewDriver->SetActive(!m_isBehindSpecial);
    if (m_orderViewDriver) m_orderViewDriver->SetActive(true);
}

// Returns false while the sequence runs; in the last stage OnSequenceComplete decides the result.
// That stage is reached one update after the arrival at the earliest.
bool EntityTravelLifecycleDelegateBase::OnLifecycleDelegateUpdate(Number dt) {
    switch (m_state) {
        case EntityTravelLifecycleStateEnum::Initial:
            m_animationInstance->Update(dt);
            UpdateTravel(0);  // the picture follows the entity, which may have moved
            m_initialTimer -= dt;
            if (m_initialTimer <= 0) EnterTravelState();
            return false;
        case EntityTravelLifecycleStateEnum::Travel: {
            const bool hasArrived = UpdateTravel(dt);
            // An animation that doesn't play by itself is tied to the flight and ends with it. It
            // follows the plain progress, not the eased one.
            if (m_animationInstance && !m_animationInstance->Autoplay()) m_animationInstance->SetNormalisedProgress(m_travelProgress);
            if (hasArrived) CompleteTravel();
            return false;
        }
        case EntityTravelLifecycleStateEnum::Completing:
            if (!m_animationInstance->Autoplay()) m_animationInstance->Update(dt);
            if (m_animationInstance->Complete()) m_state = EntityTravelLifecycleStateEnum::Complete;
            return false;
        case EntityTravelLifecycleStateEnum::Complete: return OnSequenceComplete();
    }
    return true;
}

// Without a closing animation the picture from the flight stays, and the completing stage, which
// needs an instance, is skipped.
void EntityTravelLifecycleDelegateBase::CompleteTravel() {
    const Maybe<EntityViewAnimationInstance> last = CreateTravelCompletedAnimationInstance();
    if (last) ShowAnimation(last);
    m_state = last ? EntityTravelLifecycleStateEnum::Completing : EntityTravelLifecycleStateEnum::Complete;
}

bool EntityTravelLifecycleDelegateBase::UpdateTravel(Number dt) {
    m_travelProgress += CalculateTravelStep(dt);
    // Progress of exactly 1 hasn't arrived yet. A step from 0.95 to 1.05 has, and is cut back to 1
    // so that the picture ends on the target.
    const bool hasArrived = m_travelProgress > 1;
    if (hasArrived) m_travelProgress = 1;
    const Number eased = Ease(m_travelProgress);
    if (m_positionViewDriver) {
        const NumberVector2 place = EntityMovementUtils::GetLineCoordinatesAtPosition(m_path.startPoint, m_path.controlPoint1,
                                                                                      m_path.controlPoint2, m_path.endPoint, eased);
        // The correction is added to the shown position only; the distance check below uses the
        // bare point on the curve.
        m_positionViewDriver->SetValue({place + CalculatePositionCorrectionFromEntityMovement(), 0});
        if (m_isBehindSpecial && Magnitude(place - m_path.startPoint) > k_outOfCell) {
            m_isBehindSpecial = false;
            if (m_layerViewDriver) m_layerViewDriver->SetActive(true);
        }
    }
    // The tilt grows from nothing to full strength at an eased progress of 0.5 and fades out again
    // towards 1, so the piece arrives upright.
    if (m_angleViewDriver) m_angleViewDriver->SetStrength(std::sin(eased * std::numbers::pi_v<float>));
    return hasArrived;
}

}  // namespace match3
