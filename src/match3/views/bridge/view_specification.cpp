/*
 * Lists the fields of view and driver settings under the names that their data uses, and turns
 * animation settings into an animation. Each driver specification describes the shared mixing
 * fields first and then its own.
 */
#include "match3/views/bridge/view_specification.h"

#include "engine/data/fields.h"
#include "match3/views/bridge/view_animation.h"

namespace match3 {

void EntityViewDriverSpecification::Describe(engine::Fields& f) {
    f("Active", active)("Additive", additive)("Priority", priority)("Strength", strength);
}

void EVDVector3Specification::Describe(engine::Fields& f) {
    // Describe is not virtual, so the base part has to be called by name. A call through a
    // reference to the base would describe the four shared fields only.
    EntityViewDriverSpecification::Describe(f);
    f("Value", value);
}

void EVDFloatSpecification::Describe(engine::Fields& f) {
    EntityViewDriverSpecification::Describe(f);
    f("Value", value);
}

void EVDIntSpecification::Describe(engine::Fields& f) {
    EntityViewDriverSpecification::Describe(f);
    f("Value", value);
}

void EVDLayerSpecification::Describe(engine::Fields& f) {
    EntityViewDriverSpecification::Describe(f);
    f("LayerName", layerName);
}

void EVDTextSpecification::Describe(engine::Fields& f) {
    EntityViewDriverSpecification::Describe(f);
    f("Text", text);
}

void EVDAnimationSpecification::Describe(engine::Fields& f) {
    EntityViewDriverSpecification::Describe(f);
    f("AnimationName", animationName)("AnimationDuration", animationDuration);
}

EntityViewAnimation ViewSpecificationUtils::CreateEntityViewAnimation(const EVDAnimationSpecification& specification) {
    // Only the name and the duration are taken over. The mixing fields, such as priority and
    // strength, stay behind in the specification.
    return {specification.animationName, specification.animationDuration, false};
}

void ViewSpecification::Describe(engine::Fields& f) { f("Type", type)("PreCache", preCache)("Settings", settings); }

}  // namespace match3
