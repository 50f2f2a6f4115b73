#pragma once

#include "game/events/end_of_content_event.h"
#include "kit/framework/services/service.h"

namespace events {

// The events that run beside the game. Nothing makes any yet.
class GameBrisaEventService : public framework::IService, public IGameBrisaEventService {
public:
    void AddEvent(IEvent& event) { m_events.Add(&event); }

    engine::List<IEvent*> GetAllEvents() const override { return m_events; }
    engine::Maybe<IEndOfContentEvent> GetEarliestEndOfContentEvent() const override { return {}; }
    engine::Maybe<IEvent> GetEventById(std::string_view id) const {
        const auto found = std::ranges::find(m_events, id, &IEvent::Id);
        return found != m_events.end() ? *found : nullptr;
    }

    // Now, where a screen must not act on an event that has just ended.
    void ForceUpdateAllIndividualEvents() {
        for (IEvent* event : m_events) event->Update();
    }

    // For those that are active.
    void CollectItems(const engine::OrderedMap<std::string, int>& items) {
        for (IEvent* event : m_events) {
            if (event->StateCategory() == EventStateCategory::Active) event->CollectItems(items);
        }
    }

private:
    engine::List<IEvent*> m_events;
};

}  // namespace events
