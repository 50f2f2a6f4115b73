#include "services/analytics/providers/product_analytics_adapter.h"

namespace analytics {

TrackingOptions TrackingOptions::ForAnalytics() {
    return {.TrackCarrier = true,
            .TrackCity = true,
            .TrackCountry = true,
            .TrackDeviceManufacturer = true,
            .TrackDeviceModel = true,
            .TrackLanguage = true,
            .TrackOSName = true,
            .TrackOSVersion = true,
            .TrackPlatform = true,
            .TrackRegion = true,
            .TrackVersionName = true};
}

engine::OrderedMap<std::string, bool> ProductAnalyticsAdapter::BuildTrackingDictionary(const TrackingOptions& options) {
    return {
        {"disableCarrier", !options.TrackCarrier},
        {"disableCity", !options.TrackCity},
        {"disableCountry", !options.TrackCountry},
        {"disableDeviceManufacturer", !options.TrackDeviceManufacturer},
        {"disableDeviceModel", !options.TrackDeviceModel},
        {"disableDMA", !options.TrackDma},
        {"disableIDFA", !options.TrackIdfa},
        {"disableIDFV", !options.TrackIdfv},
        {"disableIPAddress", !options.TrackIPAddress},
        {"disableLanguage", !options.TrackLanguage},
        {"disableLatLng", !options.TrackLatLng},
        {"disableOSName", !options.TrackOSName},
        {"disableOSVersion", !options.TrackOSVersion},
        {"disablePlatform", !options.TrackPlatform},
        {"disableRegion", !options.TrackRegion},
        {"disableVersionName", !options.TrackVersionName},
    };
}

void ProductAnalyticsAdapter::SendEvent(const EventBase& e) {
    m_sdk.LogEvent(e.Name, e.EventProperties);
    if (e.IapDetails) m_sdk.LogRevenue(*e.IapDetails, e.EventProperties);
}

}  // namespace analytics
