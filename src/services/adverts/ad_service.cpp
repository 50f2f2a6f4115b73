/*
 * Stands between the game, which speaks in its own placement ids, and the provider, which speaks
 * in placements. Requests are mapped on the way in, and the provider's events are mapped back by
 * IdOf before they go on to the game's listeners. m_lastAsked joins the two directions by
 * remembering which game id was asked for last. The sound gives way while an advert shows and
 * comes back when it ends, fails or is taken back.
 */
#include "services/adverts/ad_service.h"

#include "engine/base/type_name.h"
#include "engine/sound/sound.h"
#include "kit/foundation/debug.h"
#include "services/settings/connectivity_service.h"

namespace adverts {

namespace {

const auto s_adServiceDebug = foundation::DebugManager::GetDebug<AdService>();

AdFailure ReportTryCatchFailure(const std::exception& error) {
    s_adServiceDebug.Error(std::string("Exception occured: ") + error.what());
    return AdFailure::Unknown;
}

}  // namespace

AdService::AdService(adverts::AdProvider& adProvider, AdPlacementsProvider& adPlacementsProvider,
                     const settings::IConnectivityService& connectivity, engine::Sound& sound)
    : m_provider(adProvider), m_placements(adPlacementsProvider), m_connectivity(connectivity), m_sound(sound) {
    // The provider hears of new placements directly, without passing through this class. The
    // events below come back here, to be given the game's ids.
    adPlacementsProvider.OnPlacementsUpdate.Add(&adProvider, &adverts::AdProvider::OnPlacementsUpdate);
    adProvider.onShow.Add(this, &AdService::OnShow);
    adProvider.onShowFailure.Add(this, &AdService::OnShowFailure);
    adProvider.onAvailable.Add(this, &AdService::OnAvailable);
    adProvider.onUnavailable.Add(this, &AdService::OnUnavailable);
    adProvider.onCompletion.Add(this, &AdService::OnCompletion);
    adProvider.onClick.Add(this, &AdService::OnClick);
}

AdFailure AdService::Initialise(engine::Maybe<analytics::IConsentReceiverRegistry> consentManagementService) {
    if (m_isInitialised) return ReportFailure(AdFailure::InitialisingWhenInitialised);
    try {
        m_provider.Initialise(m_placements.GetRewardedAdIdsArray(), m_placements.GetInterstitialAdIdsArray());
        // Set only once the provider has got through its Initialise, so after an exception there a
        // further attempt is let through.
        m_isInitialised = true;
        // Registered after the provider is initialised, so that consent reaches one that is ready
        // for it.
        if (consentManagementService) consentManagementService->RegisterReceiver(m_provider);
        return AdFailure::None;
    } catch (const std::exception& error) {
        return ReportTryCatchFailure(error);
    }
}

AdFailure AdService::TryRequestAndShowRewardedAd(Id placementId, const std::function<void(Id)>& onNoInternetConnectionForRewarded) {
    // The two ways report differently. Without progressive loading the result tells of a wrong
    // state or an exception; with it the result is None even when nothing shows, and the reason
    // comes through the callback or an event.
    if (!m_provider.HasProgressiveLoading()) return TryRequestAndShowExtracted(placementId);
    ShowLoadedRewardedAd(placementId, onNoInternetConnectionForRewarded);
    return AdFailure::None;
}

void AdService::TakeShowBack(Id placementId) {
    m_provider.TakeShowBack(Map(placementId));
    m_sound.SetGivingWay(false);
}

void AdService::ShowLoadedRewardedAd(Id placementId, const std::function<void(Id)>& onNoInternetConnection) {
    // The checks run from the broadest cause to the narrowest, and the first that fails is the
    // only one reported: no connection, no placement for the id, nothing loaded.
    if (!m_connectivity.ConnectionStatus()) return CallIfSet(onNoInternetConnection, placementId);
    const MaybePlacement placement = MapToShow(placementId);
    if (!placement) return onNotMappedPlacement(placementId);
    if (!m_provider.IsAvailable(placement)) return onUnavailable(placementId, AdFailure::ShowWhenUnavailable);
    m_provider.RequestAndShowRewardedAd(placement);
}

AdFailure AdService::TryRequestAndShowExtracted(Id placementId) {
    try {
        const MaybePlacement placement = Map(placementId);
        // Checked before m_lastAsked is written, so a refused call doesn't change the game id
        // under which the advert in progress is reported.
        if (m_provider.IsRequesting(placement) || m_provider.IsShowing(placement))
            return ReportFailure(AdFailure::RequestAndShowWrongState);
        m_lastAsked = {placement, placementId};
        if (m_provider.IsAvailable(placement)) {
            m_provider.CheckAndShowRewardedAd(placement);
        } else {
            m_provider.RequestAndShowRewardedAd(placement);
        }
        return AdFailure::None;
    } catch (const std::exception& error) {
        return ReportTryCatchFailure(error);
    }
}

void AdService::RequestInterstitialAd(Id placementId, std::function<void()> onRequestSuccess, std::function<void()> onRequestFailed) {
    m_provider.RequestInterstitialAd(Map(placementId), std::move(onRequestSuccess), std::move(onRequestFailed));
}

void AdService::ShowInterstitial(Id placementId, InterstitialCallbacks<std::string> callbacks) {
    // Availability comes first: when nothing is loaded, MapToShow isn't called and m_lastAsked
    // keeps its value. Both causes end in onShowFailed.
    const MaybePlacement placement = m_provider.IsInterstitialAvailable() ? MapToShow(placementId) : std::nullopt;
    if (!placement) return CallIfSet(callbacks.onShowFailed);
    // The callbacks are captured by value, because the provider calls them after this method and
    // its parameters are gone.
    const auto onShow = [this, tell = callbacks.onShow](const Impression& impression) {
        m_sound.SetGivingWay(true);
        impression->SetGamePlacementId(IdOf(impression->ProviderPlacement));
        CallIfSet(tell, impression);
    };
    const auto byGameId = [this](auto tell) {
        return [this, tell](const TypedAdPlacement& shown, const std::string& providerName) { CallIfSet(tell, IdOf(shown), providerName); };
    };
    const auto onClosed = [this, tell = byGameId(callbacks.onClosed)](const TypedAdPlacement& shown, const std::string& providerName) {
        m_sound.SetGivingWay(false);
        tell(shown, providerName);
    };
    m_provider.ShowInterstitialAd(*placement, {onShow, callbacks.onShowFailed, byGameId(callbacks.onClicked), onClosed});
}

// The provider is polymorphic, so typeid on the reference gives the concrete class and not
// AdProvider.
std::string AdService::ProviderString() const { return engine::FullTypeName(typeid(m_provider)); }

MaybePlacement AdService::MapToShow(Id placementId) {
    m_lastAsked = {Map(placementId), placementId};
    return m_lastAsked.first;
}

std::string AdService::IdOf(const MaybePlacement& placement) const {
    // Several game ids can share one placement. If "shop" and "level_end" do, and "level_end" was
    // asked for last, this returns "level_end", while the search below would return whichever
    // comes first in the map. An empty placement also matches here when the last id had no
    // mapping, so its failure still carries that id.
    if (m_lastAsked.first == placement) return m_lastAsked.second;
    if (!placement) throw engine::Error("The advert has no placement");
    return m_placements.GetPlacementIdFromPlacement(*placement);
}

AdFailure AdService::ReportFailure(AdFailure failure) const {
    // With EnableDebug off nothing is logged and the caller gets Unknown for any failure, so code
    // that tells failures apart by this result depends on the setting.
    if (!EnableDebug) return AdFailure::Unknown;
    if (failure == AdFailure::PlacementShowFailure) {
        s_adServiceDebug.Error("An error arose when showing a rewarded ad from placement with placementId");
    }
    if (failure == AdFailure::InitialisingWhenInitialised)
        s_adServiceDebug.Error("Initialising ad provider when it is already initialised.");
    return failure;
}

void AdService::OnShow(const MaybePlacement& placement, const Impression& impression) {
    m_sound.SetGivingWay(true);
    const std::string placementId = IdOf(placement);
    // The id is written into the impression before the event goes out, so listeners can read it
    // there too.
    impression->SetGamePlacementId(placementId);
    onShow(placementId, impression);
}

void AdService::OnCompletion(const MaybePlacement& placement, bool rewarded) {
    // The sound comes back before IdOf, which can throw, so an advert that can't be named doesn't
    // leave the sound held back.
    m_sound.SetGivingWay(false);
    onCompletion(IdOf(placement), rewarded);
}

void AdService::OnShowFailure(const MaybePlacement& placement, AdFailure failure) {
    m_sound.SetGivingWay(false);
    // Called for the log alone. Its result is dropped, and listeners get the provider's own
    // failure even when EnableDebug is off.
    ReportFailure(failure);
    onShowFailure(IdOf(placement), failure);
}

}  // namespace adverts
