#pragma once

#include <memory>

#include "services/analytics/analytics_platforms.h"

namespace engine {
class Engine;
}

namespace stand_ins {

class NotificationCentre;
class NotificationPermission;
class TestSheets;

// What takes the place of all that analytics and messages use. Nothing leaves this machine.
class AnalyticsStandIns {
public:
    AnalyticsStandIns(engine::Engine& engine, TestSheets& sheets, NotificationPermission& notificationPermission);
    ~AnalyticsStandIns();

    analytics::AnalyticsPlatforms Platforms() const;

    const std::unique_ptr<NotificationCentre> notificationCentre;
};

}  // namespace stand_ins
