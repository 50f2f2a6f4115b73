#include "app/bootstrap/composition.h"
#include "app/bootstrap/game.h"
#include "app/bootstrap/remote_settings_data_models.h"
#include "app/bootstrap/steps/steps.h"
#include "engine/app/folders.h"
#include "engine/input/input.h"
#include "game/events/events_registrar.h"
#include "kit/content/catalog/catalog_utils.h"
#include "kit/foundation/files/brisa_file_systems.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/files/pass_phrase.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/files/staged_file_system.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/haptics/android_haptics_adapter.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/haptics/haptic_feedback_service.h"
#include "rules/config/gm_config.h"
#include "rules/shop/game_iap_service.h"
#include "services/backend/core/base_url.h"
#include "services/backend/core/player_life.h"
#include "services/backend/game_manager_service.h"
#include "services/backend/player_data/player_state_service.h"
#include "services/backend/transport/curl_transport.h"
#include "services/backend/transport/http_request_provider.h"
#include "services/backend/transport/websocket_provider.h"
#include "services/dlc/content_engine/content_engine_service.h"
#include "services/dlc/dlc_service.h"
#include "services/dlc/manifests/dlc_manifest_provider_factory.h"
#include "services/events/event_service.h"
#include "services/inventory/gm_inventory_service.h"
#include "services/inventory/store/deferred_purchases.h"
#include "services/inventory/store/exchange_rates.h"
#include "services/leaderboards/gm_leaderboard_provider.h"
#include "services/leaderboards/leaderboards_service.h"
#include "services/multiplayer/matchmaking_service.h"
#include "services/multiplayer/shared_state_service.h"
#include "services/promo_play/sign_in/auth_browser.h"
#include "services/promo_play/sign_in/zendry_sign_in_context.h"
#include "services/promo_play/zendry_geo_location_service.h"
#include "services/promo_play/zendry_player_deletion_service.h"
#include "services/promo_play/zendry_social_store_service.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/device_uptime.h"
#include "services/settings/remote_settings_service.h"
#include "services/settings/time_service.h"
#include "services/web_view/web_view_platform.h"

