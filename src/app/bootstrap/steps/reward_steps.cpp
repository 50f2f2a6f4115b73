#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/notifications/game_local_notification_service.h"
#include "game/notifications/lives_refilled_notification_builder.h"
#include "game/rewards/elements/reward_ui_element_factory.h"
#include "game/world_ui/shards/shard_inventory_notification_evaluator.h"
#include "game/world_ui/shards/shard_reward_ui_element_view.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/wall_clock.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/lives/player_lives_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/progress/hero_mode_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/reward_cards/board_reward_cards.h"
#include "rules/account/reward_cards/event_reward_card_provider.h"
#include "rules/account/rewards/reward_cards.h"
#include "rules/account/rewards/reward_mutator_service.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/board/board_info_service.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/config/game_configuration_service.h"
#include "services/backend/game_manager_service.h"
#include "services/content/game_content_service.h"
#include "services/settings/remote_settings_service.h"

namespace bootstrap {

static void CreateLocalNotifications(Composition& c) {
    const auto centre = c.Outside().analyticsPlatforms.notificationCentre;
    auto& platform = centre ? c.Keep<analytics::AndroidLocalNotificationPlatform>(*centre) : c.Keep<analytics::LocalNotificationPlatform>();
    const notifications::GameLocalNotificationService::Setup setup{
        .localNotificationService = c.AddCore<analytics::LocalNotificationService>(platform, c.Engine().Clock()),
        .centre = centre,
        .permission = c.Outside().notificationPermission,
        .preferences = c.Engine().GetPreferences(),
        .remoteSettingsService = c.Get<settings::RemoteSettingsService>(),
        .timeProvider = c.Get<framework::WallClockService>(),
        .localisationService = c.Get<presentation::GameLocalisationService>(),
        .cas = c.Get<content::GameContentService>().CAS(),
        .gameAccountService = c.Get<account::GameAccountService>(),
        .brisaEventService = c.Get<events::GameBrisaEventService>(),
        .endOfContent = c.Get<account::EndOfContentService>(),
    };
    c.Add<notifications::GameLocalNotificationService>(
        setup, c.Settings<notifications::LocalNotificationServiceSettings>("Settings/LocalNotifications"));
}

static void CreateLivesService(Composition& c) {
    auto& localisation = c.Get<presentation::GameLocalisationService>();
    auto& lives =
        c.Add<account::PlayerLivesService>(c.Get<account::GameAccountService>(), c.Get<account::MatchGameManagerService>(), localisation,
                                           c.Get<framework::WallClockService>(), c.Get<account::LivesSettingsProviderService>());
    using Channels = notifications::LocalNotificationChannels;
    auto& notifications = c.Get<notifications::GameLocalNotificationService>();
    notifications.AddNotificationChannelWithContext("LivesRefilled", Channels::CreateChannel(Channels::k_LivesRefilledFeatureChannelID));
    notifications.AddBuilder(
        std::make_shared<notifications::LivesRefilledNotificationBuilder>(notifications.BuilderServices(), lives, c.Engine().Random()));
}

static void CreateRewardHandler(Composition& c) {
    auto& accounts = c.Get<account::GameAccountService>();
    auto& shardSettings = c.Keep<account::ShardSystemSettingsProvider>(c.Settings<account::ShardsSystemSettings>("Settings/Shards"),
                                                                       c.Get<settings::RemoteSettingsService>());
    c.Add<account::RewardHandler>(engine::List<std::shared_ptr<account::IRewardHandlerStrategy>>{
        std::make_shared<account::ShardRewardHandler>(accounts, shardSettings),
        std::make_shared<account::AvatarTokenRewardHandlerStrategy>(accounts),
        std::make_shared<account::EndOfContentTokenRewardHandlerStrategy>(c.Get<events::GameBrisaEventService>()),
        std::make_shared<account::CurrencyRewardHandlerStrategy>(accounts),
        std::make_shared<account::TimedRewardHandlerStrategy>(accounts),
        std::make_shared<account::PropertyRewardHandlerStrategy>(accounts),
    });
    c.Add<account::RewardMutatorService>(engine::List<account::IRewardMutator*>{&c.Get<account::WinStreakService>()});
}

static void CreateShardSystem(Composition& c) {
    auto& accounts = c.Get<account::GameAccountService>();
    const auto playerId = [&gm = c.Get<backend::GameManagerService>()] { return gm.Id(); };
    auto& shards = c.Add<account::ShardSystemService>(accounts, c.Get<conditions::PrerequisitePackageProviderService>(), playerId,
                                                      c.Get<account::RewardHandler>(), c.Get<account::ShardSystemSettingsProvider>(),
                                                      c.Get<config::GameConfigurationService>());
    c.Get<framework::NotificationEvaluatorProviderService>().AddEvaluator(
        "ShardInventory", std::make_shared<world_ui::ShardInventoryNotificationEvaluator>(accounts, shards));
}

static void CreateRewardIcons(Composition& c) {
    const auto shardIcons = c.Settings<world_ui::ShardUIElementFactoryStrategy>("WORLD/REWARDS/ShardIcons");
    shardIcons->Initialize(c.Get<account::ShardSystemService>(), c.Get<presentation::GameLocalisationService>(),
                           c.Get<account::GameAccountService>());
    c.Add<rewards::RewardUIElementFactory>(std::vector<std::shared_ptr<rewards::IRewardUIElementFactoryStrategy>>{
        shardIcons,
        std::make_shared<rewards::ItemDurationRewardUIElementStrategy>(c.Get<presentation::GameLocalisationService>()),
    });
}

static void CreateRewardCards(Composition& c) {
    using Packs = account::WeightedRewardCardPackCollection;
    auto& rewards = c.Get<account::RewardHandler>();
    auto& factory = c.Keep<account::RewardCardDeckFactory>(/*seed=*/1);
    auto& eventDecks = c.Keep<account::EventRewardCardProvider>(c.Get<events::GameBrisaEventService>(), factory);
    auto& boardDecks = c.Keep<account::BoardRewardCardDeckProvider>(factory, c.Settings<Packs>("WORLD/POUCHES/Packs"),
                                                                    c.Settings<Packs>("WORLD/POUCHES/TutorialPacks"));
    auto& decks = c.Add<account::RewardCardDeckService>(rewards, c.Get<account::GameAccountService>(), c.Get<account::ShardSystemService>(),
                                                        engine::List<account::IRewardCardDeckProvider*>{&eventDecks, &boardDecks});
    c.Add<account::BoardRewardCardDeckService>(boardDecks, decks, c.Engine().Random());
    rewards.AddStrategy(std::make_shared<account::RewardCardsRewardItemStrategy>(
        c.Get<account::GameAccountService>(), decks, rewards, c.Get<board::BoardInfoService>(), c.Get<framework::SignalService>()));
}

static void CreateHeroModeService(Composition& c) {
    c.Add<account::HeroModeService>(c.Get<account::MatchGameManagerService>(), c.Get<account::HeroModeSettingsProviderService>(),
                                    c.Get<account::RewardMutatorService>(), c.Get<account::RewardHandler>());
}

void CreateRewardServices(Composition& c) {
    CreateLocalNotifications(c);
    CreateLivesService(c);
    CreateRewardHandler(c);
    CreateShardSystem(c);
    CreateRewardIcons(c);
    CreateRewardCards(c);
    CreateHeroModeService(c);
    CreateTradeServices(c);
}

}  // namespace bootstrap
