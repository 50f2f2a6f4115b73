#pragma once

#include <memory>
#include <string>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "kit/framework/conditions/prerequisite_callbacks.h"

namespace framework {

// A prerequisite that somebody follows over time: remembers whether it is met and how far it has come.
class PrerequisiteInstanceBase : public engine::Living {
public:
    explicit PrerequisiteInstanceBase(std::shared_ptr<const IPrerequisite> prerequisite) : m_prerequisite(std::move(prerequisite)) {}

    const std::shared_ptr<const IPrerequisite>& Prerequisite() const { return m_prerequisite; }
    virtual bool Met() const = 0;
    virtual float Progress() const = 0;
    virtual float ProgressWeight() const { return m_progressWeight; }
    virtual void Evaluate() = 0;

    // Called when the prerequisite may have changed: evaluates it. The prerequisite of another instance is an error.
    void EvaluationCallback(const IPrerequisite& prerequisite);

    void RegisterWith(PrerequisiteCallbackServiceBase& service);
    void UnregisterFrom(PrerequisiteCallbackServiceBase& service);

protected:
    float m_progressWeight = 0;

private:
    const std::shared_ptr<const IPrerequisite> m_prerequisite;
};

// Follows several prerequisites with an overall result, such as the goals of a tutorial's step.
class PrerequisiteInstanceListBase : public engine::Living {
public:
    // What is evaluated anew when a callback for one of the prerequisites comes: that one alone, or all.
    enum class CallbackResponseModeEnum { EvaluateOneAndCheckAll, EvaluateAll };

    PrerequisiteInstanceListBase(std::string name, CallbackResponseModeEnum callbackEvaluationMode)
        : m_name(std::move(name)), m_callbackEvaluationMode(callbackEvaluationMode) {}

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }

    const engine::List<std::shared_ptr<PrerequisiteInstanceBase>>& Instances() const { return m_prerequisites; }
    // The instance of a prerequisite; none when it is not in the list.
    std::shared_ptr<PrerequisiteInstanceBase> GetPrerequisiteInstance(const IPrerequisite& prerequisite) const;
    void AddPrerequisiteInstance(std::shared_ptr<PrerequisiteInstanceBase> instance) { m_prerequisites.Add(std::move(instance)); }
    void RemovePrerequisiteInstance(const std::shared_ptr<PrerequisiteInstanceBase>& instance) { m_prerequisites.Remove(instance); }

    virtual bool Met() const = 0;
    virtual float Progress() const = 0;
    // Works out the overall result, from the instances as they are or evaluated anew.
    virtual void Evaluate(bool evaluatePrerequisites) = 0;
    // Called when one of the prerequisites may have changed; one that is not in the list is an error.
    void EvaluationCallback(const IPrerequisite& prerequisite);

    // Raised with whether all is met, and with the progress.
    engine::Listeners<PrerequisiteInstanceListBase&, bool, float> ProgressChangedEvent;

    void RegisterWith(PrerequisiteCallbackServiceBase& service);
    void UnregisterFrom(PrerequisiteCallbackServiceBase& service);

protected:
    void InvokeProgressChangedEvent() { ProgressChangedEvent.Raise(*this, Met(), Progress()); }

private:
    std::string m_name;
    const CallbackResponseModeEnum m_callbackEvaluationMode;
    engine::List<std::shared_ptr<PrerequisiteInstanceBase>> m_prerequisites;
};

}  // namespace framework
