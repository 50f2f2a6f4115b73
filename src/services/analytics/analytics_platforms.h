#pragma once

#include "engine/base/ref.h"

namespace haptics {
class IHapticsPluginAdapter;
}

namespace analytics {

class IAppAnalyticsSdk;
class IAttributionSdk;
class ICrashReporter;
class IGamesServiceSdk;
class INotificationCentre;
class IProductAnalyticsSdk;
class ISecondAttributionSdk;

// What analytics and messages use of the phone and of other firms' libraries. The game does without any that is absent.
struct AnalyticsPlatforms {
    engine::Maybe<IAttributionSdk> attribution;
    engine::Maybe<ISecondAttributionSdk> secondAttribution;
    engine::Maybe<IAppAnalyticsSdk> appAnalytics;
    engine::Maybe<IProductAnalyticsSdk> productAnalytics;
    engine::Maybe<ICrashReporter> crashReporter;
    engine::Maybe<INotificationCentre> notificationCentre;
    engine::Maybe<IGamesServiceSdk> gamesService;
    engine::Maybe<haptics::IHapticsPluginAdapter> vibrator;
};

}  // namespace analytics
