/*
 * Lists the events as buttons, narrowed by a state category, and opens the chosen one in an
 * EventView. ShowEvent switches between the list and that view, and having no event means the
 * list. The event service is looked up at each use, so while there is none the list is empty and
 * its light red. EventView rewrites its own text at each update, while most of the detail views
 * made below it show the moment at which they were filled.
 */
#include "services/events/debug/event_service_monitor.h"

#include <fmt/core.h>

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/ui/dropdown.h"
#include "kit/debug/filtered_list_view.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/texts/culture_info.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/events/debug/event_detail_views.h"
#include "services/events/event_service.h"

namespace events {

namespace {

const engine::Registered<EventServiceDebugMenuPage> s_eventServicePage;
const engine::Registered<EventServiceMonitor> s_eventServiceMonitor;
const engine::Registered<EventView> s_eventView;

// Gives none while no service is there, so each caller tests the result first.
engine::Maybe<EventService> MonitoredEvents() { return foundation::ServiceManager::Get<EventService>(); }

void SetLight(engine::Image& light, bool isGreen) { light.SetColour(isGreen ? engine::Colour{0, 1, 0, 1} : engine::Colour{1, 0, 0, 1}); }

// Empty for an event that has no current state.
std::string StateIdOf(const Event& event) { return event.CurrentState() ? event.CurrentState()->Id : std::string(); }

}  // namespace

void EventServiceMonitor::Describe(engine::Fields& f) {
    f("Overview", m_overview)("ListContainer", m_listContainer)("EventButtonTemplate", m_eventButtonTemplate);
    f("EventCategoriesFilter", m_eventCategoriesFilter)("EventIndicator", m_eventIndicator)("ContentIndicator", m_contentIndicator);
    f("EventView", m_eventView)("OnAllEventsClicked", &EventServiceMonitor::OnAllEventsClicked);
    f("OnRefreshEventsFromContentEngineClicked", &EventServiceMonitor::OnRefreshEventsFromContentEngineClicked);
    f("OnUpdateEventsClicked", &EventServiceMonitor::OnUpdateEventsClicked);
}

void EventServiceMonitor::OnCreated() {
    // The options are filled before anyone listens, so filling them can't reach OnCategoryChosen.
    CreateEventCategoriesFilter();
    m_eventCategoriesFilter->Changed().Add(this, &EventServiceMonitor::OnCategoryChosen);
}

void EventServiceMonitor::CreateEventCategoriesFilter() {
    using enum EventStateCategory;
    m_eventCategoriesFilter->SetOptions({"All"});
    for (const EventStateCategory category : {Loading, Announcement, Active, Ending, Terminated}) {
        // The count before the option is added is the index that it will get: "All" has 0, so
        // Loading gets 1 and Terminated 5. Adding the option first would shift each entry by one.
        m_dropdownToCategoryMap.Set(m_eventCategoriesFilter->Options().Count(), category);
        m_eventCategoriesFilter->AddOption(engine::EnumName(category));
    }
}

void EventServiceMonitor::RefreshEventButtons() {
    // Cleared before the service is looked up, so that no old buttons stay when there is none.
    m_eventButtonInstances.Clear();
    const auto service = MonitoredEvents();
    if (!service) return;
    // Index 0, "All", has no entry in the map, so the pointer is null and the loop takes all
    // events.
    const auto* const category = m_dropdownToCategoryMap.Find(m_eventCategoriesFilter->Value());
    for (const auto& [id, event] : category ? service->GetEventsInStateCategory(*category) : service->GetAllEvents()) {
        CreateEventButton(fmt::format("{} ({})", id, StateIdOf(*event)), *event);
    }
}

void EventServiceMonitor::CreateEventButton(const std::string& buttonText, Event& gameEvent) {
    engine::SceneObject& button = m_eventButtonInstances.Create(*m_eventButtonTemplate, *m_listContainer);
    // The button keeps a reference to the event. Should it be empty when pressed, ShowEvent gets
    // none and goes back to the list.
    button.Find<debug::ClickableListMenuItem>()->Setup(
        buttonText, [this, gameEvent = engine::Ref(gameEvent)](const std::string&) { ShowEvent(gameEvent.Get()); });
}

// Works in both directions: an event hides the overview and fills the view; none does the reverse
// and makes the buttons anew, as they may be out of date by then.
void EventServiceMonitor::ShowEvent(engine::Maybe<Event> gameEvent) {
    m_overview->SetActive(!gameEvent);
    m_eventView->Object().SetActive(static_cast<bool>(gameEvent));
    gameEvent ? m_eventView->Initialise(*gameEvent) : RefreshEventButtons();
}

void EventServiceMonitor::OnRefreshEventsFromContentEngineClicked() {
    if (const auto service = MonitoredEvents()) service->RefreshEventsFromContentEngine();
    // A button's text holds the id and state from when it was made, so the list is rebuilt after
    // the service has been asked, not before.
    RefreshEventButtons();
    debug::MenuNote::Show(Object().GetStage(), "The events are those of the content now.");
}

void EventServiceMonitor::OnUpdateEventsClicked() {
    if (const auto service = MonitoredEvents()) service->UpdateEvents();
    RefreshEventButtons();
    debug::MenuNote::Show(Object().GetStage(), "Each event has looked at the time.");
}

void EventServiceMonitor::OnUpdate() {
    const auto service = MonitoredEvents();
    const auto content = foundation::ServiceManager::Get<dlc::ContentEngineService>();
    // A missing service counts as red, and the test for it must stand first, as the second half
    // calls the service.
    SetLight(*m_eventIndicator, service && service->IsInitialised());
    SetLight(*m_contentIndicator, content && content->AreEventServiceEventUpdatesSafe());
}

void EventView::Describe(engine::Fields& f) { f("Text", m_text)("DetailsTemplate", m_detailsTemplate); }

// Makes the details anew from the template for each event, so nothing of the one shown before
// remains.
void EventView::Initialise(Event& gameEvent) {
    m_gameEvent = gameEvent;
    m_details.Clear();
    for (EventDetailView* view : m_details.Create(*m_detailsTemplate, Object()).FindAllInChildren<EventDetailView>()) {
        // The id must be set first, since UpdateUI finds the event by it. The search by base type
        // reaches each kind of view in the template.
        view->Initialise(gameEvent.Id());
        view->UpdateUI();
    }
}

void EventView::OnUpdate() {
    if (!m_gameEvent) return;
    // The invariant culture keeps the times in one form, whatever the language of the game.
    const auto time = [](engine::DateTime moment) { return foundation::CultureInfo::InvariantCulture()->FormatDateTime(moment); };
    const Event& event = *m_gameEvent;
    // Read once, so that the current time and both remainders agree. With a start at 12:00, an end
    // at 13:00 and 12:20 now, they show zero till the start and 40 minutes till the end.
    const engine::DateTime now = event.UtcNow();
    const dlc::AnalyticsModelEvent& labels = event.GetModule<AnalyticsModule>()->Data();
    std::string text =
        fmt::format("Start time: {}\nEnd time: {}\nCurrent time: {}\n", time(event.StartTime()), time(event.EndTime()), time(now));
    text += "Remaining till start: " + RemainingTime(event.StartTime() - now) + "\n";
    text += "Remaining till end: " + RemainingTime(event.EndTime() - now) + "\n";
    text += fmt::format("State category: {}\nState: {}\n", engine::EnumName(event.StateCategory()), StateIdOf(event));
    text += fmt::format("Package Id: {}\nSegment Id: {}\nExperiment Id: {}\n", labels.package_id, labels.segmentId, labels.experimentId);
    text +=
        fmt::format("Iteration: {}\nEvent Name: {}\nExperiment Label: {}\n", labels.iteration, labels.eventName, labels.experimentLabel);
    m_text->SetText(text + "Event Type Name: " + event.GetName());
}

}  // namespace events
