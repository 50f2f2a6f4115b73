#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/analytics/promo_play/promo_play_analytics_manager.h"
#include "game/analytics/properties/game_user_properties_provider.h"
#include "game/compliance/game_geo_location_info_service.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/notifications/game_local_notification_service.h"
#include "game/sweepstakes/active_event_reporter.h"
#include "game/sweepstakes/local_notification_builder.h"
#include "game/sweepstakes/prize_monitor.h"
#include "game/sweepstakes/shop/sweep_stake_shop_coordinator.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "kit/foundation/prefixed_logger.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/shop/game_iap_service.h"
#include "rules/social/game_social_service.h"
#include "services/backend/core/player_life.h"
#include "services/backend/game_manager_service.h"
#include "services/promo_play/partner/zendry_promotional_play_adaptor.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/remote_settings_service.h"
#include "services/settings/time_service.h"

namespace bootstrap {

static sweepstakes::GamePromotionalPlayService& CreateGamePromotionalPlayService(Composition& c, foundation::ICustomLogger& logger,
                                                                                 const sweepstakes::SweepStakeSettings& settings) {
    auto& partner = c.Get<promo_play::ZendrySignInContext>();
    const auto& time = c.Get<settings::TimeService>();
    auto& requests =
        c.Keep<promo_play::HttpRequestRetryController>(partner.requests, c.Keep<promo_play::DefaultRetryWaiterController>(partner.clock),
                                                       c.Keep<promo_play::RateLimiter>(), partner.clock);
    auto& adaptor = c.Keep<promo_play::ZendryPromotionalPlayAdaptor>(
        promo_play::ZendryPromotionalPlayAdaptor::Setup{partner, requests, time, c.Get<backend::GameManagerService>()});
    c.Get<shop::GameIapService>().RegisterReceiptVerificator(adaptor);

    auto& facade = c.AddCore<promo_play::PromotionalPlayService>(adaptor, time);
    auto& service = c.Add<sweepstakes::GamePromotionalPlayService>(adaptor, facade, logger, settings.ForcedEndPointResponses);
    c.Keep<sweepstakes::ActiveEventReporter>(service, c.Get<account::GameAccountService>(), c.Get<framework::SignalService>());
    return service;
}

void CreatePromotionalPlayService(Composition& c) {
    using namespace sweepstakes;
    auto& accounts = c.Get<account::GameAccountService>();
    auto& socialService = c.Get<social::GameSocialService>();
    auto& geoInformation = c.Get<compliance::GameGeoLocationInfoService>();
    auto& configuration = c.Get<config::GameConfigurationService>();
    const auto& time = c.Get<settings::TimeService>();
    const engine::IDeviceClock& clock = c.Engine().Clock();

    auto& logger = c.Keep<foundation::PrefixedLogger>("PromoPlay");
    auto& settingsProvider = c.Keep<SweepStakesSettingsProvider>(c.Settings<SweepStakeSettings>(SweepStakeSettings::k_path),
                                                                 c.Get<settings::RemoteSettingsService>());
    const SweepStakeSettings& bundled = settingsProvider.BundledSettings();
    auto& promotionalPlay = CreateGamePromotionalPlayService(c, logger, bundled);

    auto& login = c.Keep<SweepStakesLoginProvider>(bundled, socialService, c.Get<promo_play::ZendryTokenManager>(), time);
    auto& terms = c.Keep<SweepStakeTermsController>(accounts, promotionalPlay.BrisaPromotionalPlayService(), clock, logger);
    auto& geoRestriction = c.Keep<SweepStakeGeoRestrictionController>(accounts);
    auto& availability = c.Keep<SweepStakeAvailabilityController>(bundled.Enabled, bundled.Prerequisites,
                                                                  c.Keep<SweepStakePrerequisitePackageCreator>(accounts, configuration),
                                                                  geoRestriction, geoInformation, logger);
    auto& eventProvider = c.Keep<SweepStakesEventProvider>(
        SweepStakesEventProvider::Setup{c.Get<events::GameBrisaEventService>(), promotionalPlay, availability, time, clock, logger});
    if (bundled.EmbeddedClientEventModel.Enabled) eventProvider.CachedCompositeEvent().Set(bundled.EmbeddedClientEventModel);

    auto& analyticsManager = c.Keep<analytics::PromoPlayAnalyticsManager>(c.Get<framework::SignalService>(), promotionalPlay, accounts);
    auto& shopCoordinator = c.Keep<SweepStakeShopCoordinator>(SweepStakeShopSetup{
        promotionalPlay, availability, terms, login, eventProvider, accounts, time, configuration, logger, analyticsManager});
    backend::PlayerLife& player = c.Get<backend::GameManagerService>().Player();
    player.Bind(&terms, &SweepStakeTermsController::ForgetPlayer);
    player.Bind(&eventProvider, &SweepStakesEventProvider::ForgetPartnerEvent);
    player.Bind(&shopCoordinator, &SweepStakeShopCoordinator::ForgetPlayer);
    auto& service = c.Add<SweepStakeService>(SweepStakeService::Setup{
        .promotionalPlay = promotionalPlay,
        .accounts = accounts,
        .socialService = socialService,
        .geoInformation = geoInformation,
        .timeProvider = time,
        .logger = logger,
        .shopCoordinator = shopCoordinator,
        .availability = availability,
        .terms = terms,
        .geoRestriction = geoRestriction,
        .login = login,
        .eventProvider = eventProvider,
        .settings = settingsProvider,
        .prizeMonitor = c.Keep<SweepStakePrizeMonitor>(eventProvider, promotionalPlay),
        .analyticsManager = analyticsManager,
    });
    c.Get<analytics::GameUserPropertiesProvider>().SetSweepstakes(service);
    settingsProvider.UpdateSettingsFromRemote();
    c.Get<settings::ConnectivityService>().OnConnectionStatusChanged.Add(&service, &SweepStakeService::OnConnectionStatusChanged);

    auto& notifications = c.Get<notifications::GameLocalNotificationService>();
    notifications.AddBuilder(std::make_shared<PromoPlayLocalNotificationBuilder>(notifications.LocalNotificationService(), service,
                                                                                 c.Get<presentation::GameLocalisationService>(), time));
}

}  // namespace bootstrap
