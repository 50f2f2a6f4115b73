#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/compliance/gdpr_service.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/minigames/token_event_services.h"
#include "game/events/multiplier/multiplier_leaderboard_event_service.h"
#include "game/events/race/competitive_burst_event_service.h"
#include "game/events/reward_track/reward_track_event_service.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/wall_clock.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/progress/hero_mode_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/config/game_feature_registry_service.h"
#include "rules/social/mischief/mischief_social_feature_service.h"
#include "services/analytics/compliance/consent_management_service.h"
#include "services/analytics/player_consent_service.h"
#include "services/backend/game_manager_service.h"
#include "services/settings/time_service.h"

namespace bootstrap {

static void CreateGdprService(Composition& c) {
    using Settings = analytics::ConsentManagementSettings;
    c.Add<compliance::GdprService>(c.Get<account::GameAccountService>(), c.Get<backend::GameManagerService>().ConsentService(),
                                   c.Engine().GetScreen(), c.Settings<Settings>(Settings::k_settingsFilePath)->documentationSite)
        .Initialise();
}

static void AddEventCurrencyRewards(Composition& c) {
    c.Get<account::RewardHandler>().AddStrategy(std::make_shared<account::EventCurrencyRewardHandlerStrategy>(
        c.Get<events::GameBrisaEventService>(), c.Get<framework::SignalService>()));
}

// Registers the game's features. A player who is about to give up a level is told in this order what he would lose.
static void RegisterGameFeatures(Composition& c) {
    auto& features = c.Get<config::GameFeatureRegistryService>();
    features.RegisterGameFeature(c.Get<account::WinStreakService>());
    features.RegisterGameFeature(c.Get<account::HeroModeService>());
    features.RegisterGameFeature(c.Add<events::RewardTrackEventService>(
        c.Get<events::GameBrisaEventService>(), c.Settings<events::RewardTrackEventServiceSettings>("Settings/RewardTrack"),
        c.Get<presentation::GameLocalisationService>()));
    features.RegisterGameFeature(c.Add<events::MultiplierLeaderboardEventService>(
        c.Get<events::GameBrisaEventService>(), c.Settings<events::LeaderboardEventServiceSettings>("Settings/MultiplierLeaderboard")));
    features.RegisterGameFeature(c.Add<events::CompetitiveBurstEventService>(
        c.Get<events::GameBrisaEventService>(), c.Settings<events::LeaderboardEventServiceSettings>("Settings/CompetitiveBurst")));
    features.RegisterGameFeature(c.Add<events::PictureRevealEventService>(
        c.Get<events::GameBrisaEventService>(), c.Settings<events::PictureRevealEventServiceSettings>("Settings/PictureReveal")));
    features.RegisterGameFeature(c.Add<events::MinigameDigEventService>(
        c.Get<events::GameBrisaEventService>(), c.Settings<events::MinigameDigEventServiceSettings>("Settings/MinigameDig")));
    features.RegisterGameFeature(c.Get<account::EndOfContentService>());
    features.RegisterGameFeature(c.Get<social::MischiefSocialFeatureService>());
}

void CreateBusinessServices(Composition& c) {
    CreateGdprService(c);
    CreateAnalyticsServices(c);
    AddEventCurrencyRewards(c);
    CreatePromotionalPlayService(c);
    CreateShopAndSales(c);
    CreateAdServices(c);
    RegisterGameFeatures(c);
}

}  // namespace bootstrap
