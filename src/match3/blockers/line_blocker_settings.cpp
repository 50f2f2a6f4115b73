/*
 * Ties the settings of the line blockers to text names under which the engine's data code can find
 * them. A Describe method hands over pairs of a name and a member, and a class derived from other
 * line settings passes the same Fields object to its base first. The names are the link to the
 * data: a member can be renamed freely, but a changed string no longer matches what is stored
 * under the old one.
 */
#include "match3/blockers/line_blocker_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

// Nothing here reads these objects; they exist for what constructing them does at static
// initialisation, one for each settings class. LineDirectionAnimationPairing has none, because it
// is only held by value in the list of a line's picture.
static const engine::Registered<LineBlockerBehaviorExtraProxySO> s_line;
static const engine::Registered<GrowingEntityBehaviourExtraProxySO> s_growingLine;
static const engine::Registered<VaryingLineBlockerBehaviourExtraProxySO> s_varyingLine;
static const engine::Registered<LineBlockerLineBehaviorExtraProxySO> s_linePicture;
static const engine::Registered<GrowingEntityLineBehaviorExtraProxySO> s_growingLinePicture;
static const engine::Registered<LineBlockerBaseBehaviorExtraProxySO> s_base;

void LineBlockerBehaviorExtraProxySO::Describe(engine::Fields& f) {
    f("Direction", direction, engine::FieldStyle::ByName)("HealthMetric", healthMetric, engine::FieldStyle::ByName);
    f("DamageableSegmentEntityType", damageableSegmentEntityType)("MaxLineLength", maxLineLength);
    f("MinInitialLineLength", minimumInitialLineLength);
}

// Without the call to the base, Direction, HealthMetric and the other fields of a plain line would
// be left out for growing lines.
void GrowingEntityBehaviourExtraProxySO::Describe(engine::Fields& f) {
    LineBlockerBehaviorExtraProxySO::Describe(f);
    f("GrowthBlockingEntityTypes", growthBlockingEntityTypes)("EndLifecycleOfEntityTypes", endLifecycleOfEntityTypes);
    f("GrowthBlockedByMultiUnitEntities", growthBlockedByMultiUnitEntities);
    f("TargetInhibitingEntityType", targetInhibitingEntityType)("IsGrowingVertically", growingVertically);
}

// The calls chain through three levels, so a varying line has 14 fields: five of a plain line,
// five for growth and these four.
void VaryingLineBlockerBehaviourExtraProxySO::Describe(engine::Fields& f) {
    GrowingEntityBehaviourExtraProxySO::Describe(f);
    f("EntryIndicatorEntityType", entryIndicatorEntityType)("ExitIndicatorEntityType", exitIndicatorEntityType);
    f("EntryIndicatorRemovalAnimation", entryIndicatorRemovalAnimation);
    f("ExitIndicatorRemovalAnimation", exitIndicatorRemovalAnimation);
}

void LineDirectionAnimationPairing::Describe(engine::Fields& f) {
    f("Direction", direction, engine::FieldStyle::ByName)("AnimationID", animationID)("AnimationLength", animationLength);
    f("PlayAnimationFromBeginning", playAnimationFromBeginning)("AnimationVFX", animationVFX);
}

void LineBlockerLineBehaviorExtraProxySO::Describe(engine::Fields& f) {
    f("AnimationSpecification", animationSpecification)("LineDirectionAnimationPairings", lineDirectionAnimationPairings);
    f("PlaceholderEntityID", placeholderEntityID)("UpdateLineLengthMessages", updateLineLengthMessages);
}

void GrowingEntityLineBehaviorExtraProxySO::Describe(engine::Fields& f) {
    LineBlockerLineBehaviorExtraProxySO::Describe(f);
    f("RemovalAnimationSpecification", removalAnimationSpecification)("IdleAnimationSpecification", idleAnimationSpecification);
    f("GrowthBlockedAnimationSpecification", growthBlockedAnimationSpecification)("PlayCompletionAnimation", playCompletionAnimation);
}

// Shares some field names with the settings of the line's picture, but not a base class, so a
// change to one does not reach the other.
void LineBlockerBaseBehaviorExtraProxySO::Describe(engine::Fields& f) {
    f("AnimationSpecification", animationSpecification)("IdleAnimationSpecification", idleAnimationSpecification);
    f("RemovalAnimationSpecification", removalAnimationSpecification)("AnimationStartDelay", animationStartDelay);
    f("SpawnDelay", spawnDelay)("SpawnedEntityType", spawnedEntityType);
}

}  // namespace match3
