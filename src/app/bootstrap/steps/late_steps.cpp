#include "app/bootstrap/composition.h"
#include "app/bootstrap/deferred/deferred_content_services.h"
#include "app/bootstrap/deferred/online_reconnector.h"
#include "app/bootstrap/steps/steps.h"
#include "game/compliance/game_geo_location_info_service.h"
#include "game/compliance/gdpr_service.h"
#include "game/events/board_collection/board_collection_atlas_override.h"
#include "game/events/core/deferred_event_services.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/leaderboards/leaderboard_score_sending_service.h"
#include "game/framework/redirection_service.h"
#include "game/rewards/elements/infinite_lives_sprite_atlas_override.h"
#include "game/sweepstakes/inventory_atlas_override.h"
#include "game/theming/theming_service.h"
#include "kit/foundation/build/build_data.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/widgets/notifications.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/game_achievements_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/config/game_feature_registry_service.h"
#include "rules/config/game_version_service.h"
#include "rules/inventory/play_on_service.h"
#include "rules/shop/game_ad_service.h"
#include "rules/shop/shop_service.h"
#include "rules/social/game_social_service.h"
#include "rules/social/player_profile_service.h"
#include "rules/social/trades/trade_service.h"
#include "services/analytics/achievements_service.h"
#include "services/backend/game_manager_service.h"
#include "services/content/game_content_service.h"
#include "services/content/game_dlc_service.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/remote_settings_service.h"
#include "services/settings/time_service.h"

namespace bootstrap {

static void CreateVersionService(Composition& c) {
    c.Add<config::GameVersionService>(c.Get<const foundation::BuildData>().ApplicationVersion(), c.Get<settings::RemoteSettingsService>(),
                                      c.Get<DeferredContentEngineService>(), c.Engine().GetPreferences());
}

static void RegisterSpriteOverrides(Composition& c) {
    using Atlas = rewards::InventoryItemSpriteAtlas;
    Atlas& atlas = *c.Keep<std::shared_ptr<Atlas>>(c.Settings<Atlas>("Icons/InventoryItems"));
    atlas.RegisterSpriteOverride(c.Keep<rewards::InfiniteLivesSpriteAtlasOverride>(atlas));
    atlas.RegisterSpriteOverride(c.Keep<events::BoardCollectionInventoryAtlasOverride>(c.Get<events::GameBrisaEventService>()));
    atlas.RegisterSpriteOverride(c.Keep<sweepstakes::SweepStakesInventoryAtlasOverride>(c.Get<sweepstakes::SweepStakesEventProvider>()));
}

static void CreateOnlineReconnector(Composition& c) {
    const OnlineReconnector::Setup setup{
        .gmService = c.Get<backend::GameManagerService>(),
        .connectivity = c.Get<settings::ConnectivityService>(),
        .signals = c.Get<framework::SignalService>(),
        .geoLocationInfo = c.Get<compliance::GameGeoLocationInfoService>(),
        .accounts = c.Get<account::GameAccountService>(),
        .clock = c.Engine().Clock(),
    };
    auto& reconnector = c.Add<OnlineReconnector>(setup, c.Get<account::DeferredGameManagerService>());
    c.Get<social::GameSocialService>().SignedOutEvent.Add(&reconnector, &OnlineReconnector::DeferredGameManagerConnect);
    auto& reconnected = reconnector.ReconnectCompletedEvent();
    reconnected.Add(&c.Get<DeferredContentEngineService>(), &DeferredContentEngineService::Start);
    reconnected.Add(&c.Get<compliance::DeferredGdprService>(), &compliance::DeferredGdprService::Start);
    reconnected.Add(&c.Get<social::DeferredMatchmakingTradeService>(), &social::DeferredMatchmakingTradeService::Start);
    reconnected.Add(&c.Get<settings::TimeService>(), &settings::TimeService::SyncUnlessDone);
    reconnected.Add(&c.Get<content::GameDLCService>(), &content::GameDLCService::OnReconnected);
    using Profiles = social::PlayerProfileService;
    reconnected.Add(&c.Get<Profiles>(), &Profiles::OnBackendReturned);
    setup.connectivity.OnNetworkReturned.Add(&c.Get<Profiles>(), &Profiles::OnBackendReturned);
    using Conflicts = account::GameAccountConflictMonitoringService;
    setup.connectivity.OnNetworkReturned.Add(&c.Get<Conflicts>(), &Conflicts::OnBackendReturned);
    // Scores that couldn't be sent are sent as soon as the network is back, and not only after the next level: the event may be
    // over by then.
    using Scores = events::DeferredLeaderboardScoreSendingService;
    setup.connectivity.OnNetworkReturned.Add(&c.Get<Scores>(), &Scores::Start);
}

static void CreatePlayOnService(Composition& c) {
    auto& settings = c.Add<inventory::PlayOnTransactionSettingsProvider>(c.Settings<inventory::PlayOnServiceSettingsSO>("Settings/PlayOn"),
                                                                         c.Get<settings::RemoteSettingsService>());
    c.Add<inventory::PlayOnService>(c.Get<account::GameAccountService>(), c.Get<shop::GameAdService>(),
                                    c.Get<config::GameConfigurationService>(), c.Get<shop::ShopService>(), settings);
    c.Get<shop::ShopService>().AddItemSource([&settings] { return settings.GetAllPlayOnBundles(); });
}

static void CreateGameAchievements(Composition& c) {
    auto& achievements = c.Add<account::GameAchievementsService>(
        c.Get<analytics::IAchievementsService>(), c.Settings<account::GameAchievementServiceSettingsSO>("Settings/Achievements"),
        c.Get<account::MatchGameManagerService>(), c.Get<account::GameAccountService>());
    c.Get<config::GameFeatureRegistryService>().RegisterGameFeature(achievements);
    achievements.Initialise();
}

static void CreateThemingService(Composition& c) {
    c.Add<theming::ThemingService>(engine::List<const theming::IThemingProvider*>{
        &c.Keep<theming::EmbeddedThemingProvider>(c.Settings<theming::EmbeddedThemesSettingsSO>("Settings/Themes"),
                                                  c.Get<content::GameContentService>().CAS()),
        &c.Keep<theming::EventBasedThemingProvider>(c.Get<events::GameBrisaEventService>()),
    });
}

static void SendScoresOfNewEvents(Composition& c) {
    using Scores = events::LeaderboardScoreSendingService;
    c.Get<events::GameBrisaEventService>().OnRefreshedEvents.Add(&c.Get<Scores>(), &Scores::OnActiveEventsChanged);
}

void CreateLateServices(Composition& c) {
    CreateVersionService(c);
    c.Register(c.Get<framework::NotificationEvaluatorProviderService>());
    c.Add<framework::RedirectionService>();
    RegisterSpriteOverrides(c);
    CreateOnlineReconnector(c);
    SendScoresOfNewEvents(c);
    CreatePlayOnService(c);
    CreateGameAchievements(c);
    CreateThemingService(c);
    // This service saves the account when the app loses the focus. It is registered last, so that all others have noted their state
    // in the account by then.
    c.Register(c.Get<account::GameAccountConflictMonitoringService>());
}

}  // namespace bootstrap
