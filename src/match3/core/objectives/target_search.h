#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/basics/base.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/grid/grid_coordinates.h"
#include "match3/core/objectives/targeting_settings.h"

namespace match3 {

class IEntity;
class IGridLocation;
class IPassengerEntityDamageSettings;
class ObjectivesProgress;

// The entities that bombs may aim at, each with the objectives' contexts that it serves.
using TargetEntityPool = engine::OrderedMap<IEntity*, std::vector<std::string>>;

// A search as its target bomb asks for it.
struct TargetSearchRequest {
    IEntity& targetingEntity;
    Maybe<const IPassengerEntityDamageSettings> passenger;  // settings of the special that the bomb carries, if any
    std::vector<GridCoordinates> damagedCoordinates;        // the cells that the bomb hits where it starts
    bool useStandardPriorities = true;                      // otherwise the priorities for combinations count
};

// Says how much it is worth to hit some cells: the authored priorities of what stands there, no more of each objective
// than is still needed.
class EntityTargetingUtils {
public:
    EntityTargetingUtils(const ObjectivesProgress& progress, const ObjectiveTargetingPriorities& priorities)
        : m_progress(progress), m_priorities(priorities) {}

    int CalculateOverallPriorityForLocations(const std::vector<IGridLocation*>& locations, IEntity& targetEntity,
                                             const TargetEntityPool& pool, const TargetSearchRequest& request);

private:
    // What the score of one possible target is worked out from.
    struct Scoring {
        const std::vector<IGridLocation*>& locations;
        IEntity& targetEntity;
        const TargetEntityPool& pool;
        const TargetSearchRequest& request;
    };
    // An entity with one of the objectives' contexts that it serves.
    struct Candidate {
        IEntity& entity;
        const std::string& context;
        bool contributesToSubObjective;
    };
    struct Contribution {
        std::string context;
        int value;
    };
    using Criterion = PriorityOverrideCriteria::PriorityOverrideType;
    using Metric = AlmostRemovedCriteria::AlmostRemovedMetric;

    void ScoreEntity(const Scoring& scoring, IEntity& entity, const std::string& context, IGridLocation& location);
    void OfferBestOfGroups(const Scoring& scoring);
    void OfferLinkedEntities(const Scoring& scoring);
    void AddLocationPriorityValueContributor(Maybe<IGridLocation> location, const std::string& context, int value);
    int GetLocationValueFromDictionary() const;
    int CountUseful(const std::string& context, int values) const;

    int GetEntityPriority(const Scoring& scoring, const Candidate& candidate) const;
    int GetPriorityMultiplierForIndividualLocations(const Scoring& scoring, const IEntity& entity) const;
    int GetPriorityReductionsForEntityType(const std::string& entityType) const;
    bool AreStandardPriorityOverrideCriteriaMet(const Scoring& scoring, const Candidate& candidate,
                                                const PriorityOverrideCriteria& criteria) const;
    bool AreEntityAlmostRemovedCriteriaMet(const Scoring& scoring, const Candidate& candidate) const;
    bool IsAlmostRemovedMetricMet(const Candidate& candidate, const AlmostRemovedCriteria& criteria) const;
    bool AreSharingLocationWithTileDamagingEntityCriteriaMet(const Scoring& scoring, const Candidate& candidate) const;
    bool AreCanSpreadSpreadingTileOverrideCriteriaMet(const Scoring& scoring, const IEntity& entity) const;
    bool AreObjectiveQuantityRemainingCriteriaMet(const Candidate& candidate, const std::string& value) const;

    const ObjectivesProgress& m_progress;
    const ObjectiveTargetingPriorities& m_priorities;

    // The lists of the score that is being worked out; they are kept for their memory.
    std::vector<IEntity*> m_identifiedEntities;
    // For the cell that is being scored, by context: the parents of its entities, and those of its entities that have children
    // themselves.
    engine::OrderedMap<std::string, std::vector<IEntity*>> m_linkedEntitiesInGridLocation;
    engine::OrderedMap<std::string, std::vector<IEntity*>> m_groupedEntities;
    engine::OrderedMap<const IGridLocation*, Contribution> m_locationPriorityValueContributors;
};

// Chooses what target bombs fly to. Nothing carries over from one search to the next.
class ObjectiveTargetSearch {
public:
    ObjectiveTargetSearch(const ObjectivesProgress& progress, const TargetingSettings& targeting)
        : m_progress(progress), m_targeting(targeting), m_scorer(progress, targeting.priorities) {}

    // The entity to aim at; none when nothing is worth it.
    Maybe<IEntity> GetNextTargetEntity(const TargetSearchRequest& request);

private:
    void PopulateTargetEntityPool(const TargetSearchRequest& request);
    void AddTargetsFor(IEntity& entity, const std::string& context);
    void AddToPool(IEntity& entity, const std::string& context);
    void PrioritiseGridLocationValues(const TargetSearchRequest& request);
    void ScoreCandidate(IEntity& candidate, const TargetSearchRequest& request);
    Maybe<IEntity> GetRandomHighestPriorityTargetEntity(engine::Random& random) const;
    Maybe<IEntity> GetBestComboDirectTargetEntity(engine::Random& random) const;

    const ObjectivesProgress& m_progress;
    TargetingSettings m_targeting;
    EntityTargetingUtils m_scorer;
    TargetEntityPool m_targetEntityPool;
    std::map<int, std::vector<IGridLocation*>, std::greater<>> m_priorityDictionary;  // cells by score, the best first
};

}  // namespace match3