namespace bootstrap {

static void CreateHapticFeedbackService(Composition& c) {
    const auto settings = c.Settings<haptics::HapticsServiceSettings>("Settings/Haptics");
    const auto vibrator = c.Outside().analyticsPlatforms.vibrator;
    haptics::IHapticsPluginAdapter& adapter = vibrator
                                                  ? c.Keep<haptics::AndroidHapticsAdapter>(*vibrator, c.Engine().Clock())
                                                  : c.Provide<haptics::IHapticsPluginAdapter>(c.Keep<haptics::DisabledHapticsAdapter>());
    c.AddCore<haptics::HapticFeedbackService>(adapter, settings->MaxNumberConcurrentEffects, settings->BufferLimit);
}

// Makes the file systems for what is saved while the player plays. They don't wait until the device has written it; what must be on
// the device before the game goes on uses BrisaFSPersistentData.
static void CreateSavedGameFiles(Composition& c) {
    auto& files = c.Keep<foundation::StagedFileSystem>(c.Engine().GetFolders().PersistentData());
    auto& encryptedFiles = c.Keep<foundation::EncryptedFileSystem>(files, foundation::BuildPassPhrase(), c.Engine().Clock());
    c.Keep<foundation::DataStoreManager>(files, encryptedFiles);
    c.Get<Game>().WillWipeDevice.Add(&files, &foundation::StagedFileSystem::WaitForDevice);
}

static foundation::DataStoreManager& CreateRecords(Composition& c) {
    return c.Keep<foundation::DataStoreManager>(c.Get<foundation::StagedFileSystem>(), c.Get<foundation::EncryptedFileSystem>());
}

// Makes the services for HTTP and WebSocket requests. Later steps find them by their interfaces.
static void SetupNetwork(Composition& c) {
    const OutsideWorld& outside = c.Outside();
    const std::string userAgent = foundation::Build::Data(c.Engine().GetAssets())->UserAgent();
    backend::GmBaseUrl::SetupGmUrlRewrites(c.Engine().GetAssets());
    auto& transport =
        c.Provide<backend::IHttpTransport>(outside.httpTransport ? *outside.httpTransport : c.Keep<backend::CurlTransport>(userAgent));
    c.Provide<backend::IHttpRequestProvider>(c.Keep<backend::EngineHttpRequestProvider>(transport, c.Engine().Clock()));
    c.Provide<backend::IWebSocketFactory>(outside.webSocketFactory ? *outside.webSocketFactory
                                                                   : c.Keep<backend::NativeWebSocketFactory>(userAgent));
    c.Provide<settings::IReachability>(outside.reachability ? *outside.reachability
                                                            : c.Keep<settings::DeviceReachability>(c.Engine().Clock()));
}

static void SetupGameManagerService(Composition& c) {
    engine::Engine& engine = c.Engine();
    const auto build = foundation::Build::Data(engine.GetAssets());
    const std::string domain = backend::GmBaseUrl::Domain(engine.GetAssets(), build->GMEnvironment());
    auto& files = c.Get<foundation::BrisaFSPersistentData>();
    auto& savedGameFiles = c.Get<foundation::StagedFileSystem>();
    auto& encryptedSavedGameFiles = c.Get<foundation::EncryptedFileSystem>();
    auto& requests = c.Get<backend::IHttpRequestProvider>();
    auto& config = c.Keep<config::GMConfig>(build->StoreVendor(), build->ApplicationVersion());

    auto& connectivity =
        c.Keep<settings::ConnectivityService>(c.Get<settings::IReachability>(), engine.Clock(), savedGameFiles, encryptedSavedGameFiles);
    auto& time = c.Keep<settings::TimeService>(settings::TimeServiceSetup{
        .connectivity = connectivity,
        .requestProvider = requests,
        .gameCode = config.GameCode(),
        .baseDomain = domain,
        .fileSystem = savedGameFiles,
        .encryptedFileSystem = encryptedSavedGameFiles,
        .clock = engine.Clock(),
        .uptime = c.Keep<settings::DeviceUptimeProvider>(engine.Clock()),
        .focusChanged = engine.GetInput().FocusChanged(),
    });
    auto& gm = c.AddCore<backend::GameManagerService>(backend::GameManagerSetup{
        .config = config,
        .connectivity = connectivity,
        .time = time,
        .clock = engine.Clock(),
        .requestProvider = requests,
        .sessionAuthFactory = c.Keep<config::ZendrySessionAuthFactory>(),
        .baseDomain = domain,
        .fileSystem = files.Unencrypted(),
        .encryptedFileSystem = files.Encrypted(),
        .savedGames = CreateRecords(c),
        .savedGameFiles = savedGameFiles,
        .resources = c.Get<foundation::EngineResourceLoader>(),
        .webSockets = c.Get<backend::IWebSocketFactory>(),
        .storeVendor = build->StoreVendor(),
    });
    c.RegisterCore(connectivity);
    c.RegisterCore(time);
    c.Provide(gm.PlayerStateService());
    c.Provide(gm.InventoryService());
}

static void SetupContentEngineService(Composition& c, std::string eventsAcceptHeader) {
    constexpr std::uint32_t k_refreshCooldownSeconds = 300;
    c.AddCore<dlc::ContentEngineService>(c.Get<settings::ConnectivityService>(), c.Get<settings::TimeService>(),
                                         c.Get<backend::GameManagerService>(), std::move(eventsAcceptHeader), k_refreshCooldownSeconds,
                                         c.Get<foundation::StagedFileSystem>(), c.Get<foundation::EncryptedFileSystem>(),
                                         c.Engine().GetInput().FocusChanged());
}

static void CreateRemoteSettingsService(Composition& c) {
    auto& content = c.Get<dlc::ContentEngineService>();
    auto& remote = c.AddCore<settings::RemoteSettingsService>(content, RemoteSettingsDataModels::DataModels(),
                                                              c.Get<foundation::EngineResourceLoader>(), "Settings/GameSettings");
    content.OnDataUpdated().Add(&remote, &settings::RemoteSettingsService::NoteNewCatalog);
}

static void CreateDLCService(Composition& c) {
    engine::Engine& engine = c.Engine();
    auto& gm = c.Get<backend::GameManagerService>();
    const dlc::DlcManifestProviderFactory providers(gm, gm.GameDLCService(), c.Get<dlc::ContentEngineService>());
    c.AddCore<dlc::DLCService>(
        providers, content::CatalogUtils::PrePackedContentResourcesPath, /*useFileChecksum*/ true,
        dlc::DLCEnvironment{c.Get<foundation::BrisaFSPersistentData>().Unencrypted(), c.Get<foundation::StagedFileSystem>(),
                            c.Get<backend::IHttpTransport>(), engine.Clock(), engine.Random(), engine.Options().assetFolder});
}

static void CreateLeaderboardService(Composition& c) {
    auto& gm = c.Get<backend::GameManagerService>();
    auto& provider =
        c.Keep<leaderboards::GmLeaderboardProvider>(gm.LeaderboardService(), gm.ClansLeaderboardsService(), gm.LeaguesService());
    c.AddCore<leaderboards::LeaderboardsService>(provider, c.Get<settings::TimeService>(), gm.Player());
}

static void CreateEventService(Composition& c) {
    c.AddCore<events::EventService>(events::EventServiceSetup{
        .types = c.Get<events::EventTypes>(),
        .gameManagerService = c.Get<backend::GameManagerService>(),
        .contentEngineService = c.Get<dlc::ContentEngineService>(),
        .timeService = c.Get<settings::TimeService>(),
        .dlcService = c.Get<dlc::DLCService>(),
        .drawing = c.Engine().GetDrawing(),
    });
}

static void CreateGameIapService(Composition& c) {
    const auto& build = c.Get<const foundation::BuildData>();
    auto& files = c.Get<foundation::BrisaFSPersistentData>();
    const bool isProduction = build.GMEnvironment() == foundation::GameManagerEnvironment::Production;
    const inventory::IapService::Setup setup{
        .requestProvider = c.Get<backend::IHttpRequestProvider>(),
        .connectivityService = c.Get<settings::ConnectivityService>(),
        .exchangeRatesRepository = c.Keep<inventory::ExchangeRatesRepositoryDataStore>(c.Get<foundation::StagedFileSystem>(),
                                                                                       c.Get<foundation::EncryptedFileSystem>()),
        .timeService = c.Get<settings::TimeService>(),
        .purchasingModule =
            c.Keep<inventory::PurchasingModule>(c.Outside().store, build.StoreVendor(), isProduction ? "production" : "staging"),
        .deferredPurchaseRepository =
            c.Keep<inventory::DeferredPurchasesRepository>(files.Unencrypted(), files.Unencrypted(), c.Keep<inventory::ReceiptParser>()),
        .baseDomain = backend::GmBaseUrl::Domain(c.Engine().GetAssets(), build.GMEnvironment()),
    };
    auto& iap = c.RegisterCore(c.Add<shop::GameIapService>(setup, c.Get<settings::RemoteSettingsService>()));
    iap.SetUserIdProvider(
        c.Keep<shop::GmIapUserIdProvider>(c.Get<backend::GameManagerService>(), c.Engine().GetPreferences(), c.Engine().Clock()));
}

static void CreatePartnerServices(Composition& c) {
    const auto& build = c.Get<const foundation::BuildData>();
    const auto partner = c.Settings<promo_play::ZendrySettings>(promo_play::ZendrySettings::k_settingsFilePath);
    const auto& configuration = c.Keep<promo_play::ZendryConfiguration>(partner->Configuration(build));
    auto& requests = c.Get<backend::IHttpRequestProvider>();
    auto& records = c.Get<foundation::DataStoreManager>();
    const auto& time = c.Get<settings::TimeService>();
    constexpr int k_profileCacheSeconds = 300;
    c.AddCore<promo_play::ZendryGeoLocationService>(configuration, build, requests, CreateRecords(c));
    c.AddCore<promo_play::ZendryPlayerDeletionService>(configuration, build, requests, time);
    auto& profiles = c.AddCore<promo_play::ZendrySocialStoreService>(configuration, build, requests, time, k_profileCacheSeconds);
    c.Get<backend::GameManagerService>().Player().Bind(&profiles);

    const OutsideWorld& outside = c.Outside();
    if (outside.webViews) c.AddCore<web_view::WebViewService>(*outside.webViews);
    c.Keep<promo_play::ZendrySignInContext>(promo_play::ZendrySignInContext{
        .configuration = configuration,
        .build = build,
        .requests = requests,
        .tokens = c.Keep<promo_play::ZendryTokenManager>(records),
        .cache = c.Keep<promo_play::ZendryAuthenticationCacheManager>(records),
        .clock = c.Engine().Clock(),
        .input = c.Engine().GetInput(),
        .systemBrowser = outside.systemBrowser ? *outside.systemBrowser : c.Keep<promo_play::EngineSystemBrowser>(c.Engine().GetScreen()),
        .authBrowser = outside.authBrowser,
        .facebook = outside.facebook,
    });
}

static void CreateMultiplayerServices(Composition& c) {
    auto& gm = c.Get<backend::GameManagerService>();
    c.AddCore<multiplayer::MatchmakingService>(gm.MatchmakingService());
    c.AddCore<multiplayer::SharedStateService>(gm.SharedStateService(), c.Get<settings::TimeService>(), gm.Player());
}

void CreateBrisaServices(Composition& c) {
    CreateSavedGameFiles(c);
    SetupNetwork(c);
    CreateHapticFeedbackService(c);
    SetupGameManagerService(c);
    auto& events = c.Keep<events::EventsRegistrar>(c.Keep<events::EventTypes>(), c.AppServices(), c.Engine());
    SetupContentEngineService(c, events.RegisterEvents());
    CreateRemoteSettingsService(c);
    CreateDLCService(c);
    CreateLeaderboardService(c);
    CreateEventService(c);
    CreateGameIapService(c);
    CreatePartnerServices(c);
    CreateAnalyticsPlatforms(c);
    CreateMultiplayerServices(c);
}

}  // namespace bootstrap
