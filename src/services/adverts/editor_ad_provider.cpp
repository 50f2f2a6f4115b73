#include "services/adverts/editor_ad_provider.h"

#include "engine/base/waits.h"

namespace adverts {

namespace {

constexpr float k_secondsToLoad = 3;
constexpr float k_secondsToShow = 2;

}  // namespace

ImpressionData::ImpressionData(const TypedAdPlacement& placement, engine::Value impressionId, std::string providerName) {
    ProviderPlacement = placement;
    Details = engine::Value::Object{
        {"provider_placement_id", placement.ToString()}, {"provider_impression_id", impressionId}, {"provider_name", providerName}};
}

bool EditorAdProvider::CheckAndShowRewardedAd(const MaybePlacement& placement) {
    if (!m_isAvailable) return false;
    FakeShow(placement);
    return true;
}

engine::Task<> EditorAdProvider::FakeRequest(MaybePlacement placement) {
    m_isRequesting = true;
    co_await engine::GameSeconds(k_secondsToLoad);
    m_isAvailable = true;
    m_isRequesting = false;
    onAvailable(placement);
}

engine::Task<> EditorAdProvider::FakeShow(MaybePlacement placement) {
    m_isAvailable = false;
    m_isShowing = true;
    co_await engine::GameSeconds(k_secondsToShow);
    m_isShowing = false;
    onShow(placement, std::make_shared<EditorImpressionData>());
}

engine::Task<> EditorAdProvider::FakeRequestAndShow(MaybePlacement placement) {
    m_isAvailable = m_isShowing = false;
    co_await FakeRequest(placement);
    co_await FakeShow(placement);
}

engine::Task<> EditorAdProvider::FakeInterstitialRequest() {
    m_isInterstitialAvailable = true;  // true also when no advert will come: only the attempt to show it tells
    if (m_requester == Requester::Delaying) co_await engine::GameSeconds(k_secondsToLoad);
    m_isNoFillForLastRequest = !AvailableAdForRequest;
    EndInterstitialRequest(AvailableAdForRequest);
}

void EditorAdProvider::ShowInterstitial(const TypedAdPlacement& placement) {
    m_isInterstitialAvailable = false;
    m_placement = placement;
    if (WasProviderErrorOnInterstitialShow) return CallIfSet(m_interstitial.onShowFailed);
    if (PlayerClickedOnInterstitial) CallIfSet(m_interstitial.onClicked, placement, Name);
    const std::string* id = m_impressions.Find(placement.placementId);
    CallIfSet(m_interstitial.onShow, std::make_shared<ImpressionData>(placement, id ? engine::Value(*id) : engine::Value(), Name));
}

}  // namespace adverts
