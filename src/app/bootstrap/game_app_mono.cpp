#include "app/bootstrap/game_app_mono.h"

#include "app/qa/autoplay/autoplay_controller.h"
#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/account/game_account_service.h"
#include "game/account/lives/infinite_lives_sprite_atlas_override.h"
#include "game/account/lives/lives_refilled_notification_builder.h"
#include "game/account/lives/player_lives_service.h"
#include "game/account/progress/cooldown_service.h"
#include "game/account/progress/end_of_content_service.h"
#include "game/account/progress/game_achievements_service.h"
#include "game/account/progress/hero_mode_service.h"
#include "game/account/progress/match_game_manager_service.h"
#include "game/account/progress/win_streak_service.h"
#include "game/account/rewards/match_game_rewards.h"
#include "game/account/rewards/reward_cards.h"
#include "game/account/rewards/reward_mutator_service.h"
#include "game/analytics/local_notification_service.h"
#include "game/analytics/session_tracker_service.h"
#include "game/board/board_info_service.h"
#include "game/conditions/game_prerequisites.h"
#include "game/conditions/prerequisite_package_provider_service.h"
#include "game/config/game_configuration_service.h"
#include "game/config/game_feature_registry_service.h"
#include "game/config/level_data_override_service.h"
#include "game/events/game_brisa_event_service.h"
#include "game/inventory/game_iap_service.h"
#include "game/inventory/play_on_service.h"
#include "game/inventory/retry_with_boost_settings.h"
#include "game/match_scene/boosts/boost_unlocks.h"
#include "game/match_scene/levels/level_library.h"
#include "game/match_scene/levels/level_parameter_providers.h"
#include "game/match_scene/match_game_diversion_counter.h"
#include "game/presentation/rewards/reward_ui_element_factory.h"
#include "game/shop/game_ad_service.h"
#include "game/social/game_social_service.h"
#include "game/social/player_name_provider_service.h"
#include "game/tutorial/game_ftue_service.h"
#include "kit/foundation/files/brisa_file_systems.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/files/pass_phrase.h"
#include "kit/foundation/files/resource_loader.h"
#include "kit/foundation/records/data_store_manager.h"
#include "kit/foundation/texts/device_locale_provider.h"
#include "kit/framework/services/game_brisa_service_runner.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/haptics/haptic_feedback_service.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/audio/audio_providers.h"
#include "kit/presentation/audio/game_audio_service.h"
#include "kit/presentation/flow/flow_spy_repeater.h"
#include "kit/presentation/input/game_input_manager.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "kit/profiling/performance_tracker.h"
#include "match3/core/entities/entity_library.h"
#include "services/analytics/achievements_service.h"
#include "services/content/game_content_service.h"
#include "services/presentation/game_graphics_quality_service.h"
#include "services/settings/time_service.h"

