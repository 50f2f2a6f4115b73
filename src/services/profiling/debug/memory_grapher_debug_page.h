#pragma once

#include "engine/base/colour.h"
#include "engine/base/ref.h"
#include "kit/debug/debug_menu_page.h"

namespace engine {
class Image;
class Slider;
class Toggle;
}  // namespace engine

namespace profiling {

class Tracker;

// A column of a graph, with the time or the name of what it shows.
class GraphBar : public engine::Component {
public:
    engine::SceneObject& RectTransform() const { return *m_rectTransform; }
    engine::Image& Image() const { return *m_image; }
    engine::Label& Label() const { return *m_label; }

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_rectTransform;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Label> m_label;
};

// Draws what one measure has been, a page of columns at a time. It is folded up until a tester opens it.
class GraphUI : public engine::Component, public engine::IUpdated {
public:
    void Init(const Tracker& tracker);
    void EmailTrackerLogs();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

    // The time as "1d02h03m04s", without what is 0 in front; empty below a second.
    static std::string FormatOffsetAsHumanReadableString(float seconds);

protected:
    void OnCreated() override;

private:
    void ToggleOpenState(bool) { m_opened = !m_opened; }
    void RefreshUIState();
    void PopulateGraph();
    void RefreshYAxisLabels();
    void RefreshScrollbar();

    engine::Ref<engine::Label> m_description;
    engine::Shared<engine::Template> m_graphBarTemplate;
    engine::Ref<engine::SceneObject> m_graphContentRoot;
    engine::Ref<engine::Label> m_yLabel0, m_yLabel25, m_yLabel50, m_yLabel75, m_yLabel100;
    engine::Ref<engine::Slider> m_scrollbar;
    int m_valuesPerPage = 10;
    engine::Colour m_evenColumnColour, m_oddColumnColour;
    engine::Ref<engine::SceneObject> m_inactiveState, m_activeState;  // shown with too few values for a graph, and with enough
    engine::Ref<engine::Toggle> m_openToggle;

    bool m_opened = false;
    engine::List<engine::Ref<GraphBar>> m_graphBars;
    engine::Maybe<const Tracker> m_tracker;
};

// The testers' page on memory: a graph for each measure.
class MemoryGrapherDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override;
    void CaptureTestEvent();
    void SendFullMemoryReport();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::SceneObject> m_activeState, m_inactiveState;  // shown when the game has the service, and when it hasn't
    engine::Shared<engine::Template> m_itemTrackerTemplate;
    engine::Ref<engine::SceneObject> m_itemTrackerRoot;
    engine::List<engine::Ref<GraphUI>> m_itemUIs;
};

}  // namespace profiling
