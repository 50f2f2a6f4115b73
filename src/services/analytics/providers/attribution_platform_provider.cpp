/*
 * Chooses the attribution library's keys for the platform and store, and drives the library in two
 * stages. Initialise configures it, and PostConsentInitialise connects purchases and links and
 * then starts it. Each stage ends with the base class's own version. Afterwards events, ad revenue
 * and consent go out through the library, and links come back through OnDeepLink.
 */
#include "services/analytics/providers/attribution_platform_provider.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace analytics {

using foundation::Platform;
using foundation::StoreVendor;

static const engine::Registered<AttributionSettings> s_attributionSettings;

std::string AttributionSettings::DevKey(Platform platform, StoreVendor vendor) const {
    switch (platform) {
        case Platform::IOS: return iosDevKey;
        case Platform::WebGL: return webGlDevKey;
        // On Android each store other than Google Play gets the Amazon key, not just Amazon's own.
        case Platform::Android: return vendor == StoreVendor::GooglePlay ? androidDevKey : amazonDevKey;
        default: return {};
    }
}

// Three outcomes: no id on Android, the store's id on iOS, and an empty text, which still counts
// as an id, on other platforms.
std::optional<std::string> AttributionSettings::Id(Platform platform) const {
    if (platform == Platform::Android) return std::nullopt;
    return platform == Platform::IOS ? productionIOSStoreId : "";
}

// The quoted names identify the fields in the data, so changing one cuts the field off from
// settings written under the old name.
void AttributionSettings::Describe(engine::Fields& f) {
    f("androidDevKey", androidDevKey)("amazonDevKey", amazonDevKey)("webGlDevKey", webGlDevKey)("iosDevKey", iosDevKey);
    f("testIOSStoreId", testIOSStoreId)("productionIOSStoreId", productionIOSStoreId)("enableSkanPostback", enableSkanPostback);
    f("enablePurchaseConnector", enablePurchaseConnector)("enableDeepLinking", enableDeepLinking);
    f("deepLinkingCallbackUri", deepLinkingCallbackUri)("enableIOSAssociatedDomain", enableIOSAssociatedDomain);
    f("iOSAssociatedDomain", iOSAssociatedDomain)("androidActivityName", androidActivityName);
    f("enableGpAppLinkDomain", enableGpAppLinkDomain)("gpAppLinkDomain", gpAppLinkDomain);
}

// On iOS the vendor isn't looked at. An Android build for a smaller store gives false.
bool AttributionNativePlatformProvider::IsForMainStore() const {
    return m_setup.platform == Platform::IOS || m_setup.storeVendor == StoreVendor::GooglePlay;
}

void AttributionNativePlatformProvider::Initialise() {
    const AttributionSettings& settings = *m_setup.settings;
    IAttributionSdk& sdk = m_setup.sdk;
    sdk.SetIsDebug(false);
    // The domain needs deep links as a whole, its own switch and a text that isn't empty. If one
    // is missing, the library keeps its own setting.
    if (AreDeepLinksEnabled() && settings.enableGpAppLinkDomain && !settings.gpAppLinkDomain.empty()) {
        sdk.SetCustomLinkDomain(settings.gpAppLinkDomain);
    }
    sdk.Initialise(settings.DevKey(m_setup.platform, m_setup.storeVendor), settings.Id(m_setup.platform));
    sdk.EnableTcfDataCollection(m_setup.enableTcfDataCollection);
    AttributionPlatformProvider::Initialise();
}

void AttributionNativePlatformProvider::PostConsentInitialise() {
    // The options not named here keep their defaults, so subscriptions, in-app purchases and the
    // reports of validation are all on.
    if (IsPurchaseConnectorEnabled()) m_setup.sdk.StartPurchaseConnector({.isSandbox = m_setup.sandboxMode});
    // Subscribed before Start(), so that a link reported as soon as the library runs finds its
    // listener.
    if (AreDeepLinksEnabled()) m_setup.sdk.SubscribeToDeepLinks({this, &AttributionNativePlatformProvider::OnDeepLink});
    m_setup.sdk.Start();
    AttributionPlatformProvider::PostConsentInitialise();
}

void AttributionNativePlatformProvider::SendEvent(const std::string& name, TextProperties eventProperties,
                                                  const std::optional<IAPDetails>& iapDetails) {
    // With the purchase connector, the library counts purchases by itself, so the price is left out here.
    if (iapDetails && !IsPurchaseConnectorEnabled()) {
        // Set replaces a parameter of the same name that the event brought along, so the
        // purchase's own details win.
        eventProperties.Set("af_currency", iapDetails->currency);
        // PropertyValue writes a price of 4.99 as "4.99", where std::to_string would make it
        // "4.990000".
        eventProperties.Set("af_revenue", PropertyValue(iapDetails->price).ToText());
        eventProperties.Set("af_quantity", std::to_string(iapDetails->quantity));
        eventProperties.Set("af_content_type", iapDetails->productId);
    }
    m_setup.sdk.SendEvent(name, eventProperties);
}

void AttributionNativePlatformProvider::TrackAdRevenue(const AdRevenue& revenue) {
    using enum IAttributionSdk::MediationNetwork;
    // Mediation is the one source reported as Standard; any other counts as Custom.
    m_setup.sdk.LogAdRevenue(revenue.networkId, revenue.source == AdRevenueSource::Mediation ? Standard : Custom, revenue.currencyCode,
                             revenue.price, {{"ad_unit", revenue.unitId}, {"placement", revenue.placementId}});
}

// Calling this at all declares the player subject to the GDPR, whatever the two answers are. An
// opt-out arrives here from the adapter as false and false.
void AttributionNativePlatformProvider::SetGdprConsentFlags(bool hasDataUsageConsent, bool hasAdsPersonalisation) {
    m_setup.sdk.SetConsentData({/*isSubjectToGdpr*/ true, hasDataUsageConsent, hasAdsPersonalisation});
}

void AttributionNativePlatformProvider::OnDeepLink(const IAttributionSdk::DeepLinkResult& result) {
    using Status = IAttributionSdk::DeepLinkResult::Status;
    constexpr const char* k_tag = "OnDeepLink";
    // A link that wasn't found, or failed, ends in the library's log, and the listeners hear
    // nothing of it.
    if (result.status != Status::Found)
        return m_setup.sdk.Log(k_tag, result.status == Status::NotFound ? "Deep link not found" : "Deep link error");
    m_setup.sdk.Log(k_tag, result.isDeferred ? "This is a deferred deep link" : "This is a direct deep link");
    // Deferred and direct links are passed on alike. The listeners get the link's properties, but
    // not which kind it was.
    OnDeepLinkingReceived(result.link);
}

}  // namespace analytics
