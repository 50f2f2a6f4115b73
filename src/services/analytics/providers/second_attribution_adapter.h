#pragma once

#include "services/analytics/analytics_provider.h"
#include "services/analytics/providers/analytics_sdks.h"

namespace analytics {

// Reports what adverts and purchases earn, and events by their tokens alone.
class SecondAttributionAdapter : public AnalyticsProvider, public IAdRevenueTrackingProvider {
public:
    SecondAttributionAdapter(ISecondAttributionSdk& sdk, foundation::StoreVendor storeVendor) : m_sdk(sdk), m_storeVendor(storeVendor) {}

    static bool IsSupported(const EventBase& e, foundation::StoreVendor storeVendor);

    void SendEvent(const EventBase& e) override;
    void GdprOptOut(bool value) override { m_sdk.SetEnabled(!value); }
    void SetUserProperties(const Properties&) override {}
    void TrackAdRevenue(const AdRevenue& revenue) override;

private:
    ISecondAttributionSdk& m_sdk;
    const foundation::StoreVendor m_storeVendor;
};

// What the second attribution library knows of how the game came onto the phone.
class InstallReferral : public engine::Living {
public:
    explicit InstallReferral(ISecondAttributionSdk& sdk);

    std::optional<InstallAttribution> GetAttributionData() const { return m_sdk.GetAttribution(); }
    const std::string& LastReceivedDeepLink() const { return m_lastReceivedDeepLink; }

    engine::Listeners<const InstallAttribution&> TrackingInfoChanged;
    // Both are raised for a link that was followed before the installation: OnAttributionChanged first, then DeeplinkChanged.
    engine::Callback<const std::optional<InstallAttribution>&> OnAttributionChanged;
    engine::Listeners<const std::string&> DeeplinkChanged;

private:
    void AttributionChanged(const InstallAttribution& attribution) { TrackingInfoChanged(attribution); }
    void DeferredDeepLinkChanged(const std::string& deeplink);

    const ISecondAttributionSdk& m_sdk;
    std::string m_lastReceivedDeepLink;
};

}  // namespace analytics
