#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

#include "engine/base/listeners.h"
#include "kit/framework/conditions/prerequisite.h"

namespace framework {

// Called when something that the prerequisite depends on may have changed. Equal means same object and same function.
using PrerequisiteEvaluationDelegate = engine::Listener<const IPrerequisite&>;

// A callback and the prerequisite for which it is registered.
struct PrerequisiteDelegatePair {
    std::shared_ptr<const IPrerequisite> prerequisite;
    PrerequisiteEvaluationDelegate delegate;

    friend bool operator==(const PrerequisiteDelegatePair&, const PrerequisiteDelegatePair&) = default;
};

// Knows which events of the game concern prerequisites of one kind, and calls back on them.
class IPrerequisiteCallbackLinkup {
public:
    virtual ~IPrerequisiteCallbackLinkup() = default;
    // Begins to call back when the prerequisite may have changed; false when this link can't do so for it.
    virtual bool LinkPrerequisiteCallbacks(const PrerequisiteDelegatePair& registration) = 0;
    // Stops calling back for a prerequisite. False when this link had no such callback; then the next link is asked.
    virtual bool UnlinkPrerequisiteCallbacks(const PrerequisiteDelegatePair& registration) = 0;
};

// Spares those who follow a goal from asking every frame. A prerequisite goes to the link for its class, if there is one and
// it takes it, and otherwise to the general one.
class PrerequisiteCallbackServiceBase {
public:
    virtual ~PrerequisiteCallbackServiceBase() = default;

    bool RegisterPrerequisiteForCallback(const PrerequisiteDelegatePair& registration);
    bool UnregisterPrerequisiteForCallback(const PrerequisiteDelegatePair& registration);

protected:
    // The links for single classes of prerequisites, and the general one. The subclass makes them.
    std::unordered_map<std::type_index, std::unique_ptr<IPrerequisiteCallbackLinkup>> m_typeLinkups;
    std::unique_ptr<IPrerequisiteCallbackLinkup> m_evaluatedLinkup;

private:
    IPrerequisiteCallbackLinkup* LinkupFor(const IPrerequisite& prerequisite) const;
};

}  // namespace framework
