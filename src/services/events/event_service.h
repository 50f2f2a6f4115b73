#pragma once

#include "kit/foundation/service_manager.h"
#include "services/events/content/event_catalogs.h"
#include "services/events/event.h"
#include "services/events/event_factory.h"
#include "services/events/saved/events_player_state.h"

namespace backend {
class GameManagerService;
}

namespace dlc {
class ContentEngineService;
}

namespace engine {
class Drawing;
}

namespace framework {
class ITimeProvider;
}

namespace events {

// What the service and its events work with. All of it outlives the service.
struct EventServiceSetup {
    EventTypes& types;
    backend::GameManagerService& gameManagerService;
    dlc::ContentEngineService& contentEngineService;
    const framework::ITimeProvider& timeService;
    dlc::IDLCService& dlcService;
    engine::Drawing& drawing;
};

// The live events of the present player, kept in step with the content engine's catalog.
class EventService : public engine::Living, public foundation::IService {
public:
    using Events = engine::OrderedMap<std::string, EventPtr>;  // by content id
    using Scores = engine::OrderedMap<std::string, int>;

    explicit EventService(EventServiceSetup setup);

    // Allows the events to be updated; until then none is.
    void CompleteInitialisation();
    bool IsInitialised() const { return m_permitEventUpdates; }
    // Whether the backend has told which events this player has. What was stored before another device's game came doesn't count.
    bool HasCalendar() const { return m_hasCalendar; }
    // Takes over the catalog's events; false, and they stay as they are, when the catalog isn't the backend's.
    bool RefreshEventsFromContentEngine();
    // Updates all events, but not while the catalog may be out of date, on the player's return.
    void UpdateEvents();
    // Releases all events; their saved data stays.
    void Reset();

    const Events& GetAllEvents() const { return m_eventsById; }
    EventPtr GetEventById(std::string_view id) const;
    Events GetEventsInStateCategory(EventStateCategory category) const;
    Events GetLoadingEvents() const { return GetEventsInStateCategory(EventStateCategory::Loading); }
    Events GetAnnouncingEvents() const { return GetEventsInStateCategory(EventStateCategory::Announcement); }
    Events GetActiveEvents() const { return GetEventsInStateCategory(EventStateCategory::Active); }
    Events GetEndingEvents() const { return GetEventsInStateCategory(EventStateCategory::Ending); }
    Events GetTerminatedEvents() const { return GetEventsInStateCategory(EventStateCategory::Terminated); }
    // Finds the earliest event of exactly that class that isn't past. What the saved game knows to be past is so from the start, before
    // the event has found its state.
    template <class T>
    std::shared_ptr<T> GetEarliestEventByType() const {
        return std::static_pointer_cast<T>(GetEarliestEvent([](const Event& event) { return typeid(event) == typeid(T); }));
    }
    EventPtr GetEarliestEvent(bool (*isMeant)(const Event&)) const;

    // Has all active events collect an item, or several.
    void CollectItemById(const std::string& id, int amount);
    void CollectItems(const ItemAmounts& items);
    // Enters the game's scores, which go by their types, under the ids of the leaderboards that count them.
    void UpdateLeaderboardScores(Scores& scores, const Scores& eventScores) const;

    std::string GetAssetPath(std::string_view eventId, std::string_view assetId) const;
    std::string GetLocalisedText(std::string_view eventId, std::string_view textId) const;

    template <class T>
    T& GetSavedDataOfType(const std::string& eventId) {
        return m_eventsPlayerState.GetOrCreateEventData(eventId)->GetSavedDataOfType<T>();
    }
    engine::Listeners<>& OnSaveDataChanged() { return m_eventsPlayerState.OnSaveDataChanged; }
    // Raised when the backend has taken an event's end. Unless the game is saved now, that end may be reported again after a
    // restart.
    engine::Listeners<> OnEndReported;

    // The events use the next functions.
    const EventServiceSetup& Setup() const { return m_setup; }
    EventsPlayerState& PlayerState() { return m_eventsPlayerState; }
    RuleFunctions& Rules() { return m_ruleFunctions; }
    // Logs a problem in the content of an event, which the text names. Each is logged once, though the content is tried again at
    // every refresh.
    void ReportBrokenContent(const std::string& problem);

private:
    void OnGameReplaced();
    void RefreshEvents(const EventCatalog& catalog);
    void InitialiseEvent(Event& event);
    void PurgeEvent(const std::string& id);

    const EventServiceSetup m_setup;
    EventsPlayerState m_eventsPlayerState;
    AssetsManager m_assetsManager;
    TextManager m_textManager;
    RuleFunctions m_ruleFunctions;
    Events m_eventsById;
    engine::OrderedSet<std::string> m_reportedProblems;
    std::string m_contentUserId;   // the player for whom the events were made
    int m_fetchesBeforeGame = -1;  // how many calendars had been fetched when another device's game came; -1 while none has
    bool m_permitEventUpdates = false;
    bool m_hasCalendar = false;
};

}  // namespace events
