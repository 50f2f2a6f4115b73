#pragma once

#include "kit/foundation/service_manager.h"
#include "services/adverts/ad_provider.h"
#include "services/backend/core/contracts.h"

namespace engine {
class Sound;
}

namespace settings {
class IConnectivityService;
}

namespace adverts {

// Adverts by the game's placement ids, whichever provider brings them. It neither tries again nor gives up waiting. While one is
// shown, the game is silent: not every phone puts it aside.
class AdService : public engine::Living, public foundation::IService, public backend::IUserIdEventConsumer {
public:
    using Id = const std::string&;

    AdService(adverts::AdProvider& adProvider, AdPlacementsProvider& adPlacementsProvider,
              const settings::IConnectivityService& connectivity, engine::Sound& sound);

    AdFailure Initialise(engine::Maybe<analytics::IConsentReceiverRegistry> consentManagementService);
    bool Initialised() const { return m_isInitialised; }
    void HandleUpdate(float deltaTime) override { m_provider.Update(deltaTime); }

    bool IsAvailable(Id placementId) const { return m_provider.IsAvailable(Map(placementId)); }
    bool IsRequesting(Id placementId) const { return m_provider.IsRequesting(Map(placementId)); }
    bool IsShowing(Id placementId) const { return m_provider.IsShowing(Map(placementId)); }

    void RequestRewardedAd(Id placementId) { m_provider.RequestRewardedAd(Map(placementId)); }
    bool CheckAndShowRewardedAd(Id placementId) { return m_provider.CheckAndShowRewardedAd(MapToShow(placementId)); }
    void RequestAndShowRewardedAd(Id placementId) { m_provider.RequestAndShowRewardedAd(MapToShow(placementId)); }
    // Keeps an advert that was asked for, but isn't on the screen yet, from being shown later.
    void TakeShowBack(Id placementId);
    // Shows an advert, and loads it first if needed. When this returns a failure, no event follows.
    AdFailure TryRequestAndShowRewardedAd(Id placementId, const std::function<void(Id)>& onNoInternetConnectionForRewarded);

    void RequestInterstitialAd(Id placementId, std::function<void()> onRequestSuccess, std::function<void()> onRequestFailed);
    void ShowInterstitial(Id placementId, InterstitialCallbacks<std::string> callbacks);

    void SetGdprConsent(bool consent) { m_provider.SetGdprConsent(consent); }
    void GrantGdprConsent() { SetGdprConsent(true); }
    void RevokeGdprConsent() { SetGdprConsent(false); }
    // The game asks for the consent itself, so the provider's own consent screen counts as unsupported.
    static bool IsAdProviderConsentSupported() { return false; }
    static bool IsConsentRequired() { return false; }
    static bool HasGrantedConsent() { return false; }
    static std::string GetConsentStatus() { return "AUTHORIZED"; }

    void SetUserId(Id userId) { m_provider.SetUserId(userId); }
    void OnUserIdChanged(Id userId, backend::UserIdEventType) override { SetUserId(userId); }
    void ShowTestSuite() { m_provider.ShowTestSuite(); }
    adverts::AdProvider& AdProvider() const { return m_provider; }
    std::string ProviderString() const;

    engine::Listeners<Id, const Impression&> onShow;
    engine::Listeners<Id, AdFailure> onShowFailure, onUnavailable;
    engine::Listeners<Id> onAvailable, onClick, onNotMappedPlacement;
    engine::Listeners<Id, bool> onCompletion;  // the flag tells whether the reward was earned
    bool EnableDebug = false;                  // whether failures are logged, and told apart

private:
    MaybePlacement Map(Id placementId) const { return m_placements.GetPlacementFromPlacementId(placementId); }
    MaybePlacement MapToShow(Id placementId);
    std::string IdOf(const MaybePlacement& placement) const;
    void ShowLoadedRewardedAd(Id placementId, const std::function<void(Id)>& onNoInternetConnection);
    AdFailure TryRequestAndShowExtracted(Id placementId);
    AdFailure ReportFailure(AdFailure failure) const;

    void OnShow(const MaybePlacement& placement, const Impression& impression);
    void OnShowFailure(const MaybePlacement& placement, AdFailure failure);
    void OnAvailable(const MaybePlacement& placement) { onAvailable(IdOf(placement)); }
    void OnUnavailable(const MaybePlacement& placement, AdFailure) { onUnavailable(IdOf(placement), AdFailure::PlacementUnavailable); }
    void OnCompletion(const MaybePlacement& placement, bool rewarded);
    void OnClick(const MaybePlacement& placement) { onClick(IdOf(placement)); }

    adverts::AdProvider& m_provider;
    const AdPlacementsProvider& m_placements;
    const settings::IConnectivityService& m_connectivity;
    engine::Sound& m_sound;
    bool m_isInitialised = false;
    // The placement that was last to be shown, with the game's id for it: several ids may share a placement, and new settings may
    // drop it.
    std::pair<MaybePlacement, std::string> m_lastAsked;
};

}  // namespace adverts
