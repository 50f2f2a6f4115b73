#pragma once

#include "kit/foundation/service_manager.h"
#include "services/backend/transport/http_traffic_monitor.h"

namespace backend {

// Keeps the traffic from the game's start on, for the testers' page. It holds secrets: show an exchange through an
// HttpTrafficMonitorItem only.
class TrafficMonitorService : public HttpTrafficMonitor, public foundation::IService {
public:
    TrafficMonitorService() { StartMonitoring(); }
};

}  // namespace backend
