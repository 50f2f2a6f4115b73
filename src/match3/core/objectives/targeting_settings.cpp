/*
 * Gives the targeting assets their field names for authored data and answers lookups by context.
 * The Describe methods pass each member to engine::Fields under a string key, and nested structs
 * do the same for their own members. The lookups scan the lists linearly, compare contexts exactly
 * and hand back references or pointers into the asset, so a result lasts only as long as the lists
 * stay unchanged. Which duplicate wins depends on the lookup: behaviours search from the back,
 * spawners and priorities from the front.
 */
#include "match3/core/objectives/targeting_settings.h"

#include <algorithm>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

// These statics exist for the effect of their constructors during static initialisation; nothing
// else refers to them.
static const engine::Registered<TargetingBehavioursDictionary> s_behaviours;
static const engine::Registered<ObjectiveSpawnerTargetingBehaviour> s_spawners;
static const engine::Registered<ObjectiveTargetingPriorities> s_priorities;

void ContextBehaviourPair::Describe(engine::Fields& f) {
    f("Context", context)("TargetingBehaviour", targetingBehaviour, engine::FieldStyle::ByName);
}

void TargetingBehavioursDictionary::Describe(engine::Fields& f) { f("BehaviourMap", m_behaviourMap); }

const std::vector<TargetingBehaviourEnum>& TargetingBehavioursDictionary::GetTargetingBehavioursForContext(std::string_view context) const {
    static const std::vector s_direct{TargetingBehaviourEnum::Direct};
    // Searching backwards lets a later entry override an earlier one: with Red as Direct and then
    // Red as ObjectiveSpawner, the result is ObjectiveSpawner alone, as the lists are not merged.
    // An entry with an empty list also counts as found, so it yields no behaviours rather than
    // Direct.
    const auto last =
        std::find_if(m_behaviourMap.rbegin(), m_behaviourMap.rend(), [&](const auto& pair) { return pair.context == context; });
    return last == m_behaviourMap.rend() ? s_direct : last->targetingBehaviour;
}

// Inherits the fallback of the lookup: a context without an entry has Direct and nothing else.
bool TargetingBehavioursDictionary::HasBehaviour(std::string_view context, TargetingBehaviourEnum behaviour) const {
    const std::vector<TargetingBehaviourEnum>& behaviours = GetTargetingBehavioursForContext(context);
    return std::find(behaviours.begin(), behaviours.end(), behaviour) != behaviours.end();
}

void ObjectiveSpawnerSpawnedPairing::Describe(engine::Fields& f) { f("SpawnedContext", spawnedContext)("SpawnerTypes", spawnerTypes); }

void ObjectiveSpawnerTargetingBehaviour::Describe(engine::Fields& f) { f("ObjectiveSpawnerSpawnedPairs", m_objectiveSpawnerSpawnedPairs); }

const std::vector<std::string>* ObjectiveSpawnerTargetingBehaviour::TryGetSpawnersForObjectiveType(
    std::string_view spawnedObjectiveType) const {
    for (const ObjectiveSpawnerSpawnedPairing& pair : m_objectiveSpawnerSpawnedPairs) {
        if (pair.spawnedContext == spawnedObjectiveType) return &pair.spawnerTypes;
    }
    // Null means that there is no entry; an entry without types gives a pointer to an empty list
    // instead.
    return nullptr;
}

void PriorityOverrideCriteria::Describe(engine::Fields& f) {
    f("OverrideRequirementType", overrideRequirementType, engine::FieldStyle::ByName);
    f("OverrideRequirementValue", overrideRequirementValue);
}

void PriorityOverride::Describe(engine::Fields& f) { f("Criteria", criteria)("OverridenPriorityValue", overridenPriorityValue); }

void TargetEntityPrioritySettings::Describe(engine::Fields& f) {
    f("Context", context)("StandardPriority", standardPriority)("PriorityOverrides", priorityOverrides);
    f("AllowMultiLocationPriorityMultiplier", allowMultiLocationPriorityMultiplier);
}

void EntityPriorityReductionOverride::Describe(engine::Fields& f) { f("EntityType", entityType)("PriorityReduction", priorityReduction); }

void AlmostRemovedCriteria::Describe(engine::Fields& f) {
    f("AlmostRemovedMetricType", almostRemovedMetricType, engine::FieldStyle::ByName)("AlmostRemovedValue", almostRemovedValue);
}

void EntityAlmostRemovedCriteria::Describe(engine::Fields& f) {
    f("Context", context)("RequiredEntityType", requiredEntityType)("AlmostRemovedCriteria", almostRemovedCriteria);
}

void ObjectiveTargetingPriorities::Describe(engine::Fields& f) {
    f("Priorities", m_priorities)("ComboTargetPriorities", m_comboTargetPriorities);
    f("EntityReductionOverrides", m_entityReductionOverrides)("EntityAlmostRemovedCriteria", m_entityAlmostRemovedCriteria);
}

const TargetEntityPrioritySettings* ObjectiveTargetingPriorities::GetObjectiveTargetingPrioritiesForContext(
    std::string_view context, bool useStandardPriorities) const {
    // Both branches are members of the same type, so the loop runs over the chosen list itself and
    // not a copy, which keeps the returned pointer valid. The other list is not tried when the
    // chosen one lacks the context.
    for (const TargetEntityPrioritySettings& settings : useStandardPriorities ? m_priorities : m_comboTargetPriorities) {
        if (settings.context == context) return &settings;
    }
    return nullptr;
}

}  // namespace match3