namespace bootstrap {

using framework::SceneNames;

namespace {

const engine::Registered<GameAppMono> s_gameAppMono;

// There is no board to go to yet, so the levels follow each other.
config::GameConfigurationOverrideInfo LevelsWithoutBoard() {
    config::GameConfigurationOverrideInfo info{.Name = "LevelsWithoutBoard"};
    info.Ints.Set(config::GameConfigurationIntEnum::StartingMatchGameDiversions, 1'000'000);
    return info;
}

}  // namespace

void GameAppMono::Describe(engine::Fields& f) {
    AppMono::Describe(f);
    f("SceneTransitionSettings", m_sceneTransitionSettings)("PreloadedGameAudio", m_preloadedGameAudio);
    f("AudioSourceParent", m_audioSourceParent)("InventoryItemSpriteAtlases", m_inventoryItemSpriteAtlases)("LivesSettings",
                                                                                                            m_livesSettings);
    f("WinStreakServiceSettings", m_winStreakServiceSettings)("MatchGameRewardsDictionary", m_matchGameRewardsDictionary);
    f("EndOfContentSettings", m_endOfContentSettings)("HeroModeSettings", m_heroModeSettings);
    f("HapticsServiceSettings", m_hapticsServiceSettings)("RetryWithBoostSettings", m_retryWithBoostSettings);
    f("GameAchievementServiceSettings", m_gameAchievementServiceSettings);
    f("LocalNotificationServiceSettings", m_localNotificationServiceSettings);
    f("BoostPurchaseSettings", m_boostPurchaseSettings)("PlayOnServiceSettings", m_playOnServiceSettings);
}

template <class T, class... Args>
T& GameAppMono::Add(Args&&... args) {
    T& service = GetLife().New<T>(std::forward<Args>(args)...);
    GetServiceManager().AddService(service);
    return service;
}

void GameAppMono::Create() {
    AppMono::Create();
    engine::Engine& engine = GetEngine();
    engine::Life& life = GetLife();
    qa::ZelkAutoplayControllerImplementation::TryStartAutomatedTesting(engine);

    auto& files = life.New<foundation::BrisaFSPersistentData>(engine.GetFolders(), foundation::BuildPassPhrase(), engine.Clock());
    auto& resources = life.New<foundation::EngineResourceLoader>(engine.GetAssets());
    auto& dataStores = life.New<foundation::DataStoreManager>(files.Unencrypted(), files.Encrypted());
    auto& accountFiles = life.New<foundation::StagedFileSystem>(engine.GetFolders().PersistentData());
    auto& accountStores = life.New<foundation::DataStoreManager>(
        accountFiles, life.New<foundation::EncryptedFileSystem>(accountFiles, foundation::BuildPassPhrase(), engine.Clock()));
    auto& time = Add<settings::TimeService>(dataStores, engine.Clock());
    auto& haptics = life.New<haptics::HapticFeedbackService>(life.New<haptics::DisabledHapticsAdapter>(),
                                                             m_hapticsServiceSettings->MaxNumberConcurrentEffects,
                                                             m_hapticsServiceSettings->BufferLimit);
    Add<haptics::GameHapticsService>(haptics, engine.GetPreferences());
    auto& signals = Add<framework::SignalService>();
    auto& configuration = Add<config::GameConfigurationService>();
    configuration.AddOverride(LevelsWithoutBoard());
    auto& content = *foundation::ServiceManager::Get<content::GameContentService>();
    GetServiceManager().AddService(content);
    auto& boards = Add<board::BoardInfoService>();
    auto& levelOverrides = Add<config::LevelDataOverrideService>(nullptr);
    Add<framework::GameBrisaServiceRunner>(engine.Time());
    Add<presentation::GameGraphicsQualityService>(engine, content.CAS(), content.ClientQualityResolver(), nullptr);
    Add<presentation::GameInputManager>(engine);

    auto& localisation = Add<presentation::GameLocalisationService>(engine, files, life.New<foundation::DeviceLocaleProvider>());
    auto& performance = Add<profiling::PerformanceTracker>();
    Add<framework::GameTransitionService>(engine.GetStage(), performance, m_sceneTransitionSettings);
    auto& names = life.New<social::PlayerNameProviderService>(resources, engine.Random());
    auto& social = Add<social::GameSocialService>();

    auto& store = Add<inventory::GameIapService>();
    Add<inventory::RetryWithBoostSettingsProviderService>(m_retryWithBoostSettings);
    auto& backendInventory = life.New<inventory::GMInventoryService>();
    auto& playerState = life.New<account::GamePlayerStateService>(life.New<backend::GMPlayerStateService>(accountStores, time),
                                                                  backendInventory, engine.GetPreferences());
    auto& accounts = Add<account::GameAccountService>(
        playerState, account::GameAccountServices{time, engine.Clock(), backendInventory, boards, names, social, store});
    Add<analytics::SessionTrackerService>(accounts, time, signals);
    auto& adverts = Add<shop::GameAdService>(signals, accounts, time);

    auto& boostUnlocks = Add<match_scene::MatchGameBoostUnlockService>(content.CAS(), Add<conditions::GamePrerequisiteCallbackService>());
    accounts.ActiveGameAccountChanged.Add(&boostUnlocks, &match_scene::MatchGameBoostUnlockService::OnGameAccountChanged);
    Add<inventory::BoostPurchaseSettingsProviderService>(m_boostPurchaseSettings);

    auto& mainLevels = life.New<match_scene::MainLevelLibrary>(resources);
    Add<match_scene::LevelLibraryService>(mainLevels);
    auto& matches =
        Add<account::MatchGameManagerService>(accounts, life.New<match_scene::LevelDataProvider>(resources, configuration, levelOverrides),
                                              life.New<match3::EntitySpecificationProvider>(engine.GetAssets()));
    auto& levelRewards = Add<account::MatchGameRewardsProviderService>(m_matchGameRewardsDictionary, configuration);
    matches.MainLevelParameterProvider = life.New<match_scene::MainLevelParameterProvider>(accounts, mainLevels, levelRewards);
    matches.CurrentLevelParameterProvider = matches.MainLevelParameterProvider;
    Add<match_scene::MatchGameDiversionCounter>(accounts, matches);
    Add<account::MatchOutcomeTrackingService>(matches, accounts);
    auto& winStreak = Add<account::WinStreakService>(life.New<account::WinStreakSettingsProviderService>(m_winStreakServiceSettings),
                                                     accounts, matches, localisation.LocalisationManager().TextLocalisationManager());
    auto& features = Add<config::GameFeatureRegistryService>();
    features.RegisterFeature(winStreak);
    Add<presentation::FlowSpyRepeater>();
    Add<tutorial::GameFTUEService>();
    Add<framework::NextSceneProvider>(
        [&accounts]() -> engine::Maybe<foundation::IBufferedDataProvider> { return accounts.ActiveAccount().get(); });

    auto& sounds = life.New<presentation::GameAudioProvider>(*m_audioSourceParent, content.CAS());
    m_preloadedGameAudio->CacheAudio(sounds);
    Add<presentation::GameAudioService>(sounds, presentation::AudioModel(engine.GetPreferences()), engine.Time(), engine.Random());

    auto& events = Add<events::GameBrisaEventService>();
    auto& prerequisites = Add<conditions::PrerequisitePackageProviderService>(accounts, time, configuration, events);
    Add<inventory::PlayOnService>(accounts, adverts, configuration, prerequisites, m_playOnServiceSettings);
    auto& endOfContent = Add<account::EndOfContentService>(mainLevels, accounts,
                                                           life.New<account::EndOfContentSettingsProvider>(m_endOfContentSettings), events);
    matches.SetEndOfContentService(endOfContent);
    auto& lives = Add<account::PlayerLivesService>(accounts, matches, localisation, time,
                                                   life.New<account::LivesSettingsProviderService>(m_livesSettings));
    auto& rewards = Add<account::RewardHandler>(engine::List<std::shared_ptr<account::IRewardHandlerStrategy>>{
        std::make_shared<account::AvatarTokenRewardHandlerStrategy>(accounts),
        std::make_shared<account::EndOfContentTokenRewardHandlerStrategy>(events),
        std::make_shared<account::CurrencyRewardHandlerStrategy>(accounts), std::make_shared<account::TimedRewardHandlerStrategy>(accounts),
        std::make_shared<account::PropertyRewardHandlerStrategy>(accounts)});
    rewards.AddStrategy(std::make_shared<account::RewardCardsRewardItemStrategy>(accounts, life.New<account::NoRewardCardDecks>(), rewards,
                                                                                 boards, signals));
    rewards.AddStrategy(std::make_shared<account::EventCurrencyRewardHandlerStrategy>());
    Add<presentation::RewardUIElementFactory>(std::vector<std::shared_ptr<presentation::IRewardUIElementFactoryStrategy>>{
        std::make_shared<presentation::ItemDurationRewardUIElementStrategy>(localisation)});
    for (const auto& atlas : m_inventoryItemSpriteAtlases) {
        atlas->RegisterSpriteOverride(life.New<account::InfiniteLivesSpriteAtlasOverride>(*atlas));
    }
    auto& mutators = Add<account::RewardMutatorService>(engine::List<account::IRewardMutator*>{&winStreak});
    features.RegisterFeature(
        Add<account::HeroModeService>(matches, life.New<account::HeroModeSettingsProviderService>(m_heroModeSettings), mutators, rewards));

    auto& notifications = Add<analytics::LocalNotificationService>(life.New<analytics::NoLocalNotificationPlatform>(), engine.Clock(),
                                                                   m_localNotificationServiceSettings);
    notifications.AddFactory(life.New<account::LivesRefilledNotificationBuilder>(
        lives, localisation.LocalisationManager().TextLocalisationManager(), engine.Clock()));
    Add<account::CooldownService>(accounts);
    auto& achievements = Add<account::GameAchievementsService>(life.New<analytics::NoAchievementsService>(),
                                                               m_gameAchievementServiceSettings, matches, accounts);
    features.RegisterFeature(achievements);
    achievements.Initialise();
}

}  // namespace bootstrap
