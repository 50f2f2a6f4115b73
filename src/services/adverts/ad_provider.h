#pragma once

#include <memory>

#include "services/adverts/ad_placements_provider.h"
#include "services/analytics/consent_receiver.h"

namespace adverts {

enum class AdFailure {
    None,
    PlacementShowFailure,
    PlacementUnavailable,
    InitialisingWhenInitialised,
    RequestWhenAvailable,
    RequestWhenAlreadyRequesting,
    ShowWhenUnavailable,
    ShowWhenAlreadyShowing,
    RequestAndShowWrongState,
    Unknown,
    NoInternetConnection,
    ReachedPlacementLimitPerPace,
    ReachedDailyCapPerSession,
    AuctionError,
    RequestTimeout,
    RequestWhenAlreadyShowing
};

enum class AdProviderConsentValue { NotApplicable, Invalid, ConsentGiven, ConsentNotGiven, Unknown, DoNotTrack, PotentialWhitelist };

using Impression = std::shared_ptr<IAdImpressionData>;

// The callbacks for how an interstitial goes; each may be empty. Place is a provider's placement or the game's id for it.
template <class Place>
struct InterstitialCallbacks {
    std::function<void(const Impression&)> onShow;
    std::function<void()> onShowFailed;
    std::function<void(const Place&, const std::string& providerName)> onClicked, onClosed;
};

template <class Function, class... Args>
void CallIfSet(Function function, const Args&... args) {  // the function is copied, as the call may replace the original
    if (function) function(args...);
}

// Loads and shows adverts. It tells on the main thread, and keeps the books of one interstitial at a time.
class AdProvider : public engine::Living, public analytics::IConsentReceiver {
public:
    virtual void Initialise(const Placements& rewardedAdIds, const Placements& interstitialAdIds) = 0;
    virtual void OnPlacementsUpdate(const Placements& rewardedAdIds, const Placements& interstitialAdIds) = 0;
    virtual void SetUserId(const std::string& userId) = 0;
    virtual void SetGdprConsent(bool isGranted) = 0;
    virtual void Update(float deltaTime) = 0;
    virtual void ShowTestSuite() = 0;
    // Whether the provider shows only what is loaded already.
    virtual bool HasProgressiveLoading() const = 0;

    virtual void RequestRewardedAd(const MaybePlacement& placement) = 0;
    // Shows an advert that is loaded. True when it has begun to show.
    virtual bool CheckAndShowRewardedAd(const MaybePlacement& placement) = 0;
    virtual void RequestAndShowRewardedAd(const MaybePlacement& placement) = 0;
    // Keeps an advert that has been asked for, and doesn't show yet, from showing by itself. It goes on loading. One that the SDK was
    // to show, and of which nothing is seen, no longer keeps the next one waiting.
    virtual void TakeShowBack(const MaybePlacement& placement) = 0;
    virtual bool IsAvailable(const MaybePlacement& placement) const = 0;
    virtual bool IsRequesting(const MaybePlacement& placement) const = 0;
    virtual bool IsShowing(const MaybePlacement& placement) const = 0;

    virtual bool IsInterstitialAvailable() const = 0;
    void RequestInterstitialAd(const MaybePlacement& placement, std::function<void()> onAvailable, std::function<void()> onFailed);
    void ShowInterstitialAd(const TypedAdPlacement& placement, InterstitialCallbacks<TypedAdPlacement> callbacks);

    void OnConsentChanged(bool hasConsent) override { SetGdprConsent(hasConsent); }
    void OnConsentManagementReady(bool hasConsent) override { SetGdprConsent(hasConsent); }

    engine::Listeners<const MaybePlacement&, const Impression&> onShow;
    engine::Listeners<const MaybePlacement&, AdFailure> onShowFailure, onUnavailable;
    engine::Listeners<const MaybePlacement&> onAvailable, onClick;
    engine::Listeners<const MaybePlacement&, bool> onCompletion;  // the flag tells whether the reward was earned

    // The next three settings have no effect: no provider reads them. They are kept for games that set them.
    bool EnableLogs = false;
    bool DisableAutoRequesting = false;
    float AvailabilityCheckTimestep = 0;

protected:
    // Loads an interstitial. The answer goes through EndInterstitialRequest.
    virtual void LoadInterstitial(const MaybePlacement& placement) = 0;
    // Shows an interstitial. The answers go through m_interstitial.
    virtual void ShowInterstitial(const TypedAdPlacement& placement) = 0;
    void EndInterstitialRequest(bool isAvailable);

    bool m_isNoFillForLastRequest = false;
    InterstitialCallbacks<TypedAdPlacement> m_interstitial;

private:
    bool m_currentlyRequestingInterstitial = false;
    std::function<void()> m_onInterstitialAvailable, m_onRequestInterstitialFailed;
};

}  // namespace adverts
