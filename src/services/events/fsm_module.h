#pragma once

#include <functional>
#include <vector>

#include "engine/base/ref.h"
#include "services/events/event_module.h"
#include "services/events/ievent.h"

namespace events {

class InboxModule;

struct DefaultEventStates {
    static constexpr const char* LoadingStateId = "LoadingState";
    static constexpr const char* AnnouncementStateId = "AnnouncementState";
    static constexpr const char* ActiveStateId = "ActiveState";
    static constexpr const char* EndingStateId = "EndingState";
    static constexpr const char* TerminatedStateId = "TerminatedState";
};

struct FSMTransition {
    std::string DestinationStateId;
    std::function<bool()> TransitionRule;
};

// The callbacks of one state; each may be absent.
struct FSMCallbacks {
    std::function<void()> onEnter;
    std::function<void()> onUpdate;
    std::function<void()> onExit;
};

struct FSMState {
    std::string Id;
    EventStateCategory Category{};
    std::vector<FSMTransition> Transitions;  // in the order in which their rules are tried; the first that holds is taken
    FSMCallbacks Callbacks;
};

// The states that an event goes through. It isn't saved: after a restart it runs through them again, and the inbox keeps the
// player from being told twice.
class FSMModule : public EventModule {
public:
    FSMModule(std::string id, InboxModule& inboxModule) : m_id(std::move(id)), m_inboxModule(inboxModule) {}

    // States are added before Initialise.
    void AddInitialState(FSMState state);
    void AddState(FSMState state);
    // Whether the machine can run; what it lacks is logged.
    bool IsValid() const;

    engine::Maybe<const FSMState> GetStateById(std::string_view id) const { return m_states.Find(id); }
    engine::Maybe<const FSMState> CurrentState() const { return GetStateById(m_currentStateId); }

    void Initialise() override;
    // Follows transitions until none holds; only the state where it stops is updated.
    void Update() override;

private:
    engine::Maybe<const FSMState> GetNextState(const FSMState& state) const;
    void TransitionToState(const FSMState& next);
    void TryTriggerNotifications(const FSMState& next);

    const std::string m_id;
    InboxModule& m_inboxModule;
    engine::OrderedMap<std::string, FSMState> m_states;
    std::string m_currentStateId;
    std::string m_initialStateId;
};

}  // namespace events
