#pragma once

#include <functional>

#include "engine/base/list.h"
#include "kit/framework/conditions/prerequisite_callbacks.h"

namespace conditions {

// Registrations whose callbacks may register and unregister. What they change takes effect when all have been called, removals
// first; a change and its opposite cancel each other.
class PrerequisiteRegistrations {
public:
    using Pair = framework::PrerequisiteDelegatePair;

    virtual ~PrerequisiteRegistrations() = default;

    void Register(const Pair& pair);
    // Whether it has been taken out by now.
    bool Unregister(const Pair& pair);

protected:
    const engine::List<Pair>& Pairs() const { return m_pairs; }
    // In the order of registration.
    void Visit(const std::function<void(const Pair&)>& call);

    virtual void OnAdded(const Pair&) {}
    virtual void OnRemoved(const Pair&) {}

private:
    void ApplyPendingActions();

    engine::List<Pair> m_pairs;
    engine::List<Pair> m_pendingAddition, m_pendingRemoval;
    int m_iterating = 0;  // one notification may arise inside another
};

// Calls back all who have registered, whenever its owner says so.
class PrerequisiteCallbackGenerator : public PrerequisiteRegistrations {
public:
    void Invoke();

protected:
    virtual void OnWillInvokeForPrerequisite(const framework::IPrerequisite&) {}
};

// One that stands for an event: the trigger conditions among those registered are met by then.
class TriggeringPrerequisiteCallbackGenerator : public PrerequisiteCallbackGenerator {
protected:
    void OnWillInvokeForPrerequisite(const framework::IPrerequisite& prerequisite) override;
    virtual bool ShouldTriggerPrerequisite(const framework::IPrerequisite&) const { return true; }
};

// Invoked by a tap on the tutorial's prompt.
class TapToContinueCallbackGenerator : public TriggeringPrerequisiteCallbackGenerator {
protected:
    bool ShouldTriggerPrerequisite(const framework::IPrerequisite& prerequisite) const override;
};

}  // namespace conditions
