#pragma once

#include "kit/foundation/service_manager.h"
#include "services/analytics/analytics_provider.h"
#include "services/analytics/providers/analytics_sdks.h"

namespace analytics {

// Starts the app-analytics platform and says when it is ready. A platform that fails stays away for the run. Builds for the smaller stores
// have nothing to check, and are ready at once.
class AppAnalyticsPlatformService : public engine::Living, public foundation::IService {
public:
    AppAnalyticsPlatformService(IAppAnalyticsSdk& sdk, foundation::StoreVendor storeVendor, IAppAnalyticsSdk::LogLevel logLevel);

    bool Initialised() const { return m_isInitialised; }
    // Raised when the platform is ready. Who comes later isn't told.
    engine::Listeners<> OnSDKInitialised;

    IAppAnalyticsSdk& Sdk() const { return m_sdk; }

private:
    engine::Task<> Initialize();

    IAppAnalyticsSdk& m_sdk;
    bool m_isInitialised = false;
};

// Gives the app-analytics platform every event, but nothing about the player. What comes before the platform is ready is lost.
class AppAnalyticsAdapter : public engine::Living, public AnalyticsProvider {
public:
    explicit AppAnalyticsAdapter(AppAnalyticsPlatformService& platformService);

    void SendEvent(const EventBase& e) override;
    void GdprOptOut(bool) override {}
    void SetUserProperties(const Properties&) override {}

private:
    void OnSDKInitialised() { m_platformService.Sdk().SetAnalyticsCollectionEnabled(true); }

    AppAnalyticsPlatformService& m_platformService;
};

}  // namespace analytics
