#pragma once

#include <memory>
#include <optional>

#include "engine/base/listeners.h"
#include "kit/foundation/json.h"
#include "kit/framework/time/pause.h"
#include "services/events/content/component_proxy.h"
#include "services/events/fsm_module.h"
#include "services/events/inbox_module.h"
#include "services/events/progress/progress_module.h"
#include "services/events/tasks/task_manager.h"

namespace engine {
class Sprite;
struct Pixels;
}  // namespace engine

namespace events {

class EventService;

using EventPlayerData = dlc::EventPlayerDataModel;

// One entry of the server's calendar, and the base of all kinds of live event. Nothing of it is saved but its records; it is
// built from its content at every start.
//
// Any refresh of the catalog may release it. It is marked dead then, so Refs to it are absent and its listeners and tasks end.
// Whoever holds it by shared_ptr can go on reading it, but it gives nothing any more and no longer touches the saved game.
class Event : public engine::Living,
              public virtual IEvent,
              public IEndTimeProvider,
              public ISavedDataLocator,
              public std::enable_shared_from_this<Event> {
public:
    template <class T>
    using Components = engine::OrderedMap<std::string, std::shared_ptr<const T>>;

    // The name is that of the event's kind: "ThemingEvent".
    Event(std::string eventName, EventService& eventService);
    ~Event() override;

    std::string Id() const override { return m_id; }
    const std::string& GetName() const { return m_eventName; }
    engine::DateTime StartTime() const { return m_startTime; }
    engine::DateTime EndTime() const override { return m_endTime; }
    // The time by the trusted clock.
    engine::DateTime UtcNow() const;
    const EventPlayerData& PlayerData() const { return m_playerData; }
    // Sets the league's address until the next content update.
    void SetLeagueUrl(std::string url) { m_playerData.LeagueUrl = std::move(url); }
    bool IsReleased() const { return !IsAlive(); }

    // The event's state; none before it is initialised.
    engine::Maybe<const FSMState> CurrentState() const { return m_fsm.CurrentState(); }
    // The category of that state: Loading before the event is initialised, Terminated once it is released.
    EventStateCategory StateCategory() const override;

    template <class T>
    Components<T> GetComponentsByType() const;
    template <class T>
    std::shared_ptr<const T> TryGetFirstComponentByType() const;
    template <class T>
    std::shared_ptr<const T> TryGetComponentByTypeAndId(std::string_view rel) const;
    // Finds a proxy by its class, a base or an interface.
    template <class T>
    engine::Maybe<T> GetComponentProxyByType() const;
    // The payload of the event's kind; null when the content has none.
    const engine::Value& CustomPayload() const { return m_customPayload; }
    // Reads the payload of the event's kind. One that doesn't fit throws; during UpdateData and Initialise that leaves the event
    // out.
    template <class T>
    T CustomPayloadTo() const {
        return foundation::Json::Deserialize<T>(m_customPayload);
    }
    std::string GetLocalisedText(std::string_view textId) const;
    std::string GetAssetPath(std::string_view assetId) const;
    // Reads a picture from its file with each call; none when that is missing or no picture.
    std::optional<engine::Pixels> GetImageAsset(std::string_view assetId) const;
    std::shared_ptr<engine::Sprite> GetSpriteAsset(std::string_view assetId) const;

    const engine::List<GoalPtr>& Goals() const { return m_progress.Goals(); }
    const engine::List<RewardPtr>& Rewards() const { return m_progress.Rewards(); }
    bool AreAllGoalsComplete() const { return m_progress.AreAllGoalsComplete(); }
    virtual bool HasCompleted() const = 0;
    // Whether the player can still make use of what this event collects.
    virtual bool IsCollecting() const { return StateCategory() != EventStateCategory::Terminated; }
    // What is collected stays pending in the inbox, under the item's id, until the player has seen it.
    void CollectItemById(const std::string& id, int amount) override;
    void CollectItems(const ItemAmounts& items) override;

    // Finds a module by its class, a base or an interface.
    template <class T>
    engine::Maybe<T> GetModule() const;
    InboxModule& Inbox() const { return m_inbox; }
    ProgressModule& Progress() const { return m_progress; }
    TaskManager& Tasks() { return m_taskManager; }
    RuleFunctions& Rules() const;
    EventService& Service() const { return m_eventService; }
    engine::Listeners<>& OnSaveDataChanged() const;
    // Reports a mistake in the content to the studio, once: "reward-1: …". The event goes on with it.
    void ReportSlip(const std::string& slip) const;

    // Only the service calls the next functions. UpdateData is false, and logs why, when the content is of no use.
    bool UpdateData(const dlc::EventModel& model);
    void Initialise();
    void Update() override;
    // Whether the studio has set a later end since the player came to one, and something is left for him to reach. The event is
    // made anew then, as its states only lead forwards.
    bool IsOnAgain() const;
    // Whether the event has begun before its start, because the device's clock was ahead. It is made anew then.
    bool IsOnEarly() const;
    // Whether the player has taken part in this run before, by his saved game. He stays in it, whatever the studio has changed
    // since.
    bool HasBegunForPlayer() const;
    // Whether the event has ended without the player having taken part, by the present clock.
    bool IsMissed() const { return !HasBegunForPlayer() && UtcNow() > m_endTime; }
    // Whether the event is over for the player: he has nothing more to do in it, by the last end that he has come to.
    bool IsPast() const;
    // Whether the event is over but the backend doesn't know that yet, and isn't being told either.
    bool ShouldTerminate() const;
    void TerminateEvent();
    virtual void Release();

protected:
    // Called after every content update; the first comes before the hooks below, when there are no states and no modules of its own.
    virtual void OnDataUpdated() {}
    // The steps in which an event is made, called in this order, once. The modules are initialised before the last.
    virtual void RegisterModules() {}
    virtual void RegisterStates();
    virtual void RegisterRuleFunctions() {}
    virtual void OnInitialise() {}
    virtual void DeregisterRuleFunctions() {}
    // Adds the event's tasks. The framework never calls this: each kind of event does so itself when they are due.
    virtual void RegisterTasks() {}
    // Whether the player has reached all that the event offers, so that a later end would bring him nothing.
    virtual bool HasReachedAll() const { return !Goals().empty() && AreAllGoalsComplete(); }
    // Drops from the saved game what belongs to an end that no longer holds. Everything else that the player has done stays.
    virtual void ForgetEnd();

    // Adds a module. Modules are updated in the order in which they were added. Of two with one base type the first stays, and is returned.
    template <std::derived_from<EventModule> T, class... Args>
    T& AddModule(Args&&... args) {
        return dynamic_cast<T&>(AddModule(std::make_unique<T>(std::forward<Args>(args)...)));
    }
    EventModule& AddModule(std::unique_ptr<EventModule> module);
    void AddGoalsCompletionRule(std::function<bool()> rule) { m_progress.AddGoalsCompletionRule(std::move(rule)); }

    using Transitions = std::vector<FSMTransition>;
    void AddInitialState(std::string id, EventStateCategory category, Transitions transitions, FSMCallbacks callbacks = {});
    void AddState(std::string id, EventStateCategory category, Transitions transitions, FSMCallbacks callbacks = {});
    bool IsDefaultEventLoaded() const;
    bool IsDefaultEventStarted() const { return UtcNow() > m_startTime; }
    // Whether the event's time is over. While the time is uncertain this is false: an event that has ended can't go on, and its end
    // is reported to the backend.
    bool IsDefaultEventEnded() const { return IsTimeCertain() && UtcNow() > m_endTime; }
    bool IsTimeCertain() const;
    bool CanTerminateDefaultEvent() const { return !m_inbox.HasPendingNotifications(); }

    EventSavedData& SavedData() const override;

private:
    void ReadContent(const dlc::EventModel& model);
    void UpdateComponents(const std::vector<engine::Value>& components);
    void RebuildProxies();
    bool IsNextRun() const;
    void KeepToPresentRun();
    void RememberRun();
    void ForgetSavedData();
    void OnTerminatedResult(const TaskWrapperData& output);

    const std::string m_eventName;
    EventService& m_eventService;
    std::string m_id;
    EventPlayerData m_playerData;
    engine::DateTime m_startTime;
    engine::DateTime m_endTime;
    engine::Value m_customPayload;
    // looked up when first needed; a copy of its own once the event is released
    mutable std::shared_ptr<EventSavedData> m_savedData;

    engine::OrderedMap<std::type_index, Components<EventComponent>> m_componentsByType;
    engine::OrderedMap<std::type_index, std::unique_ptr<ComponentProxy>> m_componentProxiesByType;

    engine::OrderedMap<std::type_index, std::unique_ptr<EventModule>> m_modules;  // each module under its base type
    InboxModule& m_inbox;
    ProgressModule& m_progress;
    AnalyticsModule& m_analytics;
    FSMModule& m_fsm;

    TaskManager m_taskManager;
    TaskWrapperPtr m_terminateEventTask;
    framework::PauseAfterFailures m_terminateEventPause;
};

using EventPtr = std::shared_ptr<Event>;

// Holds an event for whoever needs it for longer than a call: a popup, a ceremony.
template <std::derived_from<Event> T>
std::shared_ptr<T> Hold(T& event) {
    return {event.shared_from_this(), &event};
}

template <class T>
Event::Components<T> Event::GetComponentsByType() const {
    Components<T> found;
    if (const auto* const components = m_componentsByType.Find(typeid(T))) {
        for (const auto& [rel, component] : *components) found.Set(rel, std::static_pointer_cast<const T>(component));
    }
    return found;
}

template <class T>
std::shared_ptr<const T> Event::TryGetFirstComponentByType() const {
    const auto* const components = m_componentsByType.Find(typeid(T));
    return components ? std::static_pointer_cast<const T>(components->begin()->second) : nullptr;
}

template <class T>
std::shared_ptr<const T> Event::TryGetComponentByTypeAndId(std::string_view rel) const {
    const auto* const components = m_componentsByType.Find(typeid(T));
    const auto* const component = components ? components->Find(rel) : nullptr;
    return component ? std::static_pointer_cast<const T>(*component) : nullptr;
}

template <class T>
engine::Maybe<T> Event::GetComponentProxyByType() const {
    for (const auto& [type, proxy] : m_componentProxiesByType) {
        if (T* const found = dynamic_cast<T*>(proxy.get())) return found;
    }
    return {};
}

template <class T>
engine::Maybe<T> Event::GetModule() const {
    for (const auto& [baseType, module] : m_modules) {
        if (T* const found = dynamic_cast<T*>(module.get())) return found;
    }
    return {};
}

}  // namespace events
