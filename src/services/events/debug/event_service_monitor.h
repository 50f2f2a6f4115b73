#pragma once

#include "engine/base/ordered.h"
#include "kit/debug/created_rows.h"
#include "kit/debug/debug_menu_page.h"

namespace engine {
class Dropdown;
class Image;
class Label;
}  // namespace engine

// Looks into the live events while the game runs, for testers. The details of one are in event_detail_views.h.
namespace events {

class Event;
enum class EventStateCategory;

class EventServiceDebugMenuPage : public debug::DebugMenuPage {};

// One event's times, state and labels in analytics, kept up to date, and below them its details.
class EventView : public engine::Component, public engine::IUpdated {
public:
    void Initialise(Event& gameEvent);

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_text;
    engine::Shared<engine::Template> m_detailsTemplate;
    debug::CreatedRows m_details;
    engine::Ref<Event> m_gameEvent;
};

// Lists the events, all or those in one sort of state, and has them updated. Two lights tell whether that is allowed. A tapped one
// is shown in the list's place.
class EventServiceMonitor : public engine::Component, public engine::IUpdated {
public:
    void OnRefreshEventsFromContentEngineClicked();
    void OnUpdateEventsClicked();
    void RefreshEventButtons();
    void OnAllEventsClicked() { ShowEvent(nullptr); }

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;
    void OnEnabled() override { RefreshEventButtons(); }

private:
    void CreateEventCategoriesFilter();
    void CreateEventButton(const std::string& buttonText, Event& gameEvent);
    void ShowEvent(engine::Maybe<Event> gameEvent);
    void OnCategoryChosen(int) { RefreshEventButtons(); }

    engine::Ref<engine::SceneObject> m_overview, m_listContainer;
    engine::Shared<engine::Template> m_eventButtonTemplate;
    engine::Ref<engine::Dropdown> m_eventCategoriesFilter;
    engine::Ref<engine::Image> m_eventIndicator, m_contentIndicator;
    engine::Ref<EventView> m_eventView;
    // the category of each option in the filter; the first option, "All", has none
    engine::OrderedMap<int, EventStateCategory> m_dropdownToCategoryMap;
    debug::CreatedRows m_eventButtonInstances;
};

}  // namespace events
