#include "rules/conditions/callbacks/prerequisite_callback_generator.h"

#include "rules/conditions/types/trigger_prerequisites.h"

namespace conditions {

void PrerequisiteRegistrations::Register(const Pair& pair) {
    if (m_iterating == 0) {
        m_pairs.Add(pair);
        OnAdded(pair);
    } else if (!m_pendingRemoval.Remove(pair)) {
        m_pendingAddition.Add(pair);
    }
}

bool PrerequisiteRegistrations::Unregister(const Pair& pair) {
    if (m_iterating > 0) {
        if (!m_pendingAddition.Remove(pair) && m_pairs.Contains(pair)) m_pendingRemoval.Add(pair);
        return false;
    }
    if (!m_pairs.Remove(pair)) return false;
    OnRemoved(pair);
    return true;
}

void PrerequisiteRegistrations::Visit(const std::function<void(const Pair&)>& call) {
    ++m_iterating;
    for (const Pair& pair : m_pairs) engine::Guarded("A condition's callback", [&] { call(pair); });
    if (--m_iterating == 0) ApplyPendingActions();
}

void PrerequisiteRegistrations::ApplyPendingActions() {
    for (const Pair& pair : std::exchange(m_pendingRemoval, {})) Unregister(pair);
    for (const Pair& pair : std::exchange(m_pendingAddition, {})) Register(pair);
}

void PrerequisiteCallbackGenerator::Invoke() {
    Visit([this](const Pair& pair) {
        OnWillInvokeForPrerequisite(*pair.prerequisite);
        pair.delegate(*pair.prerequisite);
    });
}

void TapToContinueCallbackGenerator::OnWillInvokeForPrerequisite(const framework::IPrerequisite& prerequisite) {
    if (dynamic_cast<const TapToContinueTriggerPrerequisite*>(&prerequisite)) TriggerPrerequisiteUtils::Trigger(prerequisite);
}

}  // namespace conditions
