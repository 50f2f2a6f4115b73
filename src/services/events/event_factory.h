#pragma once

#include "services/events/content/component_proxy.h"
#include "services/events/content/event_component.h"
#include "services/events/saved/saved_data_model.h"

namespace dlc {
struct EventModel;
}

namespace events {

class Event;
class EventService;

using EventFactoryDelegate = std::function<std::shared_ptr<Event>(EventService&)>;

// Knows the kinds of event by the media types of their content.
class EventFactory {
public:
    // Adds a kind under a key such as "theming.event.kq.v1". The first of a key stays.
    void Register(std::string_view typeAndVersion, EventFactoryDelegate create);
    bool IsRegistered(std::string_view mediaType) const { return m_registeredFactoryDelegates.Contains(mediaType); }
    void Reset();

    // All media types, joined by commas; as they were when it was first asked.
    const std::string& GetEventAcceptHeaders();
    std::string BuildEventAcceptHeaders() const;

    // Makes an event; none for an unknown media type, and for content that the event doesn't take.
    std::shared_ptr<Event> CreateEvent(EventService& eventService, const dlc::EventModel& model) const;

private:
    engine::OrderedMap<std::string, EventFactoryDelegate> m_registeredFactoryDelegates;
    std::string m_eventsAcceptHeaders;
};

// All that the game has told the framework about its events.
struct EventTypes {
    EventFactory Events;
    ComponentFactory Components;
    ComponentProxyFactory Proxies;
    SavedDataModelFactory SavedData;
};

}  // namespace events
