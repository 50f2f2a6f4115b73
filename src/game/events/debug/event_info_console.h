#pragma once

#include "engine/scene/component.h"
#include "services/events/event.h"

namespace engine {
class Label;
}

namespace events {

// Reports in plain text on one event, or on several one after another: its state, its times, how far the player is, and the
// entries of its inbox.
class EventInfoConsole : public engine::Component, public engine::IUpdated {
public:
    // What the page has to add: about the one event, and about each of several. Set these before the events.
    std::string AdditionalData;
    engine::List<std::string> AdditionalDataForAllEvents;

    void Setup(Event& event);
    void Setup(engine::List<engine::Ref<Event>> events);
    // Makes the next Refresh show this event alone.
    void SetEvent(Event& event) { m_event = event; }
    void Refresh();
    void CopyContentToClipboard();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void RefreshAll();

    engine::Ref<engine::Label> m_eventInfo;
    bool m_refreshOverTime = false;
    float m_refreshTime = 1;  // seconds
    float m_currentRefreshTime = 0;

    engine::Ref<Event> m_event;
    engine::List<engine::Ref<Event>> m_events;
};

}  // namespace events
