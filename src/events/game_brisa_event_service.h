#pragma once

#include "engine/base/ordered.h"
#include "events/end_of_content_event.h"
#include "framework/services/service.h"

namespace events {

// The events that run beside the game. There are none yet, so nobody takes what is collected.
class GameBrisaEventService : public framework::IService, public IGameBrisaEventService {
public:
    void AddEvent(IEvent& event) { m_events.Add(&event); }

    engine::List<IEvent*> GetAllEvents() const override { return m_events; }
    engine::Maybe<IEndOfContentEvent> GetEarliestEndOfContentEvent() const override { return {}; }
    void CollectItems(const engine::OrderedMap<std::string, int>&) {}

private:
    engine::List<IEvent*> m_events;
};

}  // namespace events
