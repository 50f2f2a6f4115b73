#pragma once

#include "services/analytics/analytics_provider.h"
#include "services/analytics/consent_receiver.h"
#include "services/analytics/device_id_provider.h"
#include "services/analytics/providers/analytics_sdks.h"

namespace analytics {

// What the product analytics may find out about the device by themselves: nothing, unless it is switched on.
struct TrackingOptions {
    bool TrackCarrier = false, TrackCity = false, TrackCountry = false, TrackDeviceManufacturer = false, TrackDeviceModel = false;
    bool TrackDma = false, TrackIdfa = false, TrackIdfv = false, TrackIPAddress = false, TrackLanguage = false, TrackLatLng = false;
    bool TrackOSName = false, TrackOSVersion = false, TrackPlatform = false, TrackRegion = false, TrackVersionName = false;

    // The options that the game chooses: no ids of the device, no IP address and no coordinates are reported.
    static TrackingOptions ForAnalytics();
};

// Gives the product analytics every event, purchase and user property. A run has one; it is made early, for its device id.
class ProductAnalyticsAdapter : public AnalyticsProvider, public IDeviceIdProvider, public IConsentReceiver {
public:
    explicit ProductAnalyticsAdapter(IProductAnalyticsSdk& sdk) : m_sdk(sdk) { SetTrackingOptions({}); }

    void SetTrackingOptions(const TrackingOptions& options) { m_sdk.SetTrackingOptions(BuildTrackingDictionary(options)); }
    static engine::OrderedMap<std::string, bool> BuildTrackingDictionary(const TrackingOptions& options);

    void SendEvent(const EventBase& e) override;
    void GdprOptOut(bool value) override { m_sdk.SetOptOut(value); }
    void SetUserProperties(const Properties& properties) override { m_sdk.SetUserProperties(properties); }
    void SetUserId(const std::string& id) { m_sdk.SetUserId(id); }
    std::string Id() const override { return m_sdk.DeviceId(); }

    std::string ConsentReceiverVendorId() const override { return "Amplitude"; }
    void OnConsentChanged(bool hasConsent) override { GdprOptOut(!hasConsent); }
    void OnConsentManagementReady(bool hasConsent) override { GdprOptOut(!hasConsent); }

private:
    IProductAnalyticsSdk& m_sdk;
};

}  // namespace analytics
