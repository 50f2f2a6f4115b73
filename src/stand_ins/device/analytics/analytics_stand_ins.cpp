#include "stand_ins/device/analytics/analytics_stand_ins.h"

#include "stand_ins/device/analytics/notification_centre.h"

namespace stand_ins {

AnalyticsStandIns::AnalyticsStandIns(engine::Engine& engine, TestSheets& sheets, NotificationPermission& notificationPermission)
    : notificationCentre(std::make_unique<NotificationCentre>(engine, sheets, notificationPermission)) {}

AnalyticsStandIns::~AnalyticsStandIns() = default;

analytics::AnalyticsPlatforms AnalyticsStandIns::Platforms() const { return {.notificationCentre = *notificationCentre}; }

}  // namespace stand_ins
