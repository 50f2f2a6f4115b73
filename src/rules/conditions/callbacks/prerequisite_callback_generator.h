#pragma once

#include <functional>

#include "engine/base/list.h"
#include "kit/framework/conditions/prerequisite_callbacks.h"

namespace conditions {

// A list of registrations whose callbacks may register and unregister. What they change takes effect when all have been called, removals
// first; a change and its opposite cancel each other.
class PrerequisiteRegistrations {
public:
    using Pair = framework::PrerequisiteDelegatePair;

    virtual ~PrerequisiteRegistrations() = default;

    void Register(const Pair& pair);
    // Takes a registration out, and tells whether it is out by now.
    bool Unregister(const Pair& pair);

protected:
    const engine::List<Pair>& Pairs() const { return m_pairs; }
    // Calls for each registration, in the order in which they were made.
    void Visit(const std::function<void(const Pair&)>& call);

    virtual void OnAdded(const Pair&) {}
    virtual void OnRemoved(const Pair&) {}

private:
    void ApplyPendingActions();

    engine::List<Pair> m_pairs;
    engine::List<Pair> m_pendingAddition, m_pendingRemoval;
    int m_iterating = 0;  // how many notifications run, as one may arise inside another
};

// Calls back all who have registered, whenever its owner says so.
class PrerequisiteCallbackGenerator : public PrerequisiteRegistrations {
public:
    void Invoke();

protected:
    virtual void OnWillInvokeForPrerequisite(const framework::IPrerequisite&) {}
};

// Calls back at a tap on the tutorial's prompt, when the conditions that wait for one are met.
class TapToContinueCallbackGenerator : public PrerequisiteCallbackGenerator {
protected:
    void OnWillInvokeForPrerequisite(const framework::IPrerequisite& prerequisite) override;
};

}  // namespace conditions
