/*
 * Carries a collected piece from its cell to the place named by its claim. The base class builds
 * the curve and its rate and completes the claim at the end; the derived classes choose the
 * animations, the stagger and the moment when the cell becomes free. Positions along the curve are
 * relative to the centre of the piece's cell, so start and target must both be given that way. The
 * claim is read from the lifecycle module at each use and is cleared once the flight is over.
 */
#include "match3/dynamics/movement/claim.h"

#include "match3/core/entities/entity.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/objectives/objective_claimer.h"
#include "match3/dynamics/damage/damage_module.h"
#include "match3/dynamics/lifecycle/lifecycle_specification.h"
#include "match3/dynamics/matching/match_groups.h"
#include "match3/dynamics/matching/matchable.h"
#include "match3/dynamics/matching/matching.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

// A place off the board, where pieces fly that weren't claimed by any objective.
constexpr NumberVector2 k_nowhere{-20, 20};

}  // namespace

void EntityBezierTravelClaimLifecycleDelegateBase::OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle,
                                                                            Maybe<IEntityLifecycleDelegate> previous) {
    EntityTravelLifecycleDelegateBase::OnLifecycleDelegateEntry(lifecycle, previous);
    Entity().FlowLock().TryLock(*this);  // never unlocked: a piece that flies to a counter doesn't fall any more
}

BezierCurveData EntityBezierTravelClaimLifecycleDelegateBase::CalculatePath() { return Curve(CalculateInitialPosition(), Target()); }

// Takes over the position that the previous delegate hands on, if it is a baton and has one.
// Otherwise the flight starts at zero, the centre of the piece's own cell.
NumberVector2 EntityBezierTravelClaimLifecycleDelegateBase::CalculateInitialPosition() const {
    const auto* const baton = dynamic_cast<const IViewDriverBaton*>(PreviousDelegate().Get());
    return baton && baton->BatonPosition() ? NumberVector2(baton->BatonPosition()->Value()) : NumberVector2{};
}

// The half moves from the cell's corner to its centre. A piece at (3, 4) with the destination (8,
// 10) gets 8 - 3.5 = 4.5 and 10 - 4.5 = 5.5. Without a claim the piece flies to the place off the
// board.
NumberVector2 EntityBezierTravelClaimLifecycleDelegateBase::Target() const {
    const Maybe<EntityClaimInformation> claim = Lifecycle().ClaimInformation();
    return (claim ? claim->claimDestination : k_nowhere) - (Entity().Position().Position() + 0.5f);
}

// Turns seconds into progress per second. A base of 0.4, 0.02 for each of 10 cells and 0.1 for
// each step of stagger index 2 make 0.8 seconds, so the rate is 1.25. The stagger thus lengthens
// the duration, and a total of zero gives rate 1 instead of a division by zero.
Number EntityBezierTravelClaimLifecycleDelegateBase::CalculateRate() {
    const LifecycleSpecification& specification = Specification();
    const Number seconds = specification.entityClaimTravelBaseDuration +
                           specification.entityClaimTravelAdditionalDistanceDuration * Magnitude(Target()) +
                           specification.entityClaimTravelAdditionalStaggerDuration * static_cast<Number>(CalculateStaggerIndex());
    return seconds == 0 ? 1 : 1 / seconds;
}

bool EntityBezierTravelClaimLifecycleDelegateBase::OnSequenceComplete() {
    // The claim is completed before it is cleared, since clearing first would lose what has to be
    // counted. A piece without a claim simply ends here.
    if (const Maybe<EntityClaimInformation> claim = Lifecycle().ClaimInformation()) claim->CompleteClaim();
    Lifecycle().TrySetClaimInformation(nullptr);
    return true;
}

void EntityBezierTravelClaimLifecycleDelegateBase::LeaveGrid() {
    if (Entity().AttachedToGrid()) Entity().TryDetachFromGrid();
}

const EVDAnimationSpecification& EntityBezierTravelClaimLifecycleDelegateBase::AnimationViewDriverSpecification() const {
    // Both the claim and its claimer can be absent; the direct animation is used then.
    const Maybe<EntityClaimInformation> claim = Lifecycle().ClaimInformation();
    const bool isIndirect = claim && claim->claimer && claim->claimer->Indirect();
    return isIndirect ? Specification().entityIndirectClaimInitialAnimationViewDriver
                      : Specification().entityClaimInitialAnimationViewDriver;
}

// The base entry goes first, so the flow lock has been requested by the time the match is
// announced.
void EntityMatchClaimLifecycleDelegate::OnLifecycleDelegateEntry(IEntityLifecycleModule& lifecycle,
                                                                 Maybe<IEntityLifecycleDelegate> previous) {
    EntityBezierTravelClaimLifecycleDelegateBase::OnLifecycleDelegateEntry(lifecycle, previous);
    EntityMatchingUtils::AnnounceMatchLedBy(Entity());
}

// Counts along the longer side of the group's bounds: from the highest y downwards if it is taller
// than wide, otherwise from the lowest x. In a row from x = 2 to x = 4 the indices are 0, 1 and 2.
// Equal sides count as a row, and cells that share the counted coordinate share an index. Without
// a group the index is 0.
int EntityMatchClaimLifecycleDelegate::CalculateStaggerIndex() {
    const Maybe<IEntityMatchable> colour = EntityMatchingUtils::TryGetMatchableFromEntity(Entity());
    const Maybe<IEntityMatchGroup> group = colour ? colour->MatchGroup().Value() : Maybe<IEntityMatchGroup>();
    if (!group) return 0;
    const GridBounds bounds = group->Bounds();
    const GridCoordinates cell = Entity().Position().Coordinates();
    const bool isVertical = bounds.max.x - bounds.min.x < bounds.max.y - bounds.min.y;
    return isVertical ? bounds.max.y - cell.y : cell.x - bounds.min.x;
}

