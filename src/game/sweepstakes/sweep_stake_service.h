#pragma once

#include "game/events/core/medallion_contracts.h"
#include "game/hud/medallions/medallion_factory.h"
#include "game/sweepstakes/event/event_provider.h"
#include "game/sweepstakes/game_promotional_play_service.h"
#include "game/sweepstakes/gates/availability_controller.h"
#include "game/sweepstakes/gates/geo_restriction_controller.h"
#include "game/sweepstakes/gates/login_provider.h"
#include "game/sweepstakes/gates/terms_controller.h"
#include "rules/account/game_account_provider.h"
#include "rules/config/game_feature_registry_service.h"

namespace analytics {
class PromoPlayAnalyticsManager;
}

namespace framework {
class INotificationEvaluator;
}

namespace promo_play {
struct GeoLocationInfo;
}

namespace social {
class GameSocialService;
}

namespace sweepstakes {

class SweepStakeEventMedallionCreator;
class SweepStakeMedallionAvailabilityProvider;
class SweepStakesAccountData;
class SweepStakeShopCoordinator;
class SweepStakeViewThemePainter;

// The sweepstakes as a feature of the game: whom the screens, the HUD and the start-up ask. It picks the partner's event for the
// player's country, and has it fetched anew whenever something has happened that changes it.
class SweepStakeService : public engine::Living,
                          public framework::IService,
                          public framework::IUpdateSubscriber,
                          public framework::IAppFocusSubscriber,
                          public config::IGameFeature,
                          public hud::IMedallionCreator,
                          public events::IMedallionAvailabilityNotifier {
public:
    static constexpr const char* k_medallionIdentifier = "SweepStakeEvent";

    struct Setup {
        GamePromotionalPlayService& promotionalPlay;
        account::GameAccountProvider& accounts;
        social::GameSocialService& socialService;
        compliance::GameGeoLocationInfoService& geoInformation;
        const framework::ITimeProvider& timeProvider;
        foundation::ICustomLogger& logger;
        SweepStakeShopCoordinator& shopCoordinator;
        sweepstakes::SweepStakeAvailabilityController& availability;
        sweepstakes::SweepStakeTermsController& terms;
        sweepstakes::SweepStakeGeoRestrictionController& geoRestriction;
        const SweepStakesLoginProvider& login;
        sweepstakes::SweepStakesEventProvider& eventProvider;
        sweepstakes::SweepStakesSettingsProvider& settings;
        framework::INotificationEvaluator& prizeMonitor;
        analytics::PromoPlayAnalyticsManager& analyticsManager;
    };

    explicit SweepStakeService(const Setup& setup);
    ~SweepStakeService() override;

    // The introduction is due from the start to the cut-off, until it has been seen.
    bool CanShowIntroductionPopup() const;
    // The farewell is due from the cut-off to the end, until it has been seen.
    bool CanShowEndOfEventPopup() const;
    // Whether the sweepstakes are closed for this player: for everybody before the start and after the end, and from the cut-off on
    // for those who haven't taken part.
    bool IsClosedForPlayer() const;
    // The medallion comes only after the introduction.
    bool CanShowMedallion() const override;
    std::string MedallionIdentifier() const override { return k_medallionIdentifier; }
    hud::IMedallionFactory& MedallionFactory() override;

    bool DoesGeoLocationNeedCanadianMathQuestion(const std::string& countryCode) const;
    // Whether this player has to answer a maths question: by their country, or because the settings force it.
    bool NeedsCanadianMathQuestion() const;
    void CacheResourcesOfCurrentEvent();

    int RemindersThisSession() const { return m_remindersThisSession; }
    void SetRemindersThisSession(int count) { m_remindersThisSession = count; }

    engine::Maybe<SweepStakesAccountData> AccountData() const;
    GamePromotionalPlayService& PromotionalPlayService() const { return m_setup.promotionalPlay; }
    sweepstakes::SweepStakesEventProvider& SweepStakesEventProvider() const { return m_setup.eventProvider; }
    sweepstakes::SweepStakesSettingsProvider& SweepStakesSettingsProvider() const { return m_setup.settings; }
    sweepstakes::SweepStakeAvailabilityController& SweepStakeAvailabilityController() const { return m_setup.availability; }
    sweepstakes::SweepStakeTermsController& SweepStakeTermsController() const { return m_setup.terms; }
    sweepstakes::SweepStakeGeoRestrictionController& SweepStakeGeoRestrictionController() const { return m_setup.geoRestriction; }
    const SweepStakesLoginProvider& SweepStakeLoginProvider() const { return m_setup.login; }
    SweepStakeShopCoordinator& SweepStakeShopItemCoordinator() const { return m_setup.shopCoordinator; }
    framework::INotificationEvaluator& SweepStakePrizeNotificationEvaluator() const { return m_setup.prizeMonitor; }
    sweepstakes::SweepStakeViewThemePainter& SweepStakeViewThemePainter() const { return *m_themePainter; }
    sweepstakes::SweepStakeMedallionAvailabilityProvider& SweepStakeMedallionAvailabilityProvider() const {
        return *m_medallionAvailability;
    }
    analytics::PromoPlayAnalyticsManager& PromoPlayAnalyticsManager() const { return m_setup.analyticsManager; }
    const compliance::GameGeoLocationInfoService& GeoLocationInfoService() const { return m_setup.geoInformation; }
    foundation::ICustomLogger& Logger() const { return m_setup.logger; }

    void Update() override;
    void AppLostFocus() override {}
    void AppGainedFocus() override { AskForWhatIsMissing(); }
    void OnConnectionStatusChanged(bool isConnected) {
        if (isConnected) AskForWhatIsMissing();
    }

private:
    void OnSignInCompleted(const std::string& status, const std::string&, const std::string& linkType, bool, bool);
    void OnTokensRefreshed(bool success);
    void OnReauthenticated(bool success);
    void RefreshStatuses();
    // Asks once more for what isn't known. The first request may have been made in a tunnel, or at a place where the player can't
    // take part.
    void AskForWhatIsMissing();
    void OnPlayStarted() { m_setup.eventProvider.RefreshAfterChange(&SweepStakeCompositeEvent::TakeTicketsForCard); }
    void OnRewardUncovered(const promo_play::ScratchResult& scratch) {
        m_setup.eventProvider.RefreshAfterChange([&](SweepStakeCompositeEvent& event) {
            if (scratch.Reward) event.Add(*scratch.Reward);
        });
    }
    void OnRewardRedeemed(const std::string& rewardId) {
        m_setup.eventProvider.RefreshAfterChange([&](SweepStakeCompositeEvent& event) { event.TakeSetFor(rewardId); });
    }
    void OnTermsApprovalChanged();

    void OnSettingsRefreshed(const SweepStakesSettings& settings) { m_setup.availability.SetEnabled(settings.Enabled); }
    void OnGeoRestrictionChanged();
    void OnMedallionBecameAvailable(const std::string& identifier) { OnMedallionBecameAvailableEvent.Raise(identifier); }

    void OnGeoInformationChanged(const promo_play::GeoLocationInfo&) { OnEventChanged(m_setup.eventProvider.CachedCompositeEvent()); }
    void OnEventChanged(SweepStakeCompositeEvent& event);
    void OnEventIdentifierSet(const std::string& id);
    void OnEventRequestResult(const sweepstakes::SweepStakesEventProvider::RequestOutcome& request);
    void ProvideDocuments(SweepStakeCompositeEvent& event);
    void KeepEventTimes(SweepStakeCompositeEvent& event);

    void OnIAPInfoRefreshed(bool, const engine::List<promo_play::PromotionalBundle>&, const promo_play::RestrictionsResponse& restrictions);

    void OnActiveGameAccountChanged(account::GameAccount& account);
    void OnAccountFlagWritten(const std::string& key, const bool&);

    const Setup m_setup;
    const std::unique_ptr<sweepstakes::SweepStakeViewThemePainter> m_themePainter;
    const std::unique_ptr<sweepstakes::SweepStakeMedallionAvailabilityProvider> m_medallionAvailability;
    const std::unique_ptr<SweepStakeEventMedallionCreator> m_medallionCreator;
    int m_remindersThisSession = 0;
};

}  // namespace sweepstakes
