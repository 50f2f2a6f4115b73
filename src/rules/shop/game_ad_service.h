#pragma once

#include <array>
#include <functional>
#include <memory>

#include "rules/account/game_account_provider.h"
#include "rules/shop/adverts_settings_models.h"
#include "services/adverts/ad_service.h"

namespace conditions {
class PrerequisitePackageProviderService;
}

namespace framework {
class ITimeProvider;
class SignalService;
}  // namespace framework

namespace shop {

// Where the game offers something for watching an advert.
struct AdPlacements {
    static constexpr const char* k_adLottery = "AdLottery";
    static constexpr const char* k_playOn = "PlayOn";
    static constexpr const char* k_retryWithBoost = "RetryWithBoost";
    static constexpr const char* k_chainOffer = "ChainOffer";
    static constexpr std::array k_all{k_adLottery, k_playOn, k_retryWithBoost, k_chainOffer};
};

// Why an advert was watched.
struct AdWatchContexts {
    static constexpr const char* k_adLottery = "AdLottery";
    static constexpr const char* k_retryWithBoost = "RetryWithBoost";
    static constexpr const char* k_debugMenu = "DebugMenu";
    static constexpr const char* k_playOnPopup = "PlayOnPopup";
    static constexpr const char* k_chainOffer = "ChainOffer";
};

// The player could have watched an advert at this place.
struct AdOpportunitySignal {
    std::string placementId;
};

// Adverts that the player watches for a reward. A placement is ready for the next one after its cool-down, unless its cap is
// reached; the account remembers when they were watched.
class GameAdService : public engine::Living, public framework::IService, public framework::IUpdateSubscriber {
public:
    using Id = const std::string&;
    using OnAdCompleted = std::function<void(Id placementId, bool success)>;

    struct Setup {
        settings::IRemoteSettingsService& remoteSettingsService;
        const framework::ITimeProvider& timeProvider;
        account::GameAccountProvider& gameAccountService;
        conditions::PrerequisitePackageProviderService& prerequisitePackageProvider;
        const framework::SignalService& signals;
    };

    explicit GameAdService(Setup setup);

    // Hands over the phone's adverts. On a device that has none this isn't called, and no placement is ever ready.
    void Initialise(adverts::AdService& adService, std::string adProviderId);
    engine::Maybe<adverts::AdService> AdService() const { return m_adService; }
    const std::string& AdProviderId() const { return m_adProviderId; }

    bool IsPlacementReady(Id placementId, bool forceRecache = false);
    // When the next advert may be shown at the placement; none for a placement without settings for this player.
    std::optional<engine::DateTime> GetPlacementNextReadyTime(Id placementId, bool forceRecache = false);
    // The segment of players whose settings were found last.
    const std::string& SegmentId() const { return m_segmentId; }

    // The first function returns the date of the latest advert at the placement, the second that of an earlier one, or of the
    // oldest if there are fewer. Both return the beginning of time before the first advert.
    engine::DateTime GetLastTimePlacementShown(Id placementId) const { return GetNthFromLastPlacementShown(placementId, 0); }
    engine::DateTime GetNthFromLastPlacementShown(Id placementId, int indexFromLast) const;
    int GetNumTimesPlacementShownWithinTime(Id placementId, engine::TimeSpan window) const;

    bool IsAdPlacementNewlyReady(Id placementId) const { return m_newlyReady.Contains(placementId); }
    void ConsumeAdPlacementNewlyReady(Id placementId) { m_newlyReady.Remove(placementId); }
    // Tells analytics that an offer is shown. It counts once each time that the placement has become ready.
    void TryFireAdOpportunityEventForPlacement(Id placementId);

    // Shows an advert. At most one of the two callbacks is called; a request that is refused has failed before this returns.
    adverts::AdFailure TryRequestAndShowRewardedAd(Id placementId, OnAdCompleted onAdCompleted,
                                                   std::function<void(Id)> onNoInternetConnection, std::string context);
    // Hears that the player has given up waiting for an advert. One that plays already goes on, and pays.
    void StopWaiting(Id placementId);
    // What the last requested advert was watched for.
    const std::string& AdContext() const { return m_adContext; }
    // Loads an advert ahead of need.
    void RequestAd(Id placementId);

    bool HasShownTargetedAdsConsentPopup() const;
    void SetHasShownTargetedAdsConsentPopup(bool hasShown);
    void SetTargetedAdsConsent(bool consentGranted);
    void ShowTestSuite() { m_adService->ShowTestSuite(); }

    engine::Listeners<Id> OnAdRequestedDelegate, OnAdClickedDelegate, OnAdNewlyAvailableDelegate;
    engine::Listeners<Id, const adverts::Impression&> OnAdShowDelegate;
    engine::Listeners<Id, bool> OnAdCompletedDelegate;

    void Update() override;

private:
    void OnRemoteSettingsUpdated();
    void OnAccountChanged(account::GameAccount&);
    void FollowTime();
    void FollowPlayer();
    engine::Maybe<const AdvertPlacementSettings> TryGetAdvertPlacementSettings(Id placementId);
    std::optional<engine::DateTime> TryCalculatePlacementNextReadyTime(Id placementId);
    const engine::List<engine::DateTime>& TimesShown(Id placementId) const;

    void OnShow(Id placementId, const adverts::Impression& impression) { OnAdShowDelegate(placementId, impression); }
    void OnClick(Id placementId) { OnAdClickedDelegate(placementId); }
    void OnNotMappedPlacement(Id placementId);
    void OnAdvertCompleted(Id placementId, bool success);
    void OnUnavailable(Id placementId, adverts::AdFailure failure) { FailRequest(placementId, "onUnavailableHandler", failure); }
    void OnShowFailure(Id placementId, adverts::AdFailure failure) { FailRequest(placementId, "onShowFailureHandler", failure); }
    adverts::AdFailure ShowAd(Id placementId, const std::function<void(Id)>& onNoInternetConnection);
    void FailRequest(Id placementId, const char* handler, adverts::AdFailure failure);
    OnAdCompleted TakeRequest(Id placementId);

    const Setup m_setup;
    engine::Maybe<adverts::AdService> m_adService;
    std::optional<AdvertsSettingsModel> m_advertsSettingsModel;
    std::string m_adProviderId, m_adContext, m_segmentId;
    engine::OrderedMap<std::string, std::optional<engine::DateTime>> m_nextReadyTimes;
    engine::DateTime m_nextLookAtPlayer;
    engine::OrderedSet<std::string> m_readyBefore, m_newlyReady;
    engine::OrderedMap<std::string, OnAdCompleted> m_requests;  // the callbacks of those who wait for an advert, by placement
};

}  // namespace shop
