#pragma once

#include "kit/debug/debug_menu_page.h"
#include "kit/presentation/widgets/recycling_list_view.h"

namespace engine {
class Dropdown;
}

namespace backend {

class HttpTrafficMonitorItem;
class TrafficMonitorService;
struct HttpRequest;

enum class HttpItemView { Raw, Headers, Json };

// A row of the list: one exchange.
class RuntimeTrafficItemView : public presentation::RecyclingListViewItem {
public:
    void Show(const HttpRequest& request, int row);
    void OnItemPressed() { OnDetailExpand(CurrentRow()); }

    engine::Callback<int> OnDetailExpand;

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_rowIndex, m_url, m_requestMethod;
};

// Shows both sides of one exchange, each in the form that the tester chooses.
class RuntimeTrafficDetailsView : public engine::Component {
public:
    void Show(const HttpTrafficMonitorItem& details);
    void OnCopyRequestText();
    void OnCopyResponseText();

    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    // The request or the response: its text in each form that the tester can choose, and the label for it.
    struct Side {
        engine::Ref<engine::Label> text;
        engine::Ref<engine::Dropdown> choice;
        std::string forms[3];  // the text in each form, indexed by HttpItemView

        const std::string& Chosen() const;
        void Update() const;
    };

    void UpdateRequestBodyText(int) { m_request.Update(); }
    void UpdateResponseBodyText(int) { m_response.Update(); }

    Side m_request, m_response;
    engine::Ref<engine::Label> m_responseCode, m_elapsedTime, m_requestBytes, m_responseBytes;
};

// Lists the game's HTTP traffic since its start; a tap on an exchange opens it.
class RuntimeTrafficMonitorDebugPage : public debug::DebugMenuPage {
public:
    void OnStartMonitor();
    void OnStopMonitor();
    // Empties the list until the next exchange, or a refresh.
    void OnClearListView();
    void OnRefreshMonitor();
    // Switches between the list and the details.
    void SwapViews();

    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    void ShowStatus();
    void UpdateTrafficList();
    void ItemExpanded(int row);

    // m_dummyContent takes the list's place in a game that records no traffic
    engine::Ref<engine::SceneObject> m_monitorContent, m_dummyContent;
    engine::Ref<engine::Label> m_monitorStatus;
    engine::Ref<presentation::RecyclingListView> m_trafficListView;
    engine::Ref<RuntimeTrafficDetailsView> m_itemDetailsView;
    engine::Maybe<TrafficMonitorService> m_trafficMonitorService;
};

}  // namespace backend
