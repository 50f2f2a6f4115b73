/*
 * Ties the settings for how entities lose their points and end to their names in the data. Each
 * Describe passes a field's name together with the member itself to engine::Fields, and chained
 * calls are simply several fields in a row. The quoted names are the contract with the data: a
 * member can be renamed freely, but a changed string no longer meets data written under the old
 * one.
 */
#include "match3/dynamics/lifecycle/lifecycle_specification.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

// Nothing reads these objects; they exist for what their constructors do at program start. They
// cover the three types here that derive from engine::Asset, not the plain structs.
static const engine::Registered<HealthSpecification> s_health;
static const engine::Registered<HealthDepletionSpecification> s_depletion;
static const engine::Registered<HealthStagedAnimationSpecification> s_stagedAnimation;

void LifecycleSpecification::Describe(engine::Fields& f) {
    f("EntityClaimPositionViewDriver", entityClaimPositionViewDriver);
    f("EntityClaimInitialAnimationViewDriver", entityClaimInitialAnimationViewDriver);
    f("EntityIndirectClaimInitialAnimationViewDriver", entityIndirectClaimInitialAnimationViewDriver);
    f("EntityClaimTravelAnimationViewDriver", entityClaimTravelAnimationViewDriver);
    f("EntityClaimEndTravelAnimation", entityClaimEndTravelAnimation);
    f("EntityUnlimitedDamageClaimAnimationViewDriver", entityUnlimitedDamageClaimAnimationViewDriver);
    f("EntityClaimAngleViewDriver", entityClaimAngleViewDriver);
    f("EntityClaimLayerViewDriver", entityClaimLayerViewDriver);
    f("EntityClaimScaleViewDriver", entityClaimScaleViewDriver);
    f("EntityClaimInitialDuration", entityClaimInitialDuration);
    f("EntityClaimStaggerTime", entityClaimStaggerTime);
    f("EntityClaimStartPositionOffset", entityClaimStartPositionOffset);
    f("EntityClaimTravelBaseDuration", entityClaimTravelBaseDuration);
    f("EntityClaimTravelAdditionalStaggerDuration", entityClaimTravelAdditionalStaggerDuration);
    f("EntityClaimTravelAdditionalDistanceDuration", entityClaimTravelAdditionalDistanceDuration);
    // HealthDepletionSpecification has a field of the same name, but the two are separate: this
    // one starts at 0, that one at 0.25 seconds.
    f("DetachmentDeadline", detachmentDeadline);
    f("EntityClaimTravelControlPointOffset", entityClaimTravelControlPointOffset);
    f("EntityClaimTravelControlPointMirrorTarget", entityClaimTravelControlPointMirrorTarget);
    f("CausesDamageOnRemoval", causesDamageOnRemoval);
    f("UseSpawnedObjectiveClaimDelegate", useSpawnedObjectiveClaimDelegate);
    f("IsPermanent", isPermanent);
    f("EntityMergePositionViewDriver", entityMergePositionViewDriver);
    f("EntityMergeScaleViewDriver", entityMergeScaleViewDriver);
    f("DefaultDestructionAnimationViewDriver", defaultDestructionAnimationViewDriver);
    f("EntityColourBombTargetClaimAnimationViewDriver", entityColourBombTargetClaimAnimationViewDriver);
    f("EntityColourBombTargetDestructionAnimationViewDriver", entityColourBombTargetDestructionAnimationViewDriver);
    f("EntityInGameBoostDestructionAnimationViewDriver", entityInGameBoostDestructionAnimationViewDriver);
    f("EntityColourBombComboTargetDestructionAnimationViewDriver", entityColourBombComboTargetDestructionAnimationViewDriver);
    // The flags are fields apart from their curves, and both start as false. Data that gives a
    // curve therefore has to set its flag as well, since nothing here derives one from the other.
    f("UseEntityClaimEaseFunction", useEntityClaimEaseFunction);
    f("UseEntityClaimScaleFunction", useEntityClaimScaleFunction);
    f("EntityClaimEaseFunction", entityClaimEaseFunction);
    f("EntityClaimScaleFunction", entityClaimScaleFunction);
}

void HealthStagedAnimationSpecification::UnlimitedDamageOverride::Describe(engine::Fields& f) {
    f("HealthRemaining", healthRemaining)("OverriddenAnimationStateName", overriddenAnimationStateName);
}

void HealthStagedAnimationSpecification::Describe(engine::Fields& f) {
    f("AnimationSpecification", animationSpecification)("IdleAnimationSpecification", idleAnimationSpecification);
    // Entry i of the durations belongs to the change to i + 1 points left: with 0.4 and 0.6, the
    // change to two points takes 0.6 seconds. Reordering the list shifts every stage.
    f("TransitionDurations", transitionDurations)("ValidAnimationEventFunctions", validAnimationEventFunctions);
    f("UnlimitedDamageAnimationOverrides", unlimitedDamageAnimationOverrides);
}

void SpawnEntitySpecification::Describe(engine::Fields& f) {
    f("ID", id)("SpawnRelativeToEntity", spawnRelativeToEntity)("SpawnPosition", spawnPosition);
}

void HealthDepletionSpecification::Describe(engine::Fields& f) {
    f("AnimationSpecification", animationSpecification)("AnimationClipDuration", animationClipDuration);
    f("UnlimitedDamageAnimationSpecification", unlimitedDamageAnimationSpecification)("DetachmentDeadline", detachmentDeadline);
    f("EndLifecycleOnDepletion", endLifecycleOnDepletion);
    f("ChangeDynamicsCascadePolicyOnDepletion", changeDynamicsCascadePolicyOnDepletion);
    // The policy is an enum and is asked for by name, so its data does not hang on the order of
    // the enumerators.
    f("DepletionCascadePolicy", depletionCascadePolicy, engine::FieldStyle::ByName)("SpawnEntities", spawnEntities);
}

void HealthSpecification::Describe(engine::Fields& f) {
    // Parent is another asset of this same type. Like the two delegates it is held as a shared
    // pointer to const, so nothing can be changed through it.
    f("Initial", initial)("Maximum", maximum)("AllowRollover", allowRollover)("Parent", parent);
    f("ViewDelegate", viewDelegate)("DepletionDelegate", depletionDelegate);
}

void HealthModuleSpecification::Describe(engine::Fields& f) { f("Healths", healths); }

}  // namespace match3
