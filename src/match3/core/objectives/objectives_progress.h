#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/basics/match_life.h"
#include "match3/core/basics/observable.h"
#include "match3/core/objectives/objectives.h"
#include "match3/core/objectives/target_search.h"

namespace match3 {

class IGrid;
class ObjectiveClaimer;
class ObjectivesProgress;
struct EntityClaimInformation;

// The objectives of a level as the game knows them: those of the level itself, then those that its entities carry.
class MatchGameObjectivesData {
public:
    MatchGameObjectivesData(std::vector<std::shared_ptr<IObjectiveData>> levelObjectives, const IObjectiveTypeRegister& typeRegister);

    const std::vector<std::shared_ptr<IObjectiveData>>& LevelObjectives() const { return m_levelObjectives; }
    const std::vector<IObjectiveData*>& AllObjectives() const { return m_allObjectives; }
    void AddSubObjective(IObjectiveData& objective) { m_allObjectives.push_back(&objective); }
    bool IsLevelObjective(const IObjectiveData& objective) const;

    // How the game counts what belongs to a context; none for a context that it does not count.
    std::optional<ObjectiveTypeEnum> ObjectiveTypeFromContext(std::string_view context) const;

private:
    std::vector<std::shared_ptr<IObjectiveData>> m_levelObjectives;
    std::vector<IObjectiveData*> m_allObjectives;
    const IObjectiveTypeRegister& m_typeRegister;
};

// One objective being counted.
class TrackedObjective {
public:
    TrackedObjective(IObjectiveData& data, const ObjectivesProgress& progress, bool isLevelObjective);

    IObjectiveData& Data() const { return m_data; }
    bool IsLevelObjective() const { return m_isLevelObjective; }
    int TargetProgress() const { return m_objectiveQuantity; }
    int Remaining() const { return m_objectiveQuantity - Progress.Value(); }
    void AdjustObjectiveQuantity(int change);

    // Sends the piece to the claimers; false when enough are on their way.
    bool TryCollect(IEntity& entity, const std::function<void(const EntityClaimInformation&)>& onReachedTarget);
    void UpdateProgress(int change);
    void CompleteIfReached();

    ObservableInt Progress;
    ObservableBool IsCompleted;
    ObservableBool Enabled{true};           // the objective counts pieces only while this is true
    ObservableBool AllCollectablesSpawned;  // whether enough pieces are on their way to the objective
    std::vector<ObjectiveClaimer*> ObjectiveClaimers;

private:
    IObjectiveData& m_data;
    const ObjectivesProgress& m_progress;
    bool m_isLevelObjective;
    int m_objectiveQuantity;
    int m_pendingProgress = 0;
};

// Counts what the player collects, destroys and creates, and says when the level is won.
class ObjectivesProgress : public engine::Living {
public:
    ObjectivesProgress(MatchLife& match, IObjectiveListener& listener, MatchGameObjectivesData& data, const TargetingSettings& targeting);

    // The next functions are how a session sets this up: first reports, then every entity that joins the grid, the objectives that entities
    // carry, a last refresh, and the counters' places once they are on the screen.
    void Initialise();
    void FilterForModuleApplication(IEntity& entity);
    void UpdateSubObjectivesData(IGrid& grid);
    void RefreshObjectiveCompleteness();
    void SetLevelCollectionTargets();

    bool IsComplete() const { return m_isComplete; }
    void CompleteAllObjectives();
    // Whether collected pieces are still flying.
    bool ClaimsActive() const;

    using TrackedObjectivesOfContext = std::vector<TrackedObjective*>;  // by priority
    const engine::OrderedMap<std::string, TrackedObjectivesOfContext>& TrackedObjectives() const { return m_trackedObjectives; }
    // The objectives that a new count goes to: those of the lowest priority that still needs something.
    TrackedObjectivesOfContext GetValidObjectivesForContext(std::string_view context) const;
    int GetRemainingQuantityForObjectiveType(std::string_view context) const;
    Number GetNormalizedProgressForAllObjectives() const;
    void IncreaseObjectiveTypeQuantity(std::string_view context);

    // While an entity holds a lock on a context, none of its objectives is completed.
    void AddCompletionLockingEntity(std::string_view context, IEntity& entity);
    void RemoveCompletionLockingEntity(std::string_view context, IEntity& entity);
    bool IsCompletionLocked(std::string_view context) const;

    // What bombs may aim at: the entities of each open context, and those that are targets without an objective.
    const engine::OrderedSet<IEntity*>& TrackedEntitiesOfContext(std::string_view context) const;
    const std::vector<IEntity*>& NonObjectiveTargetableEntities() const { return m_nonObjectiveTargetableEntities; }
    // The objectives that a spawner's pieces count for.
    TrackedObjectivesOfContext GetObjectivesForSpawnerEntity(const IEntity& spawner) const;
    int GetNumTargetersOfObjectiveEntities(std::string_view context) const;
    bool AreContextObjectivesComplete(std::string_view context) const;
    bool IsTracked(IEntity& entity) const { return m_entitiesToContext.Contains(&entity); }
    // What a target bomb should fly to now; none when nothing is worth it.
    Maybe<IEntity> GetNextTargetEntity(const TargetSearchRequest& request) { return m_targetSearch.GetNextTargetEntity(request); }

private:
    class LifecycleEnd;

    void RegisterObjective(IObjectiveData& data);
    void BuildTrackedObjectives();
    void TrackEntity(IEntity& entity, const std::string& context);
    void StopTrackingContext(const std::string& context);
    void ListenForDestruction(IEntity& entity);
    void OnEntityDestroyed(IEntity& entity);
    bool AreAllObjectivesComplete() const;
    bool AnyNonOptionalObjectivesRemaining() const;
    void OnObjectiveCompletedChanged(bool completed);
    void Collect(const std::string& context, IEntity& entity);
    void CountOne(const std::string& context);
    void OnReachedObjectiveTarget(const EntityClaimInformation& claim);

    MatchLife& m_match;
    IObjectiveListener& m_listener;
    MatchGameObjectivesData& m_data;
    TargetingSettings m_targeting;
    engine::OrderedMap<std::string, std::vector<IObjectiveData*>> m_objectiveData;
    engine::OrderedMap<std::string, TrackedObjectivesOfContext> m_trackedObjectives;
    engine::OrderedMap<std::string, std::vector<IEntity*>> m_completionLockingEntities;
    engine::OrderedMap<IEntity*, LifecycleEnd*> m_lifecycleEnds;
    engine::OrderedMap<std::string, engine::OrderedSet<IEntity*>> m_trackedEntities;
    engine::OrderedMap<IEntity*, std::string> m_entitiesToContext;
    std::vector<IEntity*> m_nonObjectiveTargetableEntities;
    ObjectiveTargetSearch m_targetSearch;
    bool m_isComplete = false;
};

}  // namespace match3
