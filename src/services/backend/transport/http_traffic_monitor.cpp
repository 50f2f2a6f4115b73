#include "services/backend/transport/http_traffic_monitor.h"

namespace backend {

void HttpTrafficMonitor::StartMonitoring() {
    if (std::exchange(m_isMonitoring, true)) return;
    HttpReport::OnLoggedRequest().Add(this, &HttpTrafficMonitor::HandleOnRequestLogged);
    engine::WriteLog(engine::LogLevel::Info, "[HTTP Traffic Monitor] Starting HTTP traffic monitor");
}

void HttpTrafficMonitor::StopMonitoring() {
    if (!std::exchange(m_isMonitoring, false)) return;
    HttpReport::OnLoggedRequest().Remove(this, &HttpTrafficMonitor::HandleOnRequestLogged);
    engine::WriteLog(engine::LogLevel::Info, "[HTTP Traffic Monitor] Stopping HTTP traffic monitor");
}

void HttpTrafficMonitor::HandleOnRequestLogged(const HttpRequest& request, const HttpResponse& response) {
    m_requestList.Add({request, response});
    OnUpdated();
}

}  // namespace backend
