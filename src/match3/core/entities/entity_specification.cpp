/*
 * Ties the members of the specification structs to the field names of their data. Describing an
 * EntitySpecification hands its sections to the same Fields object, and the sections list their
 * own members in turn, down to single rules and children. A new member therefore needs an entry in
 * its struct's Describe to take part. Apart from that, the code only looks up rules by name.
 */
#include "match3/core/entities/entity_specification.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

// Nothing reads this object; it exists for what its construction does, so it must stay although it
// looks unused. The section structs need none, as they are reached as members of the
// specification.
static const engine::Registered<EntitySpecification> s_specification;

// The quoted names belong to the data and are independent of the C++ members: a member can be
// renamed freely, a quoted name only together with the data that uses it.
void BehaviourSpecification::Describe(engine::Fields& f) { f("Type", type)("Extra", extra); }

void EntityRuleSpecification::Describe(engine::Fields& f) { f("Name", name)("Parameters", parameters); }

void EntityRulesSpecification::Describe(engine::Fields& f) { f("RulesSpecifications", rulesSpecifications); }

std::optional<std::string> EntityRulesSpecification::TryGetRuleValue(std::string_view name) const {
    for (const EntityRuleSpecification& rule : rulesSpecifications) {
        // With two rules of the same name and the parameters "1" and "2", the result is "1". A
        // rule without parameters gives an empty string, not nullopt, which is why HasRule still
        // finds it.
        if (rule.name == name) return rule.parameters;
    }
    return std::nullopt;
}

void EntityPositionSpecification::Describe(engine::Fields& f) {
    f("PositionViewDriver", positionViewDriver)("LayerViewDriver", layerViewDriver);
    f("AnimationViewDriver", animationViewDriver)("OrderViewDriver", orderViewDriver);
}

void EntityPressableSpecification::Describe(engine::Fields& f) {
    f("PressMessages", pressMessages)("AvoidPressMessagesIfCovered", avoidPressMessagesIfCovered);
    f("AllowPressMessagesIfCoveredByChildren", allowPressMessagesIfCoveredByChildren);
    f("PassPressMessagesToParent", passPressMessagesToParent)("AnimationViewDriver", animationViewDriver);
    f("HealthBasedAnimationOverrides", healthBasedAnimationOverrides)("PressDownMode", pressDownMode);
    // The style applies to this one field. An enum described by name depends on the spelling of
    // its enumerators, so renaming one affects the data.
    f("InvalidTapAnimationPlayMode", invalidTapAnimationPlayMode, engine::FieldStyle::ByName);
}

void ObjectiveSpecification::Describe(engine::Fields& f) {
    f("Context", context)("Value", value)("HasSubObjective", hasSubObjective)("IsOptional", isOptional);
}

void EntityTargetSpecification::Describe(engine::Fields& f) {
    f("InhibitingModifiers", inhibitingModifiers)("MultipleTargetingMode", multipleTargetingMode, engine::FieldStyle::ByName);
    f("ForceRetargetingOnGridLocationUnitsChanged", forceRetargetingOnGridLocationUnitsChanged);
    f("AlwaysTrackAsPrioritisedTarget", alwaysTrackAsPrioritisedTarget);
    f("NonObjectivePrioritisedTargetContext", nonObjectivePrioritisedTargetContext);
    f("AlwaysTargetEntityDirectly", alwaysTargetEntityDirectly);
}

void EntityChildSpecification::Describe(engine::Fields& f) {
    // The child's type is plain text here, and nothing at this point checks that such a type
    // exists.
    f("EntityType", entityType)("PositionOffset", positionOffset)("AdditionalOrderOffset", additionalOrderOffset);
}

void EntityChildrenSpecification::Describe(engine::Fields& f) {
    f("Children", children)("AnyChildrenRemovedAnimationSpecification", anyChildrenRemovedAnimationSpecification);
    f("PostAnyChildrenRemovedAnimationSpecification", postAnyChildrenRemovedAnimationSpecification);
    f("RemainingChildrenUponRemovalAnimationSpecification", remainingChildrenUponRemovalAnimationSpecification);
    f("ChildrenBaseAnimationSpecification", childrenBaseAnimationSpecification);
    f("ChildrenAllChildrenRemovedAnimationSpecification", childrenAllChildrenRemovedAnimationSpecification);
    f("RemovalAnimationSpecification", removalAnimationSpecification);
    f("AttachChildrenToParentEntityViewNodes", attachChildrenToParentEntityViewNodes);
    f("RemovalType", removalType, engine::FieldStyle::ByName);
}

void EntityGroupSpecification::Describe(engine::Fields& f) { f("DefaultGroupId", defaultGroupId)("DefaultGroupType", defaultGroupType); }

void EntitySpecification::Describe(engine::Fields& f) {
    // Layer is a plain int and not a MatchGridLayer, so it can also hold values between the named
    // layers, such as 50 between Token and Cover.
    f("EntityType", entityType)("Width", width)("Height", height)("UnitMap", unitMap)("Ghost", ghost)("Layer", layer);
    f("Lifecycle", lifecycle)("Dynamics", dynamics)("Matching", matching)("Spawner", spawner)("View", view)("Special", special);
    // Position is the one section held by value, so it is there for every type; the others can be
    // absent.
    f("Behaviour", behaviour)("Damage", damage)("Health", health)("EntityRules", entityRules)("Position", position);
    f("Swappable", swappable)("Pressable", pressable)("Objective", objective)("Shuffling", shuffling)("Modifier", modifier);
    f("Target", target)("Children", children)("Group", group);
}

}  // namespace match3
