/*
 * Lets one interstitial request run at a time. It stays open until the derived provider calls
 * EndInterstitialRequest, and until then further requests and shows are refused through their own
 * failure callbacks.
 */
#include "services/adverts/ad_provider.h"

namespace adverts {

void AdProvider::RequestInterstitialAd(const MaybePlacement& placement, std::function<void()> onAvailable, std::function<void()> onFailed) {
    if (m_currentlyRequestingInterstitial) return CallIfSet(onFailed);
    m_onInterstitialAvailable = std::move(onAvailable);
    m_onRequestInterstitialFailed = std::move(onFailed);
    m_isNoFillForLastRequest = false;
    // Raised before loading, since LoadInterstitial may answer at once; raised afterwards, the
    // flag would stay up and block later requests.
    m_currentlyRequestingInterstitial = true;
    LoadInterstitial(placement);
}

void AdProvider::EndInterstitialRequest(bool isAvailable) {
    m_currentlyRequestingInterstitial = false;
    CallIfSet(isAvailable ? m_onInterstitialAvailable : m_onRequestInterstitialFailed);
}

void AdProvider::ShowInterstitialAd(const TypedAdPlacement& placement, InterstitialCallbacks<TypedAdPlacement> callbacks) {
    if (m_isNoFillForLastRequest || m_currentlyRequestingInterstitial) return CallIfSet(callbacks.onShowFailed);
    m_interstitial = std::move(callbacks);
    ShowInterstitial(placement);
}

}  // namespace adverts
