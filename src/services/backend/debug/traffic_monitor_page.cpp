#include "services/backend/debug/traffic_monitor_page.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/scroll_view.h"
#include "kit/debug/menu_note.h"
#include "kit/debug/request_colours.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/foundation/utils/text_utils.h"
#include "services/backend/debug/traffic_monitor_item.h"
#include "services/backend/debug/traffic_monitor_service.h"
#include "services/backend/transport/secret_mask.h"

namespace backend {

static const engine::Registered<RuntimeTrafficItemView> s_trafficItemView;
static const engine::Registered<RuntimeTrafficDetailsView> s_trafficDetailsView;
static const engine::Registered<RuntimeTrafficMonitorDebugPage> s_trafficMonitorPage;

void RuntimeTrafficItemView::Describe(engine::Fields& f) {
    f("RowIndex", m_rowIndex)("Url", m_url)("RequestMethod", m_requestMethod)("OnItemPressed", &RuntimeTrafficItemView::OnItemPressed);
}

void RuntimeTrafficItemView::Show(const HttpRequest& request, int row) {
    m_rowIndex->SetText(std::to_string(row + 1));
    m_url->SetText(MaskSecrets(request.Url));
    m_requestMethod->SetText(request.Method);
}

void RuntimeTrafficDetailsView::Describe(engine::Fields& f) {
    f("RequestBodyDetails", m_request.text)("RequestDetailsChoice", m_request.choice);
    f("ResponseBodyDetails", m_response.text)("ResponseDetailsChoice", m_response.choice);
    f("ResponseCode", m_responseCode)("ElapsedTime", m_elapsedTime)("RequestBytes", m_requestBytes)("ResponseBytes", m_responseBytes);
    f("OnCopyRequestText", &RuntimeTrafficDetailsView::OnCopyRequestText);
    f("OnCopyResponseText", &RuntimeTrafficDetailsView::OnCopyResponseText);
}

void RuntimeTrafficDetailsView::OnCreated() {
    m_request.choice->Changed().Add(this, &RuntimeTrafficDetailsView::UpdateRequestBodyText);
    m_response.choice->Changed().Add(this, &RuntimeTrafficDetailsView::UpdateResponseBodyText);
}

const std::string& RuntimeTrafficDetailsView::Side::Chosen() const { return forms[choice->Value()]; }

void RuntimeTrafficDetailsView::Side::Update() const {
    // to show a long body, such as a whole catalogue, would stop the game for seconds
    constexpr std::size_t k_shownCharacters = 10000;
    text->SetText(foundation::Truncate(Chosen(), k_shownCharacters, "…\nCopy it to see the rest."));
}

void RuntimeTrafficDetailsView::Show(const HttpTrafficMonitorItem& details) {
    const auto show = [](Side& side, std::string raw, const std::string& headers, std::string json) {
        side.forms[static_cast<int>(HttpItemView::Raw)] = std::move(raw);
        side.forms[static_cast<int>(HttpItemView::Headers)] = headers;
        side.forms[static_cast<int>(HttpItemView::Json)] = std::move(json);
        side.Update();
    };
    show(m_request, details.GetFormattedRawRequestData(), details.RequestHeaders, details.GetJsonRequestBody());
    show(m_response, details.GetFormattedRawResponseData(), details.ResponseHeaders, details.GetJsonResponseBody());
    m_responseCode->SetText(std::to_string(details.ResponseCode));
    m_elapsedTime->SetText(std::to_string(details.ElapsedTime));
    m_requestBytes->SetText(std::to_string(details.RequestBytes));
    m_responseBytes->SetText(std::to_string(details.ResponseBytes));
}

void RuntimeTrafficDetailsView::OnCopyRequestText() { debug::MenuNote::Copy(GetEngine(), m_request.Chosen()); }

void RuntimeTrafficDetailsView::OnCopyResponseText() { debug::MenuNote::Copy(GetEngine(), m_response.Chosen()); }

void RuntimeTrafficMonitorDebugPage::Describe(engine::Fields& f) {
    using Page = RuntimeTrafficMonitorDebugPage;
    DebugMenuPage::Describe(f);
    f("MonitorContent", m_monitorContent)("DummyContent", m_dummyContent)("MonitorStatus", m_monitorStatus);
    f("TrafficListView", m_trafficListView)("ItemDetailsView", m_itemDetailsView);
    f("OnStartMonitor", &Page::OnStartMonitor)("OnStopMonitor", &Page::OnStopMonitor)("OnClearListView", &Page::OnClearListView);
    f("OnRefreshMonitor", &Page::OnRefreshMonitor)("SwapViews", &Page::SwapViews);
}

void RuntimeTrafficMonitorDebugPage::OnCreated() {
    m_trafficMonitorService = foundation::ServiceManager::Get<TrafficMonitorService>();
    m_monitorContent->SetActive(static_cast<bool>(m_trafficMonitorService));
    m_dummyContent->SetActive(!m_trafficMonitorService);
    if (!m_trafficMonitorService) return;

    m_trafficListView->ItemCallback = [this](presentation::RecyclingListViewItem& item, int row) {
        auto& view = dynamic_cast<RuntimeTrafficItemView&>(item);
        view.Show(m_trafficMonitorService->RequestList()[row].Request, row);
        view.OnDetailExpand = {this, &RuntimeTrafficMonitorDebugPage::ItemExpanded};
    };
    m_trafficMonitorService->OnUpdated.Add(this, &RuntimeTrafficMonitorDebugPage::UpdateTrafficList);
    ShowStatus();
}

void RuntimeTrafficMonitorDebugPage::OnPageOpened() {
    UpdateTrafficList();
    DebugMenuPage::OnPageOpened();
}

void RuntimeTrafficMonitorDebugPage::ShowStatus() {
    const bool isActive = m_trafficMonitorService->IsMonitoring();
    m_monitorStatus->SetText(isActive ? "Active" : "Inactive");
    m_monitorStatus->SetColour(debug::OutcomeColour(isActive));
}

void RuntimeTrafficMonitorDebugPage::OnStartMonitor() {
    m_trafficMonitorService->StartMonitoring();
    ShowStatus();
}

void RuntimeTrafficMonitorDebugPage::OnStopMonitor() {
    m_trafficMonitorService->StopMonitoring();
    ShowStatus();
}

// Updates the list, which stays scrolled to where the tester was reading.
void RuntimeTrafficMonitorDebugPage::UpdateTrafficList() {
    if (!m_trafficMonitorService || !IsActiveAndEnabled()) return;
    engine::SceneObject& rows = *m_trafficListView->Object().Find<engine::ScrollView>()->Content();
    const glm::vec2 place = rows.Placement().anchoredPosition;
    m_trafficListView->SetRowCount(m_trafficMonitorService->TotalRequests());
    foundation::TransformUtils::SetAnchoredPosition(rows, place);
}

void RuntimeTrafficMonitorDebugPage::OnClearListView() { m_trafficListView->Clear(); }

void RuntimeTrafficMonitorDebugPage::OnRefreshMonitor() {
    OnClearListView();
    UpdateTrafficList();
    debug::MenuNote::Show(Object().GetStage(), "These are all requests up to now.");
}

void RuntimeTrafficMonitorDebugPage::ItemExpanded(int row) {
    m_itemDetailsView->Show(HttpTrafficMonitorItem(m_trafficMonitorService->RequestList()[row]));
    SwapViews();
}

void RuntimeTrafficMonitorDebugPage::SwapViews() {
    const bool showsList = m_trafficListView->Object().IsActive();
    m_trafficListView->Object().SetActive(!showsList);
    m_itemDetailsView->Object().SetActive(showsList);
}

}  // namespace backend
