/*
 * Flies new entities to their cells, either in a curve at constant speed or straight at a constant
 * rate of progress. PlaceForTravel and BeginAtOnce make the entity visible at its starting point;
 * a delegate then supplies path, easing and animations to the travel base class. Paths are
 * relative to the entity's cell, so they end at zero. When the sequence is complete the entity is
 * attached to the grid, its damage lock is lifted and the view drivers are removed.
 */
#include "match3/dynamics/spawning/spawn_travel.h"

#include "engine/base/curve.h"
#include "match3/core/entities/entity.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/lifecycle/lifecycle_specification.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

bool EntityTravelSpawnLifecycleDelegateBase::OnSequenceComplete() {
    UnlockDamage();
    RemoveViewDrivers();
    return true;
}

bool EntityTravelSpawnLifecycleDelegateBase::TryAttach() {
    // An entity already on the grid is not attached again, so a repeated call succeeds.
    return Entity().AttachedToGrid() || Entity().TryAttachToGrid(EntityAttachmentModeEnum::DontCheckCollision);
}

void EntityTravelSpawnLifecycleDelegateBase::UnlockDamage() {
    // The delegate itself is the key of the lock, so locks held by others stay in place.
    if (Entity().Damage()) Entity().Damage()->RemoveLocker(*this);
}

void BeginAtOnce(IEntity& entity) {
    if (entity.Lifecycle()) entity.Lifecycle()->ScheduleUpdateThisFrame();
    if (!entity.View()) return;
    entity.View()->Update();
    entity.View()->ScheduleUpdateThisFrame();
}

void PlaceForTravel(IEntity& entity, NumberVector2 start, GridCoordinates destination) {
    // The order matters: the view is updated while the entity stands at the start, and only then
    // does it get its destination. The other way round it would first be drawn at the cell.
    entity.Position().TrySetUnattachedPosition(start);
    BeginAtOnce(entity);
    entity.Position().TrySetUnattachedCoordinates(destination);
}

GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate(
    const GeneratedEntityTravel& travel, const Settings& settings)
    : EntityTravelSpawnLifecycleDelegateBase(travel.lifecycle), m_travel(travel), m_settings(settings) {
    // Measures the two straight legs from the start over the control point to the cell, not the
    // curve itself. Start (3, 4) and control point (3, 0) give 4 + 3 = 7; at rate 14 the progress
    // is 14 / 7 = 2 a second, so the flight takes half a second.
    const Number distance = Magnitude(travel.initialPosition - settings.controlPoint1) + Magnitude(settings.controlPoint1);
    // With no distance the factor 1 avoids a division by zero, and the rate then counts as
    // progress a second.
    m_travelDistanceReciprocal = distance > 0 ? 1 / distance : 1;
}

void GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle,
                                                                                                 Maybe<IEntityLifecycleDelegate> previous) {
    EntityTravelSpawnLifecycleDelegateBase::OnLifecycleDelegateEntry(lifecycle, previous);
    if (m_layerViewDriver) m_layerViewDriver->SetActive(true);  // in front of the other pieces even before it sets off
}

BezierCurveData GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::CalculatePath() {
    // The second control point lies on the line from the first one to the cell, at 0.3 of its
    // offset: (3, 0) gives (0.9, 0).
    return {m_travel.initialPosition, m_settings.controlPoint1, m_settings.controlPoint1 * 0.3f, {}};
}

Number GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::Ease(Number progress) const {
    return m_settings.easeFunction ? m_settings.easeFunction->Evaluate(progress) : EntityMovementUtils::DefaultEaseFunction(progress);
}

NumberVector2 GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::CalculatePositionCorrectionFromEntityMovement() const {
    // Cancels the entity's own movement at the start and lets it in as the flight goes on. After a
    // move of (0, -2), the correction is (0, 1.5) at progress 0.25 and zero on arrival.
    return -MovementSinceEntry() * (1 - TravelProgress());
}

void GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::CreateAndAddViewDrivers(IEntityView& view) {
    EntityTravelSpawnLifecycleDelegateBase::CreateAndAddViewDrivers(view);
    m_orderViewDriver = AddViewDriver<EVDInt>(view.Order(), m_settings.orderViewDriver, m_settings.additionalOrder);
}

Maybe<EntityViewAnimationInstance> GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::CreateInitialAnimationInstance() {
    return CreateTravelAnimationInstance();
}

Maybe<EntityViewAnimationInstance> GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::CreateTravelAnimationInstance() {
    const Maybe<EntityViewAnimationInstance> animation = Play(m_travel.travelAnimation, false);
    // At rate 0 the animation does not advance with time by itself. The initial wait uses the same
    // animation, so both phases look alike.
    if (animation) animation->SetTimeRate(0);
    return animation;
}

Maybe<EntityViewAnimationInstance>
GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::CreateTravelCompletedAnimationInstance() {
    // Damage is unlocked on arrival, so the entity can already be hurt while the end animation
    // plays.
    UnlockDamage();
    return Play(m_travel.endTravelAnimation, false);
}

bool GeneratedEntityBezierConstantVelocityTravelSpawnLifecycleDelegate::OnSequenceComplete() {
    OnTravelDelegateComplete.Raise(Entity());
    // If the cell cannot be entered, the base step is skipped and the view drivers stay until a
    // later attempt succeeds.
    return TryAttach() && EntityTravelSpawnLifecycleDelegateBase::OnSequenceComplete();
}

GeneratedEntityLinearTravelSpawnLifecycleDelegate::GeneratedEntityLinearTravelSpawnLifecycleDelegate(const GeneratedEntityTravel& travel,
                                                                                                     bool attachOnCompletion)
    : EntityTravelSpawnLifecycleDelegateBase(travel.lifecycle), m_travel(travel), m_attachOnCompletion(attachOnCompletion) {
    // An offset of zero means that the entity is already there, so the flight starts out finished.
    if (IsZero(travel.initialPosition)) SetTravelProgress(1);
}

Number GeneratedEntityLinearTravelSpawnLifecycleDelegate::Ease(Number progress) const {
    return Specification().useEntityClaimEaseFunction ? Specification().entityClaimEaseFunction.Evaluate(progress) : progress;
}

Maybe<EntityViewAnimationInstance> GeneratedEntityLinearTravelSpawnLifecycleDelegate::CreateTravelAnimationInstance() {
    return Play(m_travel.travelAnimation, false);
}

Maybe<EntityViewAnimationInstance> GeneratedEntityLinearTravelSpawnLifecycleDelegate::CreateTravelCompletedAnimationInstance() {
    return Play(m_travel.endTravelAnimation, false);
}

bool GeneratedEntityLinearTravelSpawnLifecycleDelegate::OnSequenceComplete() {
    // A failed attachment returns false and this may run again; the flag keeps listeners from
    // hearing of the arrival twice.
    if (!std::exchange(m_finished, true)) OnSequenceCompleteEvent.Raise(Entity());
    // Here damage stays locked until the entity is attached. Without attachOnCompletion the
    // sequence ends with no attempt to enter the cell.
    if (m_attachOnCompletion && !TryAttach()) return false;
    return EntityTravelSpawnLifecycleDelegateBase::OnSequenceComplete();
}

}  // namespace match3
