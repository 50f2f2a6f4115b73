#pragma once

#include "engine/base/task.h"
#include "services/adverts/ad_provider.h"

namespace adverts {

class ImpressionData : public IAdImpressionData {
public:
    ImpressionData(const TypedAdPlacement& placement, engine::Value impressionId, std::string providerName);
};

class EditorImpressionData : public IAdImpressionData {
public:
    EditorImpressionData() { NetworkInstanceId = "Dummy Network Instance ID"; }
};

// A scripted provider for test scenes. Its placements share one state, and no rewarded advert is ever completed.
class EditorAdProvider : public AdProvider {
public:
    // How soon the request for an interstitial is answered.
    enum class Requester { Plain, Delaying };

    explicit EditorAdProvider(Requester requester = Requester::Plain) : m_requester(requester) {}

    // How the next interstitial goes.
    std::string Name = "Brisa Ad Provider";
    bool AvailableAdForRequest = false;
    bool PlayerClickedOnInterstitial = false;
    bool WasProviderErrorOnInterstitialShow = false;
    void SetImpressionData(const std::string& providerPlacement, std::string impressionId) {
        m_impressions.Set(providerPlacement, impressionId);
    }
    void SetNoInterstitialRequest() { m_isInterstitialAvailable = false; }
    void CloseInterstitialAd() { CallIfSet(m_interstitial.onClosed, m_placement, Name); }

    void RequestRewardedAd(const MaybePlacement& placement) override { FakeRequest(placement); }
    bool CheckAndShowRewardedAd(const MaybePlacement& placement) override;
    void RequestAndShowRewardedAd(const MaybePlacement& placement) override { FakeRequestAndShow(placement); }
    void TakeShowBack(const MaybePlacement&) override {}  // it shows only what is loaded
    bool IsAvailable(const MaybePlacement&) const override { return m_isAvailable; }
    bool IsRequesting(const MaybePlacement&) const override { return m_isRequesting; }
    bool IsShowing(const MaybePlacement&) const override { return m_isShowing; }
    bool IsInterstitialAvailable() const override { return m_isInterstitialAvailable; }
    bool HasProgressiveLoading() const override { return true; }
    std::string ConsentReceiverVendorId() const override { return "Brisa EditorAdProvider"; }

    // This provider has no SDK to which the next calls could be passed on.
    void Initialise(const Placements&, const Placements&) override {}
    void OnPlacementsUpdate(const Placements&, const Placements&) override {}
    void SetUserId(const std::string&) override {}
    void SetGdprConsent(bool) override {}
    void Update(float) override {}
    void ShowTestSuite() override {}

protected:
    void LoadInterstitial(const MaybePlacement&) override { FakeInterstitialRequest(); }
    void ShowInterstitial(const TypedAdPlacement& placement) override;

private:
    engine::Task<> FakeRequest(MaybePlacement placement);
    engine::Task<> FakeShow(MaybePlacement placement);
    engine::Task<> FakeRequestAndShow(MaybePlacement placement);
    engine::Task<> FakeInterstitialRequest();

    const Requester m_requester;
    bool m_isAvailable = false, m_isRequesting = false, m_isShowing = false;
    bool m_isInterstitialAvailable = false;
    engine::OrderedMap<std::string, std::string> m_impressions;
    TypedAdPlacement m_placement;  // the placement of the last interstitial
};

}  // namespace adverts
