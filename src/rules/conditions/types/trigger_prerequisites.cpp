/*
 * Registers the trigger conditions, describes their data and switches their state through the
 * general condition interface. Events reach a condition through Trigger, after which its IsMet
 * stays true until Reset. Descriptions are built in layers: the base adds the weight, then a keyed
 * kind adds its key.
 */
#include "rules/conditions/types/trigger_prerequisites.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/framework/conditions/prerequisite_instance.h"

namespace conditions {

static const engine::Registered<FlowMessageTriggerPrerequisite> s_flowMessageTrigger;
static const engine::Registered<FlowStateTriggerPrerequisite> s_flowStateTrigger;
static const engine::Registered<GameMessageTriggerPrerequisite> s_gameMessageTrigger;
static const engine::Registered<WorldMessageTriggerPrerequisite> s_worldMessageTrigger;
static const engine::Registered<MatchGameMessageTriggerPrerequisite> s_matchGameMessageTrigger;
static const engine::Registered<TapToContinueTriggerPrerequisite> s_tapToContinueTrigger;

// TapToContinueTriggerPrerequisite uses this as it stands, as it has no key.
void TriggerPrerequisiteBase::Describe(engine::Fields& f) { f("ProgressWeight", m_progressWeight); }

void FlowMessageTriggerPrerequisite::Describe(engine::Fields& f) {
    TriggerPrerequisiteBase::Describe(f);
    f("MessageString", m_key);
}

void FlowStateTriggerPrerequisite::Describe(engine::Fields& f) {
    TriggerPrerequisiteBase::Describe(f);
    f("StateName", m_key);
}

// Shared by the game, world and match messages, which differ in type but not in data.
void MessageServiceTriggerPrerequisiteBase::Describe(engine::Fields& f) {
    TriggerPrerequisiteBase::Describe(f);
    f("Message", m_key);
}

void TriggerPrerequisiteUtils::Trigger(const framework::IPrerequisite& prerequisite) {
    if (const auto* trigger = dynamic_cast<const TriggerPrerequisiteBase*>(&prerequisite)) trigger->Trigger();
}

void TriggerPrerequisiteUtils::Reset(const framework::IPrerequisite& prerequisite) {
    if (const auto* trigger = dynamic_cast<const TriggerPrerequisiteBase*>(&prerequisite)) trigger->Reset();
}

// Resets just the direct members: a trigger inside an ANDPrerequisite keeps its state.
void TriggerPrerequisiteUtils::ResetTriggerPrerequisites(const framework::PrerequisiteCollection& collection) {
    for (const auto& prerequisite : collection.prerequisites) Reset(*prerequisite);
}

void TriggerPrerequisiteUtils::ResetTriggerPrerequisites(const framework::PrerequisiteInstanceListBase& list) {
    // Resets the condition that the instance refers to, not the instance itself.
    for (const auto& instance : list.Instances()) Reset(*instance->Prerequisite());
}

}  // namespace conditions
