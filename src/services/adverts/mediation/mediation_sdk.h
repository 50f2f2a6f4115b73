#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace adverts {

// What the SDK knows of an advert.
struct AdInfo {
    std::string adId, adUnitId, adUnitName, adFormat, placementName, auctionId, creativeId, country, ab, segmentName;
    std::string adNetwork, instanceName, instanceId;
    std::optional<double> revenue;  // in US dollars
    std::string precision, encryptedCpm;
};

enum class AdCallback { Loaded, LoadFailed, Displayed, DisplayFailed, Rewarded, Clicked, Closed, InfoChanged };

// One ad unit, which holds one advert at a time.
class IMediatedAd {
public:
    // Tells what happens to the advert. The SDK may call it on any thread, for as long as the IMediatedAd lives.
    using Callback = std::function<void(AdCallback what, const AdInfo& info)>;

    virtual ~IMediatedAd() = default;
    virtual void Load() = 0;
    virtual bool IsReady() const = 0;
    // An interstitial has no placement name.
    virtual void Show(const std::string& placementName) = 0;
};

// A phone's library that brings adverts from many networks.
class IMediationSdk {
public:
    virtual ~IMediationSdk() = default;

    virtual void SetMetaData(const std::string& key, const std::string& value) = 0;
    virtual void Initialise(const std::string& appKey) = 0;
    virtual void SetDynamicUserId(const std::string& userId) = 0;
    virtual void SetAdaptersDebug(bool isOn) = 0;
    virtual void SetConsent(bool isGiven) = 0;
    virtual void ValidateIntegration() = 0;
    virtual void LaunchTestSuite() = 0;

    virtual std::unique_ptr<IMediatedAd> CreateRewardedAd(const std::string& adUnitId, IMediatedAd::Callback callback) = 0;
    virtual std::unique_ptr<IMediatedAd> CreateInterstitialAd(const std::string& adUnitId, IMediatedAd::Callback callback) = 0;
};

}  // namespace adverts
