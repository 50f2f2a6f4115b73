/*
 * Binds the fields of the matching, swapping and shuffling specifications to the names under which
 * the engine's data layer knows them. Each name is a string of its own, so renaming a member does
 * not change it.
 */
#include "match3/dynamics/matching/matching_specification.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

// Registers the type while static objects are set up. Nothing else refers to this object; its
// construction is what counts.
static const engine::Registered<EntityShufflingSpecification> s_shuffling;

void MatchableSpecification::Describe(engine::Fields& f) {
    f("MatchType", matchType, engine::FieldStyle::ByName)("MatchAnimationViewDriver", matchAnimationViewDriver);
    f("MatchAnimation", matchAnimation)("InhibitingModifiers", inhibitingModifiers)("DetachmentDeadline", detachmentDeadline);
}

// Nests the colour settings as one field, described in turn by MatchableSpecification.
void MatchingSpecification::Describe(engine::Fields& f) { f("Color", color); }

void EntitySwappableSpecification::Describe(engine::Fields& f) {
    f("Type", type, engine::FieldStyle::ByName)("PreventSwapWithDefaultSwappables", preventSwapWithDefaultSwappables);
    f("InhibitingModifiers", inhibitingModifiers)("PositionViewDriver", positionViewDriver);
    f("AnimationViewDriver", animationViewDriver)("LayerViewDriver", layerViewDriver)("OrderViewDriver", orderViewDriver);
}

void EntityShufflingSpecification::Describe(engine::Fields& f) {
    f("PositionViewDriver", positionViewDriver)("InhibitingModifiers", inhibitingModifiers)("ShuffleDuration", shuffleDuration);
}

}  // namespace match3
