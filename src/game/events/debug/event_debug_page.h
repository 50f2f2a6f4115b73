#pragma once

#include "game/events/debug/event_info_console.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/menu_note.h"
#include "services/events/event_service.h"

namespace debug {
class GenericIntDebugItem;
}

namespace events {

// Base of the testers' pages about one kind of event. The page tells what there is, or that there is none, and a row changes how
// much the player has collected. `assets/Debug/Events/Page` is the template to start from.
class EventDebugPage : public debug::DebugMenuPage {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

    // The page can be about one event or none; or about all of a kind, the earliest first, with what the page has to add about each.
    void Setup(engine::Ref<Event> event);
    template <class T>
    void SetupAll(std::string (*getAdditionalData)(const T&) = [](const T&) { return std::string(); });
    // Says, after SetupAll, which of the events, if any, the rows and buttons are about.
    void SetupProgress(engine::Ref<Event> event);
    // The first item that the event collects, which the page's row changes.
    const std::string& CollectableItem() const { return m_item; }
    EventInfoConsole& Console() const { return *m_eventInfoConsole; }

    // Called when the tester has changed what is collected.
    virtual void OnProgressMade() { Console().Refresh(); }

    void Tell(const std::string& text) const { debug::MenuNote::Show(Object().GetStage(), text); }

    // The earliest event of a kind that has not terminated; there may be none.
    template <class T>
    static engine::Ref<T> GetEarliestEvent() {
        return foundation::ServiceManager::Get<EventService>()->GetEarliestEventByType<T>().get();
    }

private:
    using Events = engine::List<engine::Ref<Event>>;

    template <class T>
    static Events GetAllEventsOfType();
    void Setup(Events events);
    void ShowContent(bool hasEvent);
    void SetupCollectableItems(Event& event);

    engine::Ref<engine::SceneObject> m_noEventRoot, m_hasEventRoot;
    engine::Ref<debug::GenericIntDebugItem> m_progressDebug;  // absent on a page that changes nothing
    engine::Ref<EventInfoConsole> m_eventInfoConsole;
    std::string m_item;
};

template <class T>
void EventDebugPage::SetupAll(std::string (*getAdditionalData)(const T&)) {
    const Events events = GetAllEventsOfType<T>();
    Console().AdditionalDataForAllEvents.clear();
    for (const auto& event : events) Console().AdditionalDataForAllEvents.Add(getAdditionalData(dynamic_cast<const T&>(*event)));
    Setup(events);
}

template <class T>
EventDebugPage::Events EventDebugPage::GetAllEventsOfType() {
    Events found;
    for (const auto& [id, event] : foundation::ServiceManager::Get<EventService>()->GetAllEvents()) {
        if (dynamic_cast<const T*>(event.get())) found.Add(*event);
    }
    std::ranges::stable_sort(found, {}, [](const engine::Ref<Event>& event) { return event->StartTime(); });
    return found;
}

}  // namespace events