Maybe<EntityViewAnimationInstance> EntityMatchClaimLifecycleDelegate::CreateInitialAnimationInstance() {
    return Play(AnimationViewDriverSpecification(), true);
}

void EntityMatchClaimLifecycleDelegate::OnInitialAnimationComplete() {
    // Until the initial animation is over, this delegate neither permits the release of the group
    // nor frees the cell.
    if (const Maybe<IEntityMatchable> colour = EntityMatchingUtils::TryGetMatchableFromEntity(Entity()))
        colour->PermitReleaseOfMatchGroup();
    LeaveGrid();
}

Maybe<EntityViewAnimationInstance> EntityMatchClaimLifecycleDelegate::CreateTravelAnimationInstance() {
    if (!Specification().entityClaimInitialAnimationViewDriver.active) return {};
    return EntityViewAnimationInstance::Play(
        Entity().Match(), ViewSpecificationUtils::CreateEntityViewAnimation(Specification().entityClaimTravelAnimationViewDriver), true);
}

Maybe<EntityViewAnimationInstance> EntityColourBombClaimLifecycleDelegate::CreateInitialAnimationInstance() {
    if (!Specification().entityClaimInitialAnimationViewDriver.active) return {};
    return EntityViewAnimationInstance::Play(Entity().Match(),
                                             ViewSpecificationUtils::CreateEntityViewAnimation(AnimationViewDriverSpecification()), true);
}

// Replaces the choice between direct and indirect claims, so the claimer has no influence here.
// The combo delegate inherits this.
const EVDAnimationSpecification& EntityColourBombClaimLifecycleDelegate::AnimationViewDriverSpecification() const {
    return Specification().entityColourBombTargetClaimAnimationViewDriver;
}

// Shifts only the start of the curve; the target stays the same.
NumberVector2 EntityObjectiveClaimLifecycleDelegate::CalculateInitialPosition() const {
    return EntityBezierTravelClaimLifecycleDelegateBase::CalculateInitialPosition() + Specification().entityClaimStartPositionOffset;
}

Maybe<EntityViewAnimationInstance> EntityObjectiveClaimLifecycleDelegate::CreateInitialAnimationInstance() {
    const Maybe<IEntityDamageModule> damage = Entity().Damage();
    // Needs a damage module and a last seen damage; if either is missing, the usual animation
    // plays. An unlimited hit also falls back to it when no animation name is set for that case.
    const bool wasDamageUnlimited = damage && damage->LastSeenDamage() && damage->LastSeenDamage()->UnlimitedDamage();
    const EVDAnimationSpecification& unlimited = Specification().entityUnlimitedDamageClaimAnimationViewDriver;
    if (wasDamageUnlimited && !unlimited.animationName.empty()) {
        return EntityViewAnimationInstance::Play(Entity().Match(), ViewSpecificationUtils::CreateEntityViewAnimation(unlimited), true);
    }
    return Play(Specification().entityClaimInitialAnimationViewDriver, true);
}

// The cell stays occupied during the initial animation, as with matches, but no match group is
// involved.
void EntityObjectiveClaimLifecycleDelegate::OnInitialAnimationComplete() { LeaveGrid(); }

Maybe<EntityViewAnimationInstance> EntityObjectiveClaimLifecycleDelegate::CreateTravelAnimationInstance() {
    return Play(Specification().entityClaimTravelAnimationViewDriver, true);
}

Maybe<EntityViewAnimationInstance> EntityObjectiveClaimLifecycleDelegate::CreateTravelCompletedAnimationInstance() {
    const EntityViewAnimation& animation = Specification().entityClaimEndTravelAnimation;
    // An empty name means that nothing plays on arrival.
    if (animation.Name().empty()) return {};
    return EntityViewAnimationInstance::Play(Entity().Match(), animation, false);
}

void EntityObjectiveClaimLifecycleDelegate::CreateAndAddViewDrivers(IEntityView& view) {
    EntityBezierTravelClaimLifecycleDelegateBase::CreateAndAddViewDrivers(view);
    // Kept so that each travel update can set the scale; the other drivers come from the base
    // class.
    m_scaleViewDriver = AddViewDriver<EVDVector3>(view.Scale(), Specification().entityClaimScaleViewDriver,
                                                  Specification().entityClaimScaleViewDriver.value);
}

bool EntityObjectiveClaimLifecycleDelegate::UpdateTravel(Number dt) {
    if (m_scaleViewDriver) {
        // The scale follows the function only if the driver is active, the switch is on and the
        // function has content. Otherwise it is set to 1, which replaces the value given when the
        // driver was added.
        const bool usesFunction = m_scaleViewDriver->Active() && Specification().useEntityClaimScaleFunction &&
                                  !Specification().entityClaimScaleFunction.IsEmpty();
        m_scaleViewDriver->SetValue(NumberVector3(usesFunction ? Specification().entityClaimScaleFunction.Evaluate(TravelProgress()) : 1));
    }
    return EntityBezierTravelClaimLifecycleDelegateBase::UpdateTravel(dt);
}

}  // namespace match3
