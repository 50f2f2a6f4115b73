/*
 * Draws the trackers of the MemoryGraphingService as bar graphs on a debug page. OnPageOpened gets
 * the service, provides a GraphUI for each tracker and passes the tracker on through Init. From
 * then on GraphUI::OnUpdate redraws from the tracker: first the choice of what is visible, then
 * the columns, the labels of the y axis and the scrollbar. The objects made from templates stay in
 * lists and are used again. Without the service, the page shows its inactive state instead.
 */
#include "services/profiling/debug/memory_grapher_debug_page.h"

#include <fmt/format.h>

#include "engine/base/date_time.h"
#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "kit/debug/menu_note.h"
#include "services/profiling/memory_graphing_service.h"

namespace profiling {

namespace {

const engine::Registered<GraphBar> s_graphBar;
const engine::Registered<GraphUI> s_graph;
const engine::Registered<MemoryGrapherDebugPage> s_memoryGrapherPage;

// Shows the first `count` objects and hides the others; missing ones are made from the template.
template <class T>
void ShowFirst(int count, engine::List<engine::Ref<T>>& all, const std::shared_ptr<engine::Template>& original,
               engine::SceneObject& parent) {
    while (all.Count() < count) all.push_back(*parent.GetStage().Create(*engine::Maybe(original.get()), &parent).template Find<T>());
    // The list never shrinks: with 12 objects and a count of 10, the last two are hidden and wait
    // for a larger count.
    for (int i = 0; i < all.Count(); ++i) all[static_cast<std::size_t>(i)]->Object().SetActive(i < count);
}

}  // namespace

void GraphBar::Describe(engine::Fields& f) { f("RectTransform", m_rectTransform)("Image", m_image)("Label", m_label); }

void GraphUI::Describe(engine::Fields& f) {
    f("Description", m_description)("GraphBarTemplate", m_graphBarTemplate)("GraphContentRoot", m_graphContentRoot);
    f("YLabel0", m_yLabel0)("YLabel25", m_yLabel25)("YLabel50", m_yLabel50)("YLabel75", m_yLabel75)("YLabel100", m_yLabel100);
    f("Scrollbar", m_scrollbar)("ValuesPerPage", m_valuesPerPage);
    f("EvenColumnColour", m_evenColumnColour)("OddColumnColour", m_oddColumnColour);
    f("InactiveState", m_inactiveState)("ActiveState", m_activeState)("OpenToggle", m_openToggle);
    f("EmailTrackerLogs", &GraphUI::EmailTrackerLogs);
}

// ToggleOpenState ignores the toggle's value and flips m_opened at each change, so the two agree
// only if they start out equal. Init sees to that.
void GraphUI::OnCreated() { m_openToggle->Changed().Add(this, &GraphUI::ToggleOpenState); }

void GraphUI::Init(const Tracker& tracker) {
    m_tracker = tracker;
    m_description->SetText(tracker.Description());
    // A change event here would flip m_opened through ToggleOpenState, so the toggle is set
    // without raising one.
    m_openToggle->SetOnSilently(m_opened);
    OnUpdate();
}

void GraphUI::OnUpdate() {
    // Updates can come before Init, and the methods below use the tracker without a check.
    if (!m_tracker) return;
    RefreshUIState();
    // A folded graph, or one with fewer than two values, ends here. The three steps below can
    // therefore count on two values or more, which also keeps the division by their number in
    // RefreshScrollbar away from 0.
    if (!m_activeState->IsActive()) return;
    PopulateGraph();
    RefreshYAxisLabels();
    RefreshScrollbar();
}

void GraphUI::RefreshUIState() {
    // One value has no course to draw. When opened, one of the two states is shown; when folded,
    // neither is.
    const bool hasGraph = m_tracker->TrackedValues().size() > 1;
    m_inactiveState->SetActive(m_opened && !hasGraph);
    m_activeState->SetActive(m_opened && hasGraph);
}

void GraphUI::PopulateGraph() {
    const engine::List<TrackedValue>& values = m_tracker->TrackedValues();
    const auto perPage = static_cast<float>(m_valuesPerPage);
    // The slider's share is spread over the places where a page can begin. With 25 values, 10 to a
    // page and the slider at 0.5, that is 0.5 * 15 = 7.5, rounded to 8, so values 8 to 17 are
    // drawn. With fewer values than a page holds the product is not positive, and the page begins
    // at 0.
    const int first =
        std::max(0, engine::ToInt(std::round(m_scrollbar->NormalisedValue() * (static_cast<float>(values.size()) - perPage))));
    const int last = std::min(values.Count(), first + m_valuesPerPage);
    // The limits come from the whole log, not from the page, so a column keeps its height while
    // the graph is scrolled. Between 100 and 300, a value of 150 gets the height 0.25. The range
    // can be 0 even with several values, because captures by event also keep equal ones.
    const auto lowest = static_cast<double>(m_tracker->MinValue()), range = static_cast<double>(m_tracker->MaxValue()) - lowest;
    ShowFirst(last - first, m_graphBars, m_graphBarTemplate, *m_graphContentRoot);
    for (int i = first; i < last; ++i) {
        const TrackedValue& one = values[static_cast<std::size_t>(i)];
        // Without any difference between the values, every column has the full height.
        const double height = range > 0 ? (static_cast<double>(one.value) - lowest) / range : 1;
        const auto column = static_cast<float>(i - first);
        const GraphBar& bar = *m_graphBars[static_cast<std::size_t>(i - first)];
        // Widths follow the page size, not the number of columns drawn: with 10 to a page, column
        // 3 reaches from 0.3 to 0.4, and a page that isn't full leaves its right side empty.
        bar.RectTransform().SetPlacement(
            {.anchorMin = {column / perPage, 0}, .anchorMax = {(column + 1) / perPage, height}, .sizeDelta = glm::vec2(0)});
        // The colour goes by the index in the log, not by the place on the page, so a value keeps
        // its colour when the page moves.
        bar.Image().SetColour(i % 2 == 0 ? m_evenColumnColour : m_oddColumnColour);
        bar.Label().SetText(one.eventID.empty() ? FormatOffsetAsHumanReadableString(one.timeInSeconds) : one.eventID);
    }
}

void GraphUI::RefreshYAxisLabels() {
    const auto lowest = static_cast<double>(m_tracker->MinValue()), range = static_cast<double>(m_tracker->MaxValue()) - lowest;
    float share = 0;
    // For values from 100 to 300 in MB the labels read 100MB, 150MB, 200MB, 250MB and 300MB. The
    // order of the list has to match the growing share.
    for (const auto& label : {m_yLabel0, m_yLabel25, m_yLabel50, m_yLabel75, m_yLabel100}) {
        label->SetText(fmt::format("{:.0f}{}", lowest + share * range, m_tracker->MeasurementDenominator()));
        share += 0.25f;
    }
}

void GraphUI::RefreshScrollbar() {
    const auto count = static_cast<float>(m_tracker->TrackedValues().size()), perPage = static_cast<float>(m_valuesPerPage);
    // The handle shows how much of the log is visible: 10 of 25 values give 0.4.
    m_scrollbar->SetHandleLength(perPage / count);
    const float steps = count - perPage;
    if (steps <= 0 || steps == m_scrollbar->Highest()) return;
    // The share is read before the range changes and set again afterwards, so the handle keeps its
    // relative place while values are added. A slider at the end thus stays with the newest
    // values.
    const float share = m_scrollbar->NormalisedValue();
    m_scrollbar->SetRange(0, steps);
    m_scrollbar->SetNormalisedValue(share);
}

std::string GraphUI::FormatOffsetAsHumanReadableString(float seconds) {
    // The fraction of a second is cut off, so 125.7 counts as 125, which gives "0d00h02m05s" and,
    // after the trimming below, "2m05s".
    const auto whole = static_cast<std::int64_t>(seconds);
    const std::string text = fmt::format("{}d{:02}h{:02}m{:02}s", whole / 86400, whole / 3600 % 24, whole / 60 % 60, whole % 60);
    // If there are only zeros and units, the search returns npos, with which substr would throw;
    // the limit to the size yields an empty text instead.
    return text.substr(std::min(text.find_first_not_of(" dhms0"), text.size()));
}

void GraphUI::EmailTrackerLogs() {
    const auto service = foundation::ServiceManager::Get<MemoryGraphingService>();
    if (service && m_tracker) service->SendTrackerLogsAsJson(*m_tracker);
}

void MemoryGrapherDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("ActiveState", m_activeState)("InactiveState", m_inactiveState);
    f("ItemTrackerTemplate", m_itemTrackerTemplate)("ItemTrackerRoot", m_itemTrackerRoot);
    f("CaptureTestEvent", &MemoryGrapherDebugPage::CaptureTestEvent);
    f("SendFullMemoryReport", &MemoryGrapherDebugPage::SendFullMemoryReport);
}

