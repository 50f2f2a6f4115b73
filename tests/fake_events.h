#pragma once

#include "rules/events/end_of_content_event.h"

// An event service that only lists the events that a test has made up.
struct FakeEvents : events::IGameBrisaEventService {
    engine::List<events::IEvent*> all;

    bool HasCalendar() const override { return true; }
    void AddEvent(events::IEvent& event) { all.Add(&event); }
    engine::List<events::IEvent*> GetAllEvents() const override { return all; }
    engine::Maybe<events::IEndOfContentEvent> GetEarliestEndOfContentEvent() const override { return {}; }
};
