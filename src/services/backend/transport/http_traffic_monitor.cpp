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
    constexpr int k_most = 1000;  // a bot that plays for hours would fill the phone with them
    if (m_requestList.Count() == k_most) m_requestList.erase(m_requestList.begin(), m_requestList.begin() + k_most / 2);
    m_requestList.Add({request, response});
    OnUpdated();
}

}  // namespace backend
