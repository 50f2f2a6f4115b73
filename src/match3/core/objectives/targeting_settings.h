#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

// Authored data that says what target bombs aim at. Contexts are those of objectives, "Red" for example.
namespace match3 {

// How the targets of a context are found: the objective's own entities, those that spawn its pieces, those that hold
// its entities up, or any other entity, so that a spreading tile can spread to it.
enum class TargetingBehaviourEnum { Direct, ObjectiveSpawner, SupporterEntity, SpreadingTile };

struct ContextBehaviourPair {
    std::string context;
    std::vector<TargetingBehaviourEnum> targetingBehaviour;

    void Describe(engine::Fields& f);
};

// How each context is aimed at. A context without an entry is aimed at directly; of several entries the last one counts.
class TargetingBehavioursDictionary : public engine::Asset {
public:
    const std::vector<TargetingBehaviourEnum>& GetTargetingBehavioursForContext(std::string_view context) const;
    bool HasBehaviour(std::string_view context, TargetingBehaviourEnum behaviour) const;

    void Describe(engine::Fields& f) override;

private:
    std::vector<ContextBehaviourPair> m_behaviourMap;
};

struct ObjectiveSpawnerSpawnedPairing {
    std::string spawnedContext;
    std::vector<std::string> spawnerTypes;

    void Describe(engine::Fields& f);
};

// Which types of entities spawn the pieces of a context; of several entries the first one counts.
class ObjectiveSpawnerTargetingBehaviour : public engine::Asset {
public:
    // The types that spawn the pieces of a context; none where nothing spawns them.
    const std::vector<std::string>* TryGetSpawnersForObjectiveType(std::string_view spawnedObjectiveType) const;

    void Describe(engine::Fields& f) override;

private:
    std::vector<ObjectiveSpawnerSpawnedPairing> m_objectiveSpawnerSpawnedPairs;
};

// A test of an entity; the value is a number or an entity type, as the test needs it.
struct PriorityOverrideCriteria {
    enum class PriorityOverrideType {
        DirectlyUnderneathEntityType,
        DistanceFromBoardEdge,
        Health,
        ValidChildEntities,
        GeneratorHealth,
        IsNeighbouringActivatedTargetBomb,
        IsContributingToSubobjective,
        AlmostRemoved,
        SharingGridLocationWithTileDamageable,
        NumEntitiesInGridLocation,
        IsGeneratorActive,
        NotSharingGridLocationWithEntityType,
        CanSpreadSpreadingTile,
    };

    PriorityOverrideType overrideRequirementType{};
    std::string overrideRequirementValue;

    void Describe(engine::Fields& f);
};

// A priority that takes the standard one's place when all its criteria hold.
struct PriorityOverride {
    std::vector<PriorityOverrideCriteria> criteria;
    int overridenPriorityValue = 0;

    void Describe(engine::Fields& f);
};

struct TargetEntityPrioritySettings {
    std::string context;
    int standardPriority = 0;
    std::vector<PriorityOverride> priorityOverrides;  // the first one whose criteria hold replaces standardPriority
    bool allowMultiLocationPriorityMultiplier = false;

    void Describe(engine::Fields& f);
};

// A number that is added to the score of every cell with an entity of that type; negative to spare it.
struct EntityPriorityReductionOverride {
    std::string entityType;
    int priorityReduction = 0;

    void Describe(engine::Fields& f);
};

struct AlmostRemovedCriteria {
    enum class AlmostRemovedMetric {
        DistanceFromBoardEdge,
        Health,
        ValidChildEntities,
        Lifecycle,
        ObjectiveQuantityRemaining,
        NumberEntitiesInParentGroup,
    };

    AlmostRemovedMetric almostRemovedMetricType{};
    std::string almostRemovedValue;

    void Describe(engine::Fields& f);
};

// Says when the next hit is likely to remove an entity of the context.
struct EntityAlmostRemovedCriteria {
    std::string context;
    std::string requiredEntityType;  // empty for any
    std::vector<AlmostRemovedCriteria> almostRemovedCriteria;

    void Describe(engine::Fields& f);
};

// How much each context is worth to a lone target bomb (the standard settings) and to one that carries another special
// (the combo settings). Of several entries for one context the first one counts.
class ObjectiveTargetingPriorities : public engine::Asset {
public:
    const std::vector<TargetEntityPrioritySettings>& StandardPrioritySettings() const { return m_priorities; }
    const std::vector<TargetEntityPrioritySettings>& ComboPrioritySettings() const { return m_comboTargetPriorities; }
    const std::vector<EntityPriorityReductionOverride>& EntityPriorityReductionSettings() const { return m_entityReductionOverrides; }
    const std::vector<EntityAlmostRemovedCriteria>& AllEntityAlmostRemovedCriteria() const { return m_entityAlmostRemovedCriteria; }

    const TargetEntityPrioritySettings* GetObjectiveTargetingPrioritiesForContext(std::string_view context,
                                                                                  bool useStandardPriorities) const;

    void Describe(engine::Fields& f) override;

private:
    std::vector<TargetEntityPrioritySettings> m_priorities;
    std::vector<TargetEntityPrioritySettings> m_comboTargetPriorities;
    std::vector<EntityPriorityReductionOverride> m_entityReductionOverrides;
    std::vector<EntityAlmostRemovedCriteria> m_entityAlmostRemovedCriteria;
};

// All settings for the aiming of bombs, as a level is given them.
struct TargetingSettings {
    const ObjectiveTargetingPriorities& priorities;
    const TargetingBehavioursDictionary& behaviours;
    const ObjectiveSpawnerTargetingBehaviour& spawners;
};

}  // namespace match3
