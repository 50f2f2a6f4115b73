/*
 * Plays a target bomb's activating and activated animations, deals its timed damage during the
 * second one and then sends out one projectile or a fan of them. A projectile comes from the
 * entity factory, is tied to the bomb's grid and cell, and is handed to its behaviour module
 * through Init, which finds the target and starts the flight. A bomb made from two specials can
 * give one of them along as a passenger, while the other is destroyed at the launch. The bomb
 * tries to destroy itself one update after the launch, so Init still finds it alive.
 */
#include "match3/specials/bombs/target_bomb.h"

#include <numbers>

#include "match3/core/entities/entity_factory.h"
#include "match3/core/entities/entity_position.h"
#include "match3/core/grid/grid.h"
#include "match3/specials/bombs/target_bomb_behaviour.h"
#include "match3/specials/pieces/entity_special_module.h"
#include "match3/specials/pieces/special_extras.h"
#include "match3/views/bridge/entity_view.h"

namespace match3 {

namespace {

constexpr const char* k_projectileEntityID = "EntitySpecialTargetBombProjectile";

// The share of the angle between the first and the last projectile that lies between two.
Number StepBetween(int count) { return count > 1 ? 1 / static_cast<Number>(count - 1) : 0; }

}  // namespace

// The cast gives null when the extra is missing or of another kind, and SpawnProjectiles takes
// that null to mean a single projectile. The pointer is borrowed from the specification, which has
// to outlive the machine.
EntitySpecialTargetBombFSM::EntitySpecialTargetBombFSM(EntitySpecialModule& module, const EntitySpecialSpecification& specification,
                                                       DestroyMergingEntities destroyMergingEntities, TargetBombAim aim)
    : EntitySpecialFSM(module, specification, destroyMergingEntities),
      m_aim(aim),
      m_doubleTargetBombExtra(dynamic_cast<const DoubleTargetBombExtraProxySO*>(specification.extra.get())) {}

void EntitySpecialTargetBombFSM::EnterActivating() {
    EntitySpecialFSM::EnterActivating();
    // This has to follow the base call, which sets a short fixed duration and puts the progress
    // back to 0.
    SetDuration(Specification().activatingAnimation.Duration());
    PlayAnimation(Specification().activatingAnimation);
}

EntitySpecialFSM::Result EntitySpecialTargetBombFSM::UpdateActivating() {
    Animation().Update(Delta());
    UpdateProgress(Delta());
    return Progress() >= 1 ? Result::ToActivated : Result::NoTransition;
}

void EntitySpecialTargetBombFSM::EnterActivated() {
    EntitySpecialFSM::EnterActivated();
    SetDuration(Specification().activatedAnimation.Duration());
    PlayAnimation(Specification().activatedAnimation);
}

EntitySpecialFSM::Result EntitySpecialTargetBombFSM::UpdateActivated() {
    DestroyMergedEntitiesIf(DestroyMergingEntities::OnActivated);
    Animation().Update(Delta());
    UpdateProgress(FrameDelta());
    // Damage is applied before the test for the end, so the update that reaches progress 1 still
    // hits the outermost rings.
    UpdateTimedDamageApplication(Progress());
    if (Progress() < 1) return Result::NoTransition;
    // The exchange returns the old flag: the first update at full progress launches, and the next
    // one destroys the bomb.
    if (std::exchange(m_hasSpawnedProjectile, true)) {
        Entity().TryDestroy();
    } else {
        SpawnProjectiles();
    }
    return Result::NoTransition;
}

void EntitySpecialTargetBombFSM::SpawnProjectiles() {
    if (!m_doubleTargetBombExtra) return SpawnProjectile({}, true);
    const DoubleTargetBombExtraProxySO& extra = *m_doubleTargetBombExtra;
    for (int i = 0; i < extra.numProjectilesToSpawn; ++i) {
        // With 3 projectiles the step is 1/2 and the shares are 0, 0.5 and 1, so angles from 0 to
        // 180 give 0, 90 and 180 degrees. A single projectile gets share 0 and flies at the
        // smallest angle.
        const Number share = StepBetween(extra.numProjectilesToSpawn) * static_cast<Number>(i);
        const Number angle = Lerp(extra.minSpawnAngle, extra.maxSpawnAngle, share);
        // The angle is turned from degrees into radians here. The first projectile alone is told
        // to send the spawn messages, so a volley does not repeat them.
        SpawnProjectile(Rotate(extra.spawnOffset, angle * std::numbers::pi_v<Number> / 180), i == 0);
    }
}

Maybe<IEntity> EntitySpecialTargetBombFSM::GetPassengerEntity() const {
    const Maybe<IEntity> active = SpecialModule().MergedEntityActive();
    // A machine that destroys the merged specials itself has none to give away.
    if (DestroysMergingEntities() || !active) return {};
    return active->EntityType() == "EntitySpecialTargetBomb" ? SpecialModule().MergedEntityPassive() : active;
}

void EntitySpecialTargetBombFSM::SpawnProjectile(NumberVector2 spawnOffset, bool sendSpawnMessages) {
    const Maybe<IEntity> projectile = Grid().EntityFactory().TryCreateEntity(k_projectileEntityID);
    if (!projectile) return;
    const Maybe<IEntity> passenger = GetPassengerEntity();
    const Maybe<IEntity> active = SpecialModule().MergedEntityActive();
    // The merged special that does not travel ends here. For a plain bomb both are null, they
    // compare equal, and nothing is destroyed.
    const Maybe<IEntity> other = passenger == active ? SpecialModule().MergedEntityPassive() : active;
    if (other) other->TryDestroy();
    // The grid and the cell must be set before Init, because the search for a target goes through
    // the projectile's grid.
    projectile->TryAssociateToGrid(Grid());
    projectile->Position().TrySetUnattachedCoordinates(Cell());
    if (const auto behaviour = TryGetBehaviourModule<TargetBombBehaviourModule>(*projectile)) {
        behaviour->Init({.spawningEntity = Entity(),
                         .passenger = passenger,
                         .targetEntityCentre = m_aim == TargetBombAim::EntityCentre,
                         .spawnOffset = spawnOffset,
                         .sendSpawnMessages = sendSpawnMessages});
    }
    if (projectile->View()) projectile->View()->Update();
}

}  // namespace match3
