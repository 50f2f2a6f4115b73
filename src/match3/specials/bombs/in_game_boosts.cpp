/*
 * Plays a boost through idle, activating and activated without any input, moving on when the
 * animation started on entry is complete, and then destroys it. The derived classes add their
 * effect through TakePlace on entering idle, through the activating state and through OnCompleted
 * at the end. The sweep is the exception, as its travel and not its animation ends the activating
 * state.
 */
#include "match3/specials/bombs/in_game_boosts.h"

#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/target.h"
#include "match3/specials/behaviours/damage_across_board.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/specials/pieces/special_extras.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

EntityInGameBoostFSM::EntityInGameBoostFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification)
    : EntitySpecialFSM(module, specification), m_extraProxy(dynamic_cast<const InGameBoostExtraProxySO*>(specification.extra.get())) {}

EntitySpecialFSM::Result EntityInGameBoostFSM::UpdateSpawning() {
    ReportPositiveActivity();
    return EntitySpecialFSM::UpdateSpawning();
}

void EntityInGameBoostFSM::EnterIdle() {
    IsSwappable.SetValue(true);
    TakePlace();
    // Comes after TakePlace, since the side depends on the cell in which the boost stands. The
    // check is needed because the flip reads the settings without testing them.
    if (m_extraProxy) FlipTowardsBoardCentre();
    PlayAnimation(Specification().idleAnimation);
}

void EntityInGameBoostFSM::FlipTowardsBoardCentre() {
    using Flip = InGameBoostFlipOptionsEnum;
    // On a board 9 wide the middle is 4.5, so columns 0 to 4 count as left; with 8 they are 0 to
    // 3.
    const bool isLeft = static_cast<Number>(Cell().x) < static_cast<Number>(Grid().Width()) * 0.5f;
    if (m_extraProxy->flipMode != (isLeft ? Flip::FlipWhenLeftOfBoardCentre : Flip::FlipWhenRightOfBoardCentre)) return;
    if (!View() || !View()->Scale()) return;
    const EVDVector3Specification& scale = m_extraProxy->entityScaleViewDriver;
    View()->Scale()->AddDriver(Entity().Match().New<EVDVector3>("In Game Boost Flip", scale, scale.value));
}

EntitySpecialFSM::Result EntityInGameBoostFSM::UpdateIdle() {
    ReportPositiveActivity();
    Animation().Update(Delta());
    return Animation().Complete() ? Result::ToActivating : Result::NoTransition;
}

void EntityInGameBoostFSM::EnterActivating() {
    EntitySpecialFSM::EnterActivating();
    PlayAnimation(Specification().activatingAnimation);
}

EntitySpecialFSM::Result EntityInGameBoostFSM::UpdateActivating() {
    Animation().Update(Delta());
    return Animation().Complete() ? Result::ToActivated : Result::NoTransition;
}

void EntityInGameBoostFSM::EnterActivated() {
    EntitySpecialFSM::EnterActivated();
    PlayAnimation(Specification().activatedAnimation);
}

EntitySpecialFSM::Result EntityInGameBoostFSM::UpdateActivated() {
    Animation().Update(Delta());
    if (Animation().Complete()) {
        // Has to come before the destruction: the shuffle boost gives the input back here, which
        // it has locked since idle.
        OnCompleted();
        Entity().TryDestroy();
    }
    return Result::NoTransition;
}

void EntityInGameBoostSingleHitFSM::TakePlace() {
    const Maybe<IGridLocation> location = LocationHere();
    if (!ExtraProxy() || !ExtraProxy()->targetEntityCentre || !location) return;
    for (const IEntityUnit* unit : location->AllUnits()) {
        IEntity& entity = unit->Entity();
        // The loop does not stop at the first match, so with several targets in the cell the last
        // one decides the place.
        if (entity.Target() && entity.Target()->CanTargetEntity()) Entity().Position().TrySetUnattachedPosition(entity.Position().Centre());
    }
}

void EntityInGameBoostSingleHitFSM::EnterActivating() {
    EntityInGameBoostFSM::EnterActivating();
    const Maybe<IGridLocation> location = LocationHere();
    if (!location) return;
    location->ApplyDamage(
        Entity().Match().New<EntityDamage>(SpecialModule(), DamageScopeEnum::Location, -1, DamageReasonEnum::InGameBoost));
}

Maybe<ApplyDamageAcrossBoardBehaviourModule> EntityInGameBoostLineHitFSM::Sweep() const {
    return TryGetBehaviourModule<ApplyDamageAcrossBoardBehaviourModule>(Entity());
}

void EntityInGameBoostLineHitFSM::TakePlace() {
    if (const auto sweep = Sweep()) sweep->PositionAtStartPoint();
}

// Sweeps over the board. A boost without a sweep has nothing to wait for and ends at once.
EntitySpecialFSM::Result EntityInGameBoostLineHitFSM::UpdateActivating() {
    ReportPositiveActivity();
    Animation().Update(Delta());
    const auto sweep = Sweep();
    // The call moves the sweep and also tells whether it goes on, so it belongs here once per
    // update.
    return sweep && sweep->TryTravelTowardsBoardEnd() ? Result::NoTransition : Result::ToActivated;
}

void EntityInGameBoostShuffleFSM::EnterActivating() {
    EntityInGameBoostFSM::EnterActivating();
    // The answer is not looked at: the boost plays to its end either way, and OnCompleted then
    // releases the input.
    Grid().TryRequestShuffle();
}

}  // namespace match3
