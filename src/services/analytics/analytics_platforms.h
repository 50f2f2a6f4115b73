#pragma once

#include <string>

#include "engine/base/ref.h"

namespace haptics {
class IVibrationPlugin;
}

namespace analytics {

class IAgeSignalsPlugin;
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
    engine::Maybe<IAgeSignalsPlugin> ageSignals;
    engine::Maybe<haptics::IVibrationPlugin> vibrator;
    std::string installerName;    // the name of the app that has installed the game; empty when the phone names none
    bool isStoreInstall = false;  // whether the phone says that the game comes from its store; not every phone names an installer
};

}  // namespace analytics
