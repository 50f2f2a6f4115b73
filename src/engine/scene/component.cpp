/*
 * Links a component to its stage through the object that holds it: switching it on or off and
 * starting routines both go to the stage's schedule. All of this needs m_object to be set.
 */
#include "engine/scene/component.h"

#include "engine/base/log.h"
#include "engine/data/type_registry.h"
#include "engine/scene/schedule.h"

namespace engine {

Engine& Component::GetEngine() const { return m_object->GetStage().GetEngine(); }

void Component::SetEnabled(bool enabled) {
    // Set before the schedule is told, so whatever it calls already sees the new state.
    m_isEnabled = enabled;
    if (enabled) {
        m_object->GetStage().m_schedule->Enable(*this);
    } else {
        m_object->GetStage().m_schedule->Disable(*this);
    }
}

bool Component::IsActiveAndEnabled() const { return m_isEnabled && m_object->IsActiveInHierarchy(); }

std::shared_ptr<RoutineHandle> Component::StartRoutine(Routine routine) {
    m_hostsRoutines = true;
    return m_object->GetStage().m_schedule->routines.Start(*this, std::move(routine));
}

void LogCurrentError(const Component& component, std::string_view call) {
    LogCurrentError(component.Object().PathText() + ": " + TypeRegistry::NameOf(component) + "." + std::string(call));
}

}  // namespace engine
