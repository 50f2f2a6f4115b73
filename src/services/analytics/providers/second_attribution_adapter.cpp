#include "services/analytics/providers/second_attribution_adapter.h"

namespace analytics {

bool SecondAttributionAdapter::IsSupported(const EventBase& e, foundation::StoreVendor storeVendor) {
    return !(storeVendor == foundation::StoreVendor::GooglePlay ? e.Tokens.mainStore : e.Tokens.secondStore).empty();
}

void SecondAttributionAdapter::SendEvent(const EventBase& e) {
    ISecondAttributionSdk::Event event{e.GetSecondAttributionToken(m_storeVendor)};
    if (e.IapDetails) {
        event.transactionId = e.IapDetails->transactionId;
        event.revenue = e.IapDetails->price;
        event.currency = e.IapDetails->currency;
    }
    m_sdk.TrackEvent(event);
}

void SecondAttributionAdapter::TrackAdRevenue(const AdRevenue& revenue) {
    m_sdk.TrackAdRevenue({.source = revenue.source == AdRevenueSource::Mediation ? "ironsource_sdk" : "",
                          .revenue = revenue.price,
                          .currency = revenue.currencyCode,
                          .network = revenue.networkId,
                          .unit = revenue.unitId,
                          .placement = revenue.placementId});
}

InstallReferral::InstallReferral(ISecondAttributionSdk& sdk) : m_sdk(sdk) {
    sdk.AttributionChanged.Add(this, &InstallReferral::AttributionChanged);
    sdk.DeferredDeepLinkReceived.Add(this, &InstallReferral::DeferredDeepLinkChanged);
}

void InstallReferral::DeferredDeepLinkChanged(const std::string& deeplink) {
    OnAttributionChanged(GetAttributionData());
    m_lastReceivedDeepLink = deeplink;
    DeeplinkChanged(deeplink);
}

}  // namespace analytics