void MemoryGrapherDebugPage::OnPageOpened() {
    const auto service = foundation::ServiceManager::Get<MemoryGraphingService>();
    m_activeState->SetActive(static_cast<bool>(service));
    m_inactiveState->SetActive(!service);
    if (service) {
        const engine::List<Tracker>& trackers = service->Trackers();
        // This has to come before the loop, which relies on m_itemUIs having an entry for each
        // tracker. When the page is opened again, the same graphs are used and keep whether they
        // were unfolded.
        ShowFirst(trackers.Count(), m_itemUIs, m_itemTrackerTemplate, *m_itemTrackerRoot);
        for (std::size_t i = 0; i < trackers.size(); ++i) m_itemUIs[i]->Init(trackers[i]);
    }
    DebugMenuPage::OnPageOpened();
}

void MemoryGrapherDebugPage::CaptureTestEvent() {
    // The event's name becomes the label of its column, in place of the time.
    if (const auto service = foundation::ServiceManager::Get<MemoryGraphingService>()) service->CaptureEvent("Test");
    debug::MenuNote::Show(Object().GetStage(), "Each graph has a new value.");
}

void MemoryGrapherDebugPage::SendFullMemoryReport() {
    if (const auto service = foundation::ServiceManager::Get<MemoryGraphingService>()) service->SendMemoryReport();
}

}  // namespace profiling
