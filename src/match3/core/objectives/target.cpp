#include "match3/core/objectives/target.h"

#include "match3/core/entities/entity_position.h"
#include "match3/core/entities/entity_specification.h"
#include "match3/core/entities/entity_unit.h"
#include "match3/core/grid/grid.h"
#include "match3/core/grid/grid_location.h"
#include "match3/core/objectives/objectives_progress.h"
#include "match3/dynamics/damage/health.h"
#include "match3/dynamics/lifecycle/lifecycle.h"
#include "match3/dynamics/lifecycle/modifiers.h"

namespace match3 {

void IEntityTargetModule::Initialise() {
    m_targetAvailabilityCondition.AddCondition(Entity().Match().New<ObservableValueCondition<bool>>(m_locks.Any, false));
    AddInhibitingModifiers(m_targetAvailabilityCondition, Entity(), m_specification.inhibitingModifiers);
}

bool IEntityTargetModule::HasValidTargeter() const {
    return std::any_of(m_targeters.begin(), m_targeters.end(), [](const IEntity* targeter) { return targeter->Valid(); });
}

bool IEntityTargetModule::CanTargetEntity() const {
    const IEntity& entity = Entity();
    return entity.Valid() && !(entity.Lifecycle() && entity.Lifecycle()->ShouldEnd()) && TargetAvailabilityCondition() &&
           (CanAddAdditionalTargeter() || !HasValidTargeter()) && entity.TryGetEntityOnGridState() == EntityOnGridStateEnum::On &&
           !m_disabled;
}

bool IEntityTargetModule::CanAddAdditionalTargeter() const {
    const int targeters = static_cast<int>(m_targeters.size());
    switch (m_specification.multipleTargetingMode) {
        case MultipleTargetingMode::None: return false;
        case MultipleTargetingMode::UntilHealthDepleted: {
            const std::vector<int> healths = Entity().Health() ? Entity().Health()->GetRemainingHealths() : std::vector<int>();
            return std::all_of(healths.begin(), healths.end(), [targeters](int remaining) { return targeters < remaining; });
        }
        case MultipleTargetingMode::UntilObjectiveCompleted: {
            const ObjectivesProgress& progress = Entity().Grid()->Objectives();
            const auto& objectives = progress.GetObjectivesForSpawnerEntity(Entity());
            return std::any_of(objectives.begin(), objectives.end(), [&progress](const TrackedObjective* objective) {
                return progress.GetNumTargetersOfObjectiveEntities(objective->Data().Context()) < objective->Remaining();
            });
        }
    }
    return false;
}

bool IEntityTargetModule::TryTargetEntity(IEntity& targeter) {
    if (!CanTargetEntity()) return false;
    const Maybe<IGridLocation> location = Entity().Grid()->TryGetLocation(Entity().Position().Coordinates());
    if (location) location->UnitsChangedCallbackList.AddListener(*this);
    m_targeters.push_back(&targeter);
    return true;
}

void IEntityTargetModule::ReleaseTargetedEntity(IEntity& targeter) {
    const auto found = std::find(m_targeters.begin(), m_targeters.end(), &targeter);
    if (found != m_targeters.end()) m_targeters.erase(found);
}

void IEntityTargetModule::DecommissionTarget() {
    m_disabled = true;
    OnTargetRejectionRequested.Raise();
}

bool IEntityTargetModule::ForceRetargetingOnGridLocationUnitsChanged() const {
    return m_specification.forceRetargetingOnGridLocationUnitsChanged;
}
bool IEntityTargetModule::AlwaysTrackAsPrioritisedTarget() const { return m_specification.alwaysTrackAsPrioritisedTarget; }
const std::string& IEntityTargetModule::NonObjectivePrioritisedTargetContext() const {
    return m_specification.nonObjectivePrioritisedTargetContext;
}
bool IEntityTargetModule::AlwaysTargetEntityDirectly() const { return m_specification.alwaysTargetEntityDirectly; }

void IEntityTargetModule::ReceiveCallback(IGridLocation& location) {
    if (location.IncomingUnits().empty() && location.OutgoingUnits().empty()) return;
    const std::vector<IEntityUnit*> units = location.AllUnits();
    const auto isForced = [](const IEntityUnit* unit) {
        const Maybe<IEntityTargetModule> target = unit->Entity().Target();
        return target && target->ForceRetargetingOnGridLocationUnitsChanged();
    };
    if (std::none_of(units.begin(), units.end(), isForced)) return;
    for (const IEntityUnit* unit : units) {
        if (unit->Entity().Target() && unit->Entity().Target()->HasValidTargeter()) OnTargetRejectionRequested.Raise();
    }
    location.UnitsChangedCallbackList.RemoveListener(*this);
}

}  // namespace match3
