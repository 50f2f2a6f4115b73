/*
 * Follows entities from the moment they join the grid until their count completes an objective and
 * finally wins the level. An entity counts at once or at the end of its life, either directly or
 * through claimers that report when a piece arrives. The count goes to the open objectives with
 * the lowest priority number in its context. A change of IsCompleted makes the handler judge all
 * objectives together and tell the listener. Tracked objectives are built anew when entities bring
 * their own, so claimers have to be attached after that.
 */
#include "match3/core/objectives/objectives_progress.h"

#include "kit/foundation/log_utils.h"
#include "match3/core/grid/grid.h"
#include "match3/core/objectives/objective_claimer.h"
#include "match3/core/objectives/target.h"
#include "match3/dynamics/lifecycle/lifecycle.h"

namespace match3 {

MatchGameObjectivesData::MatchGameObjectivesData(std::vector<std::shared_ptr<IObjectiveData>> levelObjectives,
                                                 const IObjectiveTypeRegister& typeRegister)
    : m_levelObjectives(std::move(levelObjectives)), m_typeRegister(typeRegister) {
    // The plain pointers stay valid because m_levelObjectives keeps the owners alive.
    for (const auto& objective : m_levelObjectives) m_allObjectives.push_back(objective.get());
}

bool MatchGameObjectivesData::IsLevelObjective(const IObjectiveData& objective) const {
    // Compares addresses, not content, so an entity's objective with the same context and quantity
    // as a level objective isn't taken for one.
    return std::any_of(m_levelObjectives.begin(), m_levelObjectives.end(), [&](const auto& own) { return own.get() == &objective; });
}

std::optional<ObjectiveTypeEnum> MatchGameObjectivesData::ObjectiveTypeFromContext(std::string_view context) const {
    return m_typeRegister.TryGetByContext(context);
}

TrackedObjective::TrackedObjective(IObjectiveData& data, const ObjectivesProgress& progress, bool isLevelObjective)
    : m_data(data), m_progress(progress), m_isLevelObjective(isLevelObjective), m_objectiveQuantity(data.Quantity()) {}

void TrackedObjective::AdjustObjectiveQuantity(int change) {
    m_objectiveQuantity += change;
    // A larger quantity opens the objective to pieces again. With 10 of 10 pending, a change of 1
    // makes the quantity 11 and clears the flag, so TryCollect takes one more. A completed
    // objective stays closed.
    if (!IsCompleted.Value() && m_pendingProgress < m_objectiveQuantity) AllCollectablesSpawned.SetValue(false);
}

bool TrackedObjective::TryCollect(IEntity& entity, const std::function<void(const EntityClaimInformation&)>& onReachedTarget) {
    if (!entity.Objective() || IsCompleted.Value() || AllCollectablesSpawned.Value()) return false;
    for (ObjectiveClaimer* claimer : ObjectiveClaimers) claimer->TryStartClaim(entity, m_data.Context(), onReachedTarget);
    // Pending progress grows when a piece is sent, Progress only when it arrives. With a quantity
    // of 3 and three pieces worth 1 each in flight, the flag turns true and a fourth piece is
    // refused although Progress may still be 0.
    m_pendingProgress += entity.Objective()->Value();
    AllCollectablesSpawned.SetValue(m_pendingProgress == m_objectiveQuantity);
    return true;
}

void TrackedObjective::UpdateProgress(int change) {
    Progress.SetValue(Progress.Value() + change);
    CompleteIfReached();
}

// Does nothing while a lock is held on the context, but Progress is kept, so
// RemoveCompletionLockingEntity can call this again later and complete the objective then.
void TrackedObjective::CompleteIfReached() {
    if (Remaining() > 0 || IsCompleted.Value() || m_progress.IsCompletionLocked(m_data.Context())) return;
    // Set before IsCompleted, so that whatever reacts to the completion already finds the
    // objective closed to new pieces.
    AllCollectablesSpawned.SetValue(true);
    IsCompleted.SetValue(true);
}

// Listens for the end of one entity, to count it for its objective.
class ObjectivesProgress::LifecycleEnd : public engine::Living {
public:
    LifecycleEnd(ObjectivesProgress& progress, std::string context, bool isCollected, IEntityLifecycleModule& lifecycle)
        : m_progress(progress), m_context(std::move(context)), m_isCollected(isCollected), m_lifecycle(lifecycle) {
        m_lifecycle.LifecycleWillEndEvent.Add(this, &LifecycleEnd::OnLifecycleWillEnd);
    }

