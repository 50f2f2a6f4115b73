/*
 * Brings up the app-analytics library and passes events to it once it is ready. The service's
 * constructor begins the check of dependencies, and its success sets a flag and raises
 * OnSDKInitialised, on which the adapter switches collection on. SendEvent looks at the same flag
 * and drops the event while it is false.
 */
#include "services/analytics/providers/app_analytics_adapter.h"

#include "kit/foundation/debug.h"

namespace analytics {

AppAnalyticsPlatformService::AppAnalyticsPlatformService(IAppAnalyticsSdk& sdk, foundation::StoreVendor storeVendor,
                                                         IAppAnalyticsSdk::LogLevel logLevel)
    : m_sdk(sdk) {
    m_isInitialised = storeVendor != foundation::StoreVendor::Apple && storeVendor != foundation::StoreVendor::GooglePlay;
    if (m_isInitialised) return;
    engine::Guarded("App analytics", [&] { sdk.SetLogLevel(logLevel); });
    // Nobody waits for this task. Its outcome shows in the flag, the event and, on failure, the
    // log.
    Initialize();
}

engine::Task<> AppAnalyticsPlatformService::Initialize() {
    const IAppAnalyticsSdk::DependencyStatus status = co_await m_sdk.CheckAndFixDependencies();
    if (status != IAppAnalyticsSdk::DependencyStatus::Available) {
        foundation::DebugManager::GetDebug<AppAnalyticsPlatformService>().ErrorFormat(
            "[AppAnalyticsPlatformService] Initialisation failed: could not resolve all of the platform's dependencies: {}",
            engine::EnumName(status));
        co_return;
    }
    // Set before the listeners are called, so that one that sends an event at once gets past the
    // check in SendEvent.
    m_isInitialised = true;
    OnSDKInitialised();
}

AppAnalyticsAdapter::AppAnalyticsAdapter(AppAnalyticsPlatformService& platformService) : m_platformService(platformService) {
    platformService.OnSDKInitialised.Add(this, &AppAnalyticsAdapter::OnSDKInitialised);
    // An adapter made after the event was raised would otherwise never switch collection on. The
    // same holds for the smaller stores, where the constructor sets the flag without raising it.
    if (platformService.Initialised()) OnSDKInitialised();
}

void AppAnalyticsAdapter::SendEvent(const EventBase& e) {
    if (!m_platformService.Initialised()) return;
    if (e.EventProperties.empty()) return m_platformService.Sdk().LogEvent(e.Name);

    std::vector<IAppAnalyticsSdk::Parameter> parameters;
    for (const auto& [name, value] : e.EventProperties) {
        // As() matches the exact type and converts nothing. A std::int64_t 7 leaves as a number,
        // but an int 7 as the text "7", and a float or a bool likewise becomes text.
        if (const auto* const whole = value.As<std::int64_t>()) {
            parameters.emplace_back(name, *whole);
        } else if (const auto* const number = value.As<double>()) {
            parameters.emplace_back(name, *number);
        } else {
            parameters.emplace_back(name, value.ToText());
        }
    }
    m_platformService.Sdk().LogEvent(e.Name, parameters);
}

}  // namespace analytics
