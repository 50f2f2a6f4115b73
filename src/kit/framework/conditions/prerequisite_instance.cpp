/*
 * Ties followed prerequisites to a callback service that reports when one of them may have
 * changed. RegisterWith hands the service the prerequisite paired with the object's own
 * EvaluationCallback, and UnregisterFrom names the same pair again. A list registers itself, not
 * its instances, so the overall result is worked out along with the instance that changed.
 */
#include "kit/framework/conditions/prerequisite_instance.h"

#include "kit/foundation/log_utils.h"

namespace framework {

void PrerequisiteInstanceBase::EvaluationCallback(const IPrerequisite& prerequisite) {
    if (&prerequisite != m_prerequisite.get()) {
        foundation::LogUtils::ErrorLog("EvaluationCallback called with non-matching prerequisite");
    }
    Evaluate();
}

void PrerequisiteInstanceBase::RegisterWith(PrerequisiteCallbackServiceBase& service) {
    service.RegisterPrerequisiteForCallback({m_prerequisite, {this, &PrerequisiteInstanceBase::EvaluationCallback}});
}

void PrerequisiteInstanceBase::UnregisterFrom(PrerequisiteCallbackServiceBase& service) {
    service.UnregisterPrerequisiteForCallback({m_prerequisite, {this, &PrerequisiteInstanceBase::EvaluationCallback}});
}

std::shared_ptr<PrerequisiteInstanceBase> PrerequisiteInstanceListBase::GetPrerequisiteInstance(const IPrerequisite& prerequisite) const {
    // Compares addresses, so an equal prerequisite held in another object is not found.
    const auto found = std::find_if(m_prerequisites.begin(), m_prerequisites.end(),
                                    [&](const auto& instance) { return instance->Prerequisite().get() == &prerequisite; });
    return found == m_prerequisites.end() ? nullptr : *found;
}

void PrerequisiteInstanceListBase::EvaluationCallback(const IPrerequisite& prerequisite) {
    // Evaluate(true) covers all instances, so the reported prerequisite need not be looked up in
    // this mode.
    if (m_callbackEvaluationMode == CallbackResponseModeEnum::EvaluateAll) {
        Evaluate(true);
        return;
    }
    const auto instance = GetPrerequisiteInstance(prerequisite);
    if (!instance) {
        foundation::LogUtils::ErrorLog("Got Evaluation Callback for prerequisite that doesn't have an instance in the list");
    }
    instance->Evaluate();
    // Comes after the instance's own evaluation, because false makes the overall result from the
    // instances as they stand.
    Evaluate(false);
}

void PrerequisiteInstanceListBase::RegisterWith(PrerequisiteCallbackServiceBase& service) {
    // Covers the instances in the list at this moment; adding an instance does not register it.
    for (const auto& instance : m_prerequisites) {
        service.RegisterPrerequisiteForCallback({instance->Prerequisite(), {this, &PrerequisiteInstanceListBase::EvaluationCallback}});
    }
}

void PrerequisiteInstanceListBase::UnregisterFrom(PrerequisiteCallbackServiceBase& service) {
    for (const auto& instance : m_prerequisites) {
        service.UnregisterPrerequisiteForCallback({instance->Prerequisite(), {this, &PrerequisiteInstanceListBase::EvaluationCallback}});
    }
}

}  // namespace framework