    void Cancel() { m_lifecycle.LifecycleWillEndEvent.Remove(this, &LifecycleEnd::OnLifecycleWillEnd); }

private:
    void OnLifecycleWillEnd(IEntityLifecycleModule& lifecycle) {
        // Stops listening before counting, so the entity counts at most once through this object.
        Cancel();
        if (m_isCollected) {
            m_progress.Collect(m_context, lifecycle.Entity());
        } else {
            m_progress.CountOne(m_context);
        }
    }

    ObjectivesProgress& m_progress;
    std::string m_context;
    bool m_isCollected;
    IEntityLifecycleModule& m_lifecycle;
};

ObjectivesProgress::ObjectivesProgress(MatchLife& match, IObjectiveListener& listener, MatchGameObjectivesData& data,
                                       const TargetingSettings& targeting)
    : m_match(match), m_listener(listener), m_data(data), m_targeting(targeting), m_targetSearch(*this, targeting) {
    // The map of registered objectives must be filled first, since BuildTrackedObjectives makes
    // its objects from it.
    for (IObjectiveData* objective : m_data.AllObjectives()) RegisterObjective(*objective);
    BuildTrackedObjectives();
}

void ObjectivesProgress::RegisterObjective(IObjectiveData& data) { m_objectiveData[data.Context()].push_back(&data); }

// Makes a new TrackedObjective for every registered objective. Progress, pending pieces, flags and
// claimers of the earlier ones are not carried over.
void ObjectivesProgress::BuildTrackedObjectives() {
    m_trackedObjectives.Clear();
    for (const auto& [context, objectives] : m_objectiveData) {
        TrackedObjectivesOfContext tracked;
        for (IObjectiveData* data : objectives) {
            TrackedObjective& objective = m_match.New<TrackedObjective>(*data, *this, m_data.IsLevelObjective(*data));
            objective.IsCompleted.ValueChanged.Add(this, &ObjectivesProgress::OnObjectiveCompletedChanged);
            tracked.push_back(&objective);
        }
        // Lowest number first. GetValidObjectivesForContext and IncreaseObjectiveTypeQuantity rely
        // on this order. The stable sort keeps objectives of equal priority in the order in which
        // they were registered.
        std::stable_sort(tracked.begin(), tracked.end(),
                         [](const auto* a, const auto* b) { return a->Data().Priority() < b->Data().Priority(); });
        m_trackedObjectives.Set(context, std::move(tracked));
    }
}

void ObjectivesProgress::Initialise() {
    for (const auto& objective : m_data.LevelObjectives()) {
        m_listener.ObjectiveChanged(objective->Context(), objective->Quantity(), true);
        m_listener.ObjectiveCompletenessChanged(objective->Context(), false);
    }
    // A check over no objectives at all yields true, so a level without any is reported as won
    // right here.
    if (!AreAllObjectivesComplete()) return;
    m_listener.AllObjectivesCompleted();
    m_isComplete = true;
}

void ObjectivesProgress::FilterForModuleApplication(IEntity& entity) {
    if (entity.Target() && entity.Target()->AlwaysTrackAsPrioritisedTarget()) {
        m_nonObjectiveTargetableEntities.push_back(&entity);
        return;
    }
    if (!entity.Objective()) {
        // An entity without an objective module can still be worth aiming at because it spawns
        // what is needed. It is tracked under the context of those pieces but gets no
        // LifecycleEnd, so its own end counts for nothing.
        const TrackedObjectivesOfContext objectives = GetObjectivesForSpawnerEntity(entity);
        if (objectives.empty()) return;
        TrackEntity(entity, objectives.front()->Data().Context());
        ListenForDestruction(entity);
        return;
    }
    const std::string& context = entity.Objective()->Context();
    const std::optional<ObjectiveTypeEnum> type = m_data.ObjectiveTypeFromContext(context);
    // The order matters: AreContextObjectivesComplete looks the context up with At, so Contains
    // has to confirm it first.
    if (!type || !m_trackedObjectives.Contains(context) || AreContextObjectivesComplete(context)) return;
    if (!entity.Lifecycle()) {
        foundation::LogUtils::ErrorLog("Entity " + entity.ToText() + " has no Lifecycle Module to subscribe objective to");
    }
    // Create counts right away, as the entity has just appeared. The other types wait for the end
    // of its life.
    if (*type == ObjectiveTypeEnum::Create) {
        CountOne(context);
    } else {
        const bool isCollected = *type == ObjectiveTypeEnum::Collect;
        m_lifecycleEnds.Set(&entity, &m_match.New<LifecycleEnd>(*this, context, isCollected, *entity.Lifecycle()));
    }
    const std::vector<TargetingBehaviourEnum>& behaviours = m_targeting.behaviours.GetTargetingBehavioursForContext(context);
    // With ObjectiveSpawner as the only behaviour, the aim is at what produces the pieces and not
    // at the pieces, so this entity isn't tracked as a target.
    const bool isTarget = std::any_of(behaviours.begin(), behaviours.end(),
                                      [](TargetingBehaviourEnum one) { return one != TargetingBehaviourEnum::ObjectiveSpawner; });
    if (isTarget) TrackEntity(entity, context);
    // Needed for entities that aren't tracked too, because OnEntityDestroyed also drops their
    // entry in m_lifecycleEnds.
    ListenForDestruction(entity);
}

// The two maps mirror each other, one from context to entities and one back, and must be changed
// together.
void ObjectivesProgress::TrackEntity(IEntity& entity, const std::string& context) {
    m_trackedEntities[context].Add(&entity);
    m_entitiesToContext.Set(&entity, context);
}

void ObjectivesProgress::StopTrackingContext(const std::string& context) {
    engine::OrderedSet<IEntity*>* const entities = m_trackedEntities.Find(context);
    if (!entities) return;
    for (IEntity* entity : *entities) m_entitiesToContext.Remove(entity);
    // The context keeps an empty set. As the entities are gone from the reverse map, a later
    // OnEntityDestroyed finds no context for them and returns early.
    entities->Clear();
}

void ObjectivesProgress::ListenForDestruction(IEntity& entity) {
    // An entity can pass the filter again in UpdateSubObjectivesData. Removing the handler first
    // keeps it registered only once.
    entity.OnEntityDestroyedEvent.Remove(this, &ObjectivesProgress::OnEntityDestroyed);
    entity.OnEntityDestroyedEvent.Add(this, &ObjectivesProgress::OnEntityDestroyed);
}

void ObjectivesProgress::OnEntityDestroyed(IEntity& entity) {
    m_lifecycleEnds.Remove(&entity);
    const std::string* const context = m_entitiesToContext.Find(&entity);
    if (!context) return;
    // The context pointer leads into m_entitiesToContext, so it must be used before that entry is
    // removed below.
    m_trackedEntities.At(*context).Remove(&entity);
    m_entitiesToContext.Remove(&entity);
}

const engine::OrderedSet<IEntity*>& ObjectivesProgress::TrackedEntitiesOfContext(std::string_view context) const {
    // Gives the function something lasting to refer to when a context has no entities.
    static const engine::OrderedSet<IEntity*> s_none;
    const engine::OrderedSet<IEntity*>* const entities = m_trackedEntities.Find(context);
    return entities ? *entities : s_none;
}

// Goes through the objectives in the order they were added. The first context that lists the
// spawner's type, and whose behaviours include ObjectiveSpawner or Direct, decides the result.
ObjectivesProgress::TrackedObjectivesOfContext ObjectivesProgress::GetObjectivesForSpawnerEntity(const IEntity& spawner) const {
    for (const IObjectiveData* objective : m_data.AllObjectives()) {
        const std::string& context = objective->Context();
        const std::vector<std::string>* const types = m_targeting.spawners.TryGetSpawnersForObjectiveType(context);
        const bool isAimedAt = m_targeting.behaviours.HasBehaviour(context, TargetingBehaviourEnum::ObjectiveSpawner) ||
                               m_targeting.behaviours.HasBehaviour(context, TargetingBehaviourEnum::Direct);
        if (!types || !isAimedAt || std::find(types->begin(), types->end(), spawner.EntityType()) == types->end()) continue;
        if (const TrackedObjectivesOfContext* tracked = m_trackedObjectives.Find(context)) return *tracked;
    }
    return {};
}

int ObjectivesProgress::GetNumTargetersOfObjectiveEntities(std::string_view context) const {
    int targeters = 0;
    for (const IEntity* entity : TrackedEntitiesOfContext(context)) {
        // Adds up targeters, not entities: two entities with 2 and 1 targeters give 3.
        if (entity->Target()) targeters += static_cast<int>(entity->Target()->Targeters().size());
    }
    return targeters;
}

// Works in two passes. The first registers the objectives that attached entities carry, and the
// second filters the entities again, because one that was passed over before may belong to a
// context that has an objective only now.
void ObjectivesProgress::UpdateSubObjectivesData(IGrid& grid) {
    bool hasSubObjectives = false;
    for (const IEntity* entity : grid.AttachedEntities()) {
        if (!entity->Objective() || !entity->Objective()->SubObjectiveData()) continue;
        IObjectiveData& data = *entity->Objective()->SubObjectiveData();
        m_data.AddSubObjective(data);
        RegisterObjective(data);
        hasSubObjectives = true;
    }
    BuildTrackedObjectives();
    // Without new objectives the contexts are the same as before, so the tracked entities can stay
    // as they are.
    if (!hasSubObjectives) return;
    m_entitiesToContext.Clear();
    m_nonObjectiveTargetableEntities.clear();
    m_trackedEntities.Clear();
    for (IEntity* entity : grid.AssociatedEntities()) {
        // The old listener must be cancelled before its entry goes. Otherwise it would stay
        // attached beside the one that the filter adds, and the entity would count twice at its
        // end.
        if (LifecycleEnd** end = m_lifecycleEnds.Find(entity)) (*end)->Cancel();
        m_lifecycleEnds.Remove(entity);
        FilterForModuleApplication(*entity);
    }
}

// Completes the objectives that what lies on the board from the start satisfies already. Without any entity that counts there is
// nothing to do.
void ObjectivesProgress::RefreshObjectiveCompleteness() {
    if (m_trackedEntities.empty()) return;
    for (const IObjectiveData* data : m_data.AllObjectives()) {
        // This is the largest remaining quantity in the context. With objectives that lack 0 and 2
        // it is 2, and the context counts as open.
        const int remaining = GetRemainingQuantityForObjectiveType(data->Context());
        const bool isComplete = remaining < 1 && !IsCompletionLocked(data->Context());
        const TrackedObjectivesOfContext& objectives = m_trackedObjectives.At(data->Context());
        for (const TrackedObjective* objective : objectives) {
            if (objective->IsLevelObjective()) m_listener.ObjectiveChanged(data->Context(), objective->Remaining(), false);
        }
        m_listener.ObjectiveCompletenessChanged(data->Context(), isComplete);
        for (TrackedObjective* objective : objectives) objective->IsCompleted.SetValue(isComplete);
    }
}

void ObjectivesProgress::SetLevelCollectionTargets() {
    for (const auto& level : m_data.LevelObjectives()) {
        for (TrackedObjective* objective : m_trackedObjectives.At(level->Context())) {
            // EqualTo tells classes apart, so an entity's PrioritisedObjectiveData doesn't match
            // an ObjectiveData of the level and gets no claimer for the counter.
            if (!objective->Data().EqualTo(*level)) continue;
            // Holds a plain pointer to the level objective, which therefore has to outlive the
            // claimer.
            const auto counter = [this, data = level.get()] { return m_listener.GetPositionFor(*data); };
            objective->ObjectiveClaimers.push_back(&m_match.New<ObjectiveClaimer>(*objective, counter, false, false));
        }
    }
}

// Only tells the listener and marks the level as complete. The tracked objectives keep their
// progress and flags.
void ObjectivesProgress::CompleteAllObjectives() {
    for (const IObjectiveData* data : m_data.AllObjectives()) {
        m_listener.ObjectiveChanged(data->Context(), 0, false);
        m_listener.ObjectiveCompletenessChanged(data->Context(), data->Quantity() < 1);
    }
    m_listener.AllObjectivesCompleted();
    m_isComplete = true;
}

bool ObjectivesProgress::ClaimsActive() const {
    for (const auto& [context, objectives] : m_trackedObjectives) {
        for (const TrackedObjective* objective : objectives) {
            for (const ObjectiveClaimer* claimer : objective->ObjectiveClaimers) {
                if (claimer->ClaimInProgress()) return true;
            }
        }
    }
    return false;
}

ObjectivesProgress::TrackedObjectivesOfContext ObjectivesProgress::GetValidObjectivesForContext(std::string_view context) const {
    const TrackedObjectivesOfContext* const objectives = m_trackedObjectives.Find(context);
    if (!objectives) return {};
    // The list is sorted, so the first open objective sets the priority. With priorities 0, 1, 1
    // and 2 and the first one complete, both with 1 are returned and the one with 2 has to wait.
    // TryCollect checks again whether each of them is still open.
    const auto lowest = std::find_if(objectives->begin(), objectives->end(), [](const TrackedObjective* objective) {
        return !objective->IsCompleted.Value() && !objective->AllCollectablesSpawned.Value();
    });
    if (lowest == objectives->end()) return {};
    TrackedObjectivesOfContext valid;
    for (TrackedObjective* objective : *objectives) {
        if (objective->Data().Priority() == (*lowest)->Data().Priority()) valid.push_back(objective);
    }
    return valid;
}

int ObjectivesProgress::GetRemainingQuantityForObjectiveType(std::string_view context) const {
    int remaining = 0;
    if (const auto* objectives = m_trackedObjectives.Find(context)) {
        // The maximum, not the sum: 4 and 7 give 7. Starting from 0 keeps an objective that went
        // past its quantity from making the result negative.
        for (const TrackedObjective* objective : *objectives) remaining = std::max(remaining, objective->Remaining());
    }
    return remaining;
}

Number ObjectivesProgress::GetNormalizedProgressForAllObjectives() const {
    Number progress = 0;
    Number quantity = 0;
    for (const auto& [context, objectives] : m_trackedObjectives) {
        for (const TrackedObjective* objective : objectives) {
            progress += objective->Progress.Value();
            quantity += objective->TargetProgress();
        }
    }
    // Larger objectives weigh more: 5 of 10 and 0 of 30 give 5 / 40. Without any quantity the
    // result is 0, which avoids a division by zero.
    return quantity > 0 ? progress / quantity : 0;
}

void ObjectivesProgress::IncreaseObjectiveTypeQuantity(std::string_view context) {
    const TrackedObjectivesOfContext* const objectives = m_trackedObjectives.Find(context);
    if (!objectives || objectives->empty() || !m_data.ObjectiveTypeFromContext(context)) return;
    for (TrackedObjective* objective : *objectives) {
        // Objectives of a later priority keep their quantity. As the list is sorted, the loop can
        // end at the first of them.
        if (objective->Data().Priority() != objectives->front()->Data().Priority()) break;
        objective->AdjustObjectiveQuantity(1);
        m_listener.ObjectiveChanged(context, objective->Remaining(), false);
    }
}

void ObjectivesProgress::AddCompletionLockingEntity(std::string_view context, IEntity& entity) {
    // An entity that is added twice has two entries, and each removal takes out one, so the lock
    // holds until both are gone.
    m_completionLockingEntities[context].push_back(&entity);
}

// What was reached while the lock was held is completed now: nothing else might ever count again.
void ObjectivesProgress::RemoveCompletionLockingEntity(std::string_view context, IEntity& entity) {
    std::vector<IEntity*>* const entities = m_completionLockingEntities.Find(context);
    if (!entities) return;
    const auto found = std::find(entities->begin(), entities->end(), &entity);
    if (found == entities->end()) return;
    entities->erase(found);
    // Other entities may still hold the context, so only the removal of the last entry goes on to
    // complete anything.
    if (!entities->empty() || !m_trackedObjectives.Contains(context)) return;
    for (TrackedObjective* objective : m_trackedObjectives.At(context)) objective->CompleteIfReached();
}

bool ObjectivesProgress::IsCompletionLocked(std::string_view context) const {
    const std::vector<IEntity*>* const entities = m_completionLockingEntities.Find(context);
    // A context whose last lock was removed keeps an empty list, so finding the list isn't enough.
    return entities && !entities->empty();
}

bool ObjectivesProgress::AreContextObjectivesComplete(std::string_view context) const {
    const TrackedObjectivesOfContext& objectives = m_trackedObjectives.At(context);
    return std::all_of(objectives.begin(), objectives.end(),
                       [](const TrackedObjective* objective) { return objective->IsCompleted.Value(); });
}

bool ObjectivesProgress::AreAllObjectivesComplete() const {
    return std::all_of(m_trackedObjectives.begin(), m_trackedObjectives.end(),
                       [this](const auto& entry) { return AreContextObjectivesComplete(entry.first); });
}

bool ObjectivesProgress::AnyNonOptionalObjectivesRemaining() const {
    for (const auto& [context, objectives] : m_trackedObjectives) {
        for (const TrackedObjective* objective : objectives) {
            if (!objective->IsCompleted.Value() && !objective->Data().OptionalObjective()) return true;
        }
    }
    return false;
}

// Runs when any objective changes and ignores the new value, working the state out from all
// objectives instead. Contexts that were complete before are therefore reported again.
void ObjectivesProgress::OnObjectiveCompletedChanged(bool) {
    bool isAnyComplete = false;
    for (const auto& [context, objectives] : m_trackedObjectives) {
        // An objective counts as complete even if an optional one of the same context is still open.
        isAnyComplete |= std::ranges::any_of(objectives, [](const TrackedObjective* objective) {
            return objective->IsCompleted.Value() && !objective->Data().OptionalObjective();
        });
        if (!AreContextObjectivesComplete(context)) continue;
        isAnyComplete = true;
        StopTrackingContext(context);
        m_listener.ObjectiveCompletenessChanged(context, true);
    }
    // The first test matters when there are only optional objectives: none of those is required,
    // so the level would otherwise count as won before any context was complete.
    if (!isAnyComplete || AnyNonOptionalObjectivesRemaining()) return;
    m_listener.AllObjectivesCompleted();
    for (const auto& [context, objectives] : m_trackedObjectives) {
        for (TrackedObjective* objective : objectives) {
            // Optional objectives that are still open are switched off, so Collect and CountOne
            // pass over them once the level is won.
            if (!objective->IsCompleted.Value()) objective->Enabled.SetValue(false);
        }
    }
    m_isComplete = true;
}

// Sends the piece to the first objective of that context that takes it; a piece never counts for two.
void ObjectivesProgress::Collect(const std::string& context, IEntity& entity) {
    for (TrackedObjective* objective : GetValidObjectivesForContext(context)) {
        if (!objective->Enabled.Value()) continue;
        if (objective->TryCollect(entity, [this](const EntityClaimInformation& claim) { OnReachedObjectiveTarget(claim); })) return;
    }
}

void ObjectivesProgress::CountOne(const std::string& context) {
    // Unlike Collect, this doesn't stop at the first objective: each enabled one in the group
    // advances. The step is 1 whatever the entity's Value says.
    for (TrackedObjective* objective : GetValidObjectivesForContext(context)) {
        if (!objective->Enabled.Value()) continue;
        objective->UpdateProgress(1);
        if (objective->IsLevelObjective()) m_listener.ObjectiveChanged(context, objective->Remaining(), false);
    }
}

void ObjectivesProgress::OnReachedObjectiveTarget(const EntityClaimInformation& claim) {
    if (claim.claimValue == 0) return;
    TrackedObjective& objective = claim.claimer->Objective();
    objective.UpdateProgress(claim.claimValue);
    // The remaining quantity and the collected piece are reported for level objectives only. An
    // entity's own objective advances without these two calls.
    if (!objective.IsLevelObjective()) return;
    m_listener.ObjectiveChanged(claim.claimContext, objective.Remaining(), false);
    m_listener.ObjectiveCollected(claim.claimContext);
}

}  // namespace match3
