#include "services/events/event_factory.h"

#include "services/events/event.h"
#include "services/events/event_log.h"

namespace events {

void EventFactory::Register(std::string_view typeAndVersion, EventFactoryDelegate create) {
    const std::string mediaType = fmt::format("application/vnd.quorvel.events.{}+json", typeAndVersion);
    if (m_registeredFactoryDelegates.TryAdd(mediaType, std::move(create))) return;
    EventLog().ErrorFormat("[EventService] Event with accept header '{}' is already registered", mediaType);
}

void EventFactory::Reset() {
    m_registeredFactoryDelegates.Clear();
    m_eventsAcceptHeaders.clear();
}

const std::string& EventFactory::GetEventAcceptHeaders() {
    if (m_eventsAcceptHeaders.empty()) m_eventsAcceptHeaders = BuildEventAcceptHeaders();
    return m_eventsAcceptHeaders;
}

std::string EventFactory::BuildEventAcceptHeaders() const {
    std::string joined;
    for (const auto& [mediaType, create] : m_registeredFactoryDelegates) joined += (joined.empty() ? "" : ",") + mediaType;
    return joined;
}

EventPtr EventFactory::CreateEvent(EventService& eventService, const dlc::EventModel& model) const {
    const EventFactoryDelegate* const create = m_registeredFactoryDelegates.Find(model.ContentType);
    const EventPtr event = create ? (*create)(eventService) : nullptr;
    return event && event->UpdateData(model) ? event : nullptr;
}

}  // namespace events
