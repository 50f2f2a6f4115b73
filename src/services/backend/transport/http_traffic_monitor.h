#pragma once

#include "engine/base/list.h"
#include "services/backend/transport/http_request_provider.h"

namespace backend {

using HttpTrafficMonitorData = HttpReport;

// Keeps the last exchanges for testers to look at: at least 500 of them.
class HttpTrafficMonitor : public engine::Living {
public:
    void StartMonitoring();
    // Ends the recording; what was recorded stays.
    void StopMonitoring();
    bool IsMonitoring() const { return m_isMonitoring; }

    const engine::List<HttpTrafficMonitorData>& RequestList() const { return m_requestList; }
    int TotalRequests() const { return m_requestList.Count(); }
    void ResetRequests() { m_requestList.clear(); }

    engine::Listeners<> OnUpdated;

private:
    void HandleOnRequestLogged(const HttpRequest& request, const HttpResponse& response);

    engine::List<HttpTrafficMonitorData> m_requestList;
    bool m_isMonitoring = false;
};

}  // namespace backend
