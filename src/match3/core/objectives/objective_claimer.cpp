/*
 * Claims a piece for an objective and calls back when the claim is completed. The claim rides on
 * the piece itself or, if that can't be, on a spawned duplicate that flies in its place; either
 * way it ends in CompleteClaim. The claimer keeps a single callback and a single progress flag, so
 * starting another claim replaces the callback of the one before.
 */
#include "match3/core/objectives/objective_claimer.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objectives.h"
#include "match3/dynamics/lifecycle/lifecycle.h"

namespace match3 {

ObjectiveClaimer::ObjectiveClaimer(TrackedObjective& objective, CollectionLocationProvider locationProvider,
                                   bool spawnClaimEntityForMergingTokens, bool indirect)
    : m_objective(objective),
      m_locationProvider(std::move(locationProvider)),
      m_spawnClaimEntityForMergingTokens(spawnClaimEntityForMergingTokens),
      m_indirect(indirect) {}

// False means that the piece itself did not take the claim; a duplicate has then been given it, or
// it has been completed at once.
bool ObjectiveClaimer::TryStartClaim(IEntity& entity, const std::string& context, OnReachedTarget onReachedTarget) {
    const NumberVector2 destination = m_locationProvider();
    // Callback and flag are set first because a claim without a duplicate completes before this
    // method returns.
    m_onReachedTarget = std::move(onReachedTarget);
    m_claimInProgress = true;

    const Maybe<IEntityLifecycleModule> lifecycle = entity.Lifecycle();
    const bool isMerging = lifecycle && HasAny(lifecycle->LifecycleEndFlags(), EntityLifecycleEndFlagsEnum::Merge);
    // Only a claimer set up for it sends a duplicate for a merging piece; otherwise the piece is
    // offered the claim like any other.
    if (m_spawnClaimEntityForMergingTokens && isMerging) {
        SpawnDuplicateClaimEntity(entity, destination, context);
        return true;
    }
    if (lifecycle && lifecycle->TrySetClaimInformation(CreateClaim(entity, destination, context))) {
        entity.OnEntityDestroyedEvent.Add(this, &ObjectiveClaimer::ClaimingEntityDestroyed);
        return true;
    }
    SpawnDuplicateClaimEntity(entity, destination, context);
    m_claimInProgress = false;
    return false;
}

EntityClaimInformation& ObjectiveClaimer::CreateClaim(IEntity& entity, NumberVector2 destination, const std::string& context) {
    // A piece without an objective module is claimed with a value of 0. The claim calls back into
    // this claimer, which must therefore live until it completes.
    const int value = entity.Objective() ? entity.Objective()->Value() : 0;
    return entity.Match().New<EntityClaimInformation>(EntityClaimInformation{
        entity, *this, destination, context, value, [this](const EntityClaimInformation& claim) { CompleteClaim(claim); }});
}

void ObjectiveClaimer::SpawnDuplicateClaimEntity(IEntity& entity, NumberVector2 destination, const std::string& context) {
    // The claim describes the original piece, so its value is counted and not that of the
    // duplicate.
    EntityClaimInformation& claim = CreateClaim(entity, destination, context);
    const std::string type = entity.EntityType() + "Collectible";
    // "TokenRed" needs a type "TokenRedCollectible". A piece that is on no grid gets no duplicate.
    const Maybe<IEntity> duplicate = entity.Grid() ? entity.Grid()->EntityFactory().TryCreateEntity(type) : Maybe<IEntity>();
    if (!duplicate || !duplicate->Lifecycle()) {
        // Without an entity that can fly to the counter, the piece is counted at once: the objective waits for it.
        foundation::LogUtils::WarningLog("There is no " + type + " to fly for a collected piece");
        claim.CompleteClaim();
        // No duplicate exists whose end could raise the event, so the handler is called by hand.
        ClaimingEntityDestroyed(entity);
        return;
    }
    // The grid is there, since a duplicate is only made for a piece that has one.
    duplicate->TryAssociateToGrid(*entity.Grid());
    duplicate->Position().TrySetUnattachedPosition(entity.Position().Position());
    // The duplicate belongs to the board but is not added to a cell.
    duplicate->TryAttachToGrid(EntityAttachmentModeEnum::DontAddToGridLocation);
    duplicate->OnEntityDestroyedEvent.Add(this, &ObjectiveClaimer::ClaimingEntityDestroyed);
    // Handler and claim must be in place before the lifecycle is ended, which is what sets the
    // duplicate going.
    duplicate->Lifecycle()->TrySetClaimInformation(claim);
    duplicate->Lifecycle()->TryEndLifecycle();
}

void ObjectiveClaimer::CompleteClaim(const EntityClaimInformation& claim) {
    // The flag falls before the callback runs, so code called from there finds the claim finished.
    // The callback may be empty.
    m_claimInProgress = false;
    if (m_onReachedTarget) m_onReachedTarget(claim);
}

}  // namespace match3
