#pragma once

#include <memory>

#include "services/analytics/analytics_platforms.h"

namespace engine {
class Engine;
}

namespace stand_ins {

class AgeSignals;
class AppAnalyticsSdk;
class AttributionSdk;
class CrashReporter;
class GamesService;
class NotificationCentre;
class NotificationPermission;
class ProductAnalyticsSdk;
class SdkRecord;
class SecondAttributionSdk;
class TestSheets;
class Vibrator;

// What takes the place of all that analytics and messages use. Nothing leaves this machine.
class AnalyticsStandIns {
public:
    AnalyticsStandIns(engine::Engine& engine, TestSheets& sheets, NotificationPermission& notificationPermission);
    // Defined in the source file, since destroying the members takes their complete types, which
    // are only named above.
    ~AnalyticsStandIns();

    analytics::AnalyticsPlatforms Platforms() const;

    const std::unique_ptr<SdkRecord> record;  // in the cache folder
    const std::unique_ptr<AttributionSdk> attribution;
    const std::unique_ptr<SecondAttributionSdk> secondAttribution;
    const std::unique_ptr<AppAnalyticsSdk> appAnalytics;
    const std::unique_ptr<ProductAnalyticsSdk> productAnalytics;
    const std::unique_ptr<CrashReporter> crashReporter;
    const std::unique_ptr<NotificationCentre> notificationCentre;
    const std::unique_ptr<GamesService> gamesService;
    const std::unique_ptr<AgeSignals> ageSignals;
    const std::unique_ptr<Vibrator> vibrator;
};

}  // namespace stand_ins
