#include "game/match_scene/match_game_scene_mono.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/camera.h"
#include "game/analytics/game_analytics_service.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/leaderboards/leaderboard_score_sending_service.h"
#include "game/framework/common_scene_services.h"
#include "game/framework/game_transition_service.h"
#include "game/match_scene/entity_debug_view.h"
#include "game/match_scene/game_grid_view.h"
#include "game/match_scene/hud/event_signposting.h"
#include "game/match_scene/hud/match_hud.h"
#include "game/match_scene/levels/distribution_disposition.h"
#include "game/match_scene/match_background.h"
#include "game/match_scene/match_game_analytics_listener.h"
#include "game/match_scene/match_game_observer.h"
#include "game/match_scene/match_game_reward_listener.h"
#include "game/match_scene/match_game_session_adapter.h"
#include "game/match_scene/match_game_session_flow.h"
#include "game/match_scene/match_start.h"
#include "game/profiling/game_hitch_tracking_service.h"
#include "game/shop/shop.h"
#include "game/tutorial/game_ftue_service.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/work_facade/work_facade_service.h"
#include "kit/framework/flow/flow_service.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/framework/time/net_active_time.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/presentation/audio/game_audio_service.h"
#include "kit/presentation/flow/flow_spy_repeater.h"
#include "kit/profiling/performance_tracker_service.h"
#include "match3/core/basics/stopped_clock.h"
#include "match3/core/levels/match_content.h"
#include "match3/core/session/view_choice_settings.h"
#include "match3/dynamics/moves/hint_service.h"
#include "match3/views/bridge/mono_based_entity_view.h"
#include "match3/views/bridge/mono_debug_drawer.h"
#include "match3/views/bridge/scene_effects.h"
#include "match3/views/bridge/view_layers.h"
#include "rules/account/game_account_service.h"
#include "rules/account/lives/player_lives_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/account/progress/hero_mode_service.h"
#include "rules/account/progress/level_loss_information.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/progress/win_streak_service.h"
#include "rules/account/reward_cards/reward_card_deck_service.h"
#include "rules/account/rewards/reward_handler.h"
#include "rules/account/rewards/reward_mutator_service.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/account/shards/shard_system_service.h"
#include "rules/analytics/signals/match_game_signals.h"
#include "rules/board/rewards/corner_rewards.h"
#include "rules/config/game_feature_registry_service.h"
#include "rules/framework/game_message_service.h"
#include "rules/inventory/play_on_service.h"
#include "rules/inventory/purchase_settings.h"
#include "rules/inventory/retry_with_boost_settings.h"
#include "rules/match_scene/boosts/boost_unlocks.h"
#include "rules/shop/game_ad_service.h"
#include "services/content/game_content_service.h"
#include "services/dlc/performance_contexts.h"
#include "services/profiling/performance_tracking_service.h"

namespace match_scene {

static const engine::Registered<MatchGameSceneMono> s_matchGameSceneMono;

engine::Maybe<MatchGameSceneMono> MatchGameSceneMono::Instance() { return dynamic_cast<MatchGameSceneMono*>(SceneMono::Instance().Get()); }

engine::Maybe<match3::IMatchGameRegulator> MatchGameSceneMono::DistributionRegulator() {
    const auto service = m_sceneServices.sessionService;
    return service && service->IsInitialised() ? &service->Session().DistributionRegulator() : nullptr;
}

void MatchGameSceneMono::Describe(engine::Fields& f) {
    f("ProjectionCamera", m_projectionCamera)("UIConstrainedCameraSettings", m_UIConstrainedCameraSettings);
    f("CameraFallbackNormalizedArea", m_cameraFallbackNormalizedArea)("FallbackGridSizeReference", m_fallbackGridSizeReference);
    f("FallbackCameraYPosition", m_fallbackCameraYPosition)("TimeScale", m_timeScale)("SceneEffectsManager", m_sceneEffectsManager);
    f("DarkeningLayerMono", m_darkeningLayerMono)("ScreenshakeEffectMono", m_screenshakeEffectMono)("MatchHUDMono", m_matchHUDMono);
    f("DebugDrawer", m_debugDrawer)("EntityDebugView", m_entityDebugView)("MatchGameAnalyticsSettings", m_matchGameAnalyticsSettings);
    f("ViewLayersSO", m_viewLayersSO)("GridViewSettingsSO", m_gridViewSettingsSO)("HintServiceSettings", m_hintServiceSettings);
    f("DistributionDispositionSpecifications", m_distributionDispositionSpecifications);
    f("HeroModeDistributionDispositionSpecification", m_heroModeDistributionDispositionSpecification);
    f("RewardTrackEventSignpostingSettings", m_rewardTrackEventSignpostingSettings);
    f("MatchGameBackgroundSettings", m_matchGameBackgroundSettings)("MatchGameBackgroundHandler", m_matchGameBackgroundHandler);
    m_atlasOverrides.Describe(f);
}

void MatchGameSceneMono::Kickstart() {
    framework::AppMono::Service<dlc::GamePerformanceContextService>()->SetHighPerformanceContext();
    FindAppServices();
    // Rewards that the player's counters still hold back are shown from now on. The idle board does that too, but an event's popup
    // or another level may lead here without it.
    m_sceneServices.accountService->Account().DeferredInventory().DeductAndRemoveAllDeferredTransactions();
    m_levelData = m_sceneServices.matchGameManagerService->GetCurrentLevelData();
    if (m_levelData && engine::Guarded(typeid(*this), [this] { CreateSceneServices(); })) {
        GetFlowStack().Push(GetLife().New<FSMatchGameInitialise>(m_sceneServices));
    } else {
        GetFlowStack().Push(GetLife().New<FSLeaveUnplayableLevel>(m_sceneServices));
    }
}

// What the finale collected after the win goes to the live events now, and the rivals hear of it.
void MatchGameSceneMono::OnDestroyed() {
    m_atlasOverrides.Unregister();
    if (m_postMatchGameObservationReactor && framework::AppMono::Instance()) {
        m_postMatchGameObservationReactor->CollectAndBankEventProgress();
        framework::AppMono::Service<events::LeaderboardScoreSendingService>()->SendScoresToLeaderboard();
    }
    if (m_hitchTrackingService) m_hitchTrackingService->OnMatchSessionTrackingCompleted();
    if (const auto frameRates = foundation::ServiceManager::Get<profiling::PerformanceTrackerService>()) frameRates->StopGameplayTracking();
    SceneMono::OnDestroyed();
}

void MatchGameSceneMono::FindAppServices() {
    const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    MatchGameSceneServices& s = m_sceneServices;
    framework::FillCommonSceneServices(s, *this);
    shop::OpenShopInScene(s);
    s.audioService = app.GetService<presentation::GameAudioService>();
    s.hapticsService = app.GetService<haptics::GameHapticsService>();
    s.matchGameManagerService = app.GetService<account::MatchGameManagerService>();
    s.playerLivesService = app.GetService<account::PlayerLivesService>();
    s.matchGameBoostUnlockService = app.GetService<MatchGameBoostUnlockService>();
    s.boostPurchaseSettingsProviderService = app.GetService<inventory::BoostPurchaseSettingsProviderService>();
    s.winStreakService = app.GetService<account::WinStreakService>();
    s.heroModeService = app.GetService<account::HeroModeService>();
    s.rewardHandler = app.GetService<account::RewardHandler>();
    s.passedGoRewardsProviderService = app.GetService<board::PassedGoRewardsProviderService>();
    s.shardsService = app.GetService<account::ShardSystemService>();
    s.rewardCardDeckService = app.GetService<account::RewardCardDeckService>();
    s.gameMessageService = app.GetService<framework::GameMessageService>();
    s.rewardMutator = app.GetService<account::RewardMutatorService>();
    s.gameFeatureRegistryService = app.GetService<config::GameFeatureRegistryService>();
    s.retryWithBoostSettingsProviderService = app.GetService<inventory::RetryWithBoostSettingsProviderService>();
    s.endOfContentService = app.GetService<account::EndOfContentService>();
    s.analyticsService = app.GetService<analytics::GameAnalyticsService>();
    s.netActiveTimeSinceStartupProvider = app.GetService<framework::NetActiveTimeSinceStartupProvider>();
    s.workFacadeService = app.GetService<foundation::WorkFacadeService>();
}

void MatchGameSceneMono::CreateSceneServices() {
    MatchGameSceneServices& s = m_sceneServices;
    TryBeginMatchWithoutPopup(s);  // comes first: it sets the level's boosts, which are read below
    m_atlasOverrides.Register(s.gameContentService->CAS());
    SetUpEffects();
    CreateSessionService(*m_levelData);
    CreateCameraService();
    CreateHUDService();
}

void MatchGameSceneMono::SetUpEffects() {
    m_sceneEffectsManager->SetViewLayerProvider(m_viewLayersSO->CreateViewLayerProvider());
    m_sceneEffectsManager->SetupEffects(m_darkeningLayerMono, m_screenshakeEffectMono);
    m_sceneServices.matchGameSceneEffects = *m_sceneEffectsManager;
}

// The seed for the level's own chance. When the engine was started with a seed, each try at a level goes the same way again,
// however often other services have drawn random numbers before.
static std::uint64_t SeedOfMatch(engine::Engine& engine, int level, int attempt) {
    const std::uint64_t seed = engine.Options().seed;
    return seed ? engine::Random(seed + 1000 * static_cast<std::uint64_t>(level) + static_cast<std::uint64_t>(attempt)).Bits()
                : engine.Random().Bits();
}

void MatchGameSceneMono::CreateSessionService(const match3::LevelData& levelData) {
    engine::Engine& engine = GetEngine();
    engine::Life& life = GetLife();
    MatchGameSceneServices& s = m_sceneServices;

    const LevelParameters level = s.matchGameManagerService->CurrentLevelParameterProvider()->GetLevelParameters();
    const int attempt =
        s.accountService->Account().CurrentMatchLevelStatsCounter().GetStat(account::CurrentMatchGameLevelStatsEnum::NumLevelAttempts);
    auto& random = life.New<engine::Random>(SeedOfMatch(engine, level.levelIndex, attempt));
    const engine::IDeviceClock& clock = engine.Options().seed ? life.New<match3::StoppedClock>() : engine.Clock();
    auto& match = life.New<match3::MatchLife>(random, engine.Time(), clock);
    const auto& content = life.New<match3::MatchContent>(engine.GetAssets(), s.matchGameManagerService->EntityLibrary(),
                                                         s.matchGameManagerService->LookAheadPatterns);
    s.matchGameManagerService->LookAheadPatterns = content.SharedLookAheadPatterns();
    s.objectiveTypeRegister = content.ObjectiveTypes();
    auto& views = match.New<match3::EntityViewFactory>(match, *m_sceneEffectsManager);
    auto& entities = match.New<match3::EntityFactory>(match, views, content.EntityLibrary());
    entities.PreCacheEntities();
    auto& grids = match.New<GameGridFactory>(match, entities, Object().GetStage(), *m_gridViewSettingsSO);
    auto& adapter = match.New<MatchGameSessionAdapter>(match, content, levelData, entities, grids, *m_projectionCamera);

    SetDistributionDisposition(adapter, level);
    const EventProgressTracker& eventProgress = ObserveForEvents(entities, level);
    s.matchGameHintService = life.New<match3::MatchGameHintService>(m_hintServiceSettings);
    s.sessionService = life.New<MatchGameSessionService>(match, adapter, level, ServicesOfSession());
    s.matchGameHintService->SetSession(s.sessionService->Session());
    s.sessionService->SetTimeScale(m_timeScale);
    GetServiceManager().AddService(*s.sessionService);
    s.sessionService->SetEntityDebugView(m_entityDebugView);
    s.matchRewardsProvider =
        life.New<MatchRewardsProvider>(s.sessionService->LevelParameters(), *s.gameFeatureRegistryService, *s.rewardMutator);
    life.New<MatchGameRewardListener>(*s.matchGameManagerService, *s.heroModeService, *s.rewardHandler, *s.matchRewardsProvider);
    ObserveForAnalytics(eventProgress);  // comes last, so that what it reports includes the level's rewards
}

EventProgressTracker& MatchGameSceneMono::ObserveForEvents(match3::EntityFactory& entities, const LevelParameters& level) {
    engine::Life& life = GetLife();
    MatchGameSceneServices& s = m_sceneServices;
    auto& events = *framework::AppMono::Service<events::GameBrisaEventService>();
    s.matchGameObserver = life.New<MatchGameObserver>(GetEngine().Clock());
    auto& eventProgress = life.New<EventProgressTracker>();
    m_postMatchGameObservationReactor =
        life.New<PostMatchGameObservationReactor>(events, *s.matchGameObserver, eventProgress, *s.heroModeService);
    s.levelLossInformationProvider = life.New<account::LevelLossInformationProvider>(*s.gameFeatureRegistryService, level, eventProgress);
    life.New<InGameSignpostingController>(events, entities, eventProgress, *m_rewardTrackEventSignpostingSettings);
    return eventProgress;
}

MatchGameSessionService::Services MatchGameSceneMono::ServicesOfSession() {
    const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    const MatchGameSceneServices& s = m_sceneServices;
    return {
        .matchGameManagerService = *s.matchGameManagerService,
        .gameAccountService = *s.accountService,
        .heroModeService = *s.heroModeService,
        .matchGameHintService = *s.matchGameHintService,
        .playOnService = *s.playOnService,
        .winStreakService = *s.winStreakService,
        .matchGameObserver = *s.matchGameObserver,
        .flowService = *GetServiceManager().GetService<framework::FlowService>(),
        .postMatchGameObservationReactor = *m_postMatchGameObservationReactor,
        .gameConfigurationService = *s.gameConfigurationService,
        .backgrounds = *m_matchGameBackgroundSettings,
        .backgroundHandler = *m_matchGameBackgroundHandler,
        .gameMessageService = *app.GetService<framework::GameMessageService>(),
        .scoreSender = *app.GetService<events::LeaderboardScoreSendingService>(),
        .conflicts = *app.GetService<account::GameAccountConflictMonitoringService>(),
        .highlighting = *tutorial::GameHighlightingSystem::Find(),
        .debugDrawer = m_debugDrawer.Get(),
    };
}

void MatchGameSceneMono::ObserveForAnalytics(const EventProgressTracker& eventProgress) {
    const framework::ServiceManager& app = framework::AppMono::Instance()->GetServiceManager();
    MatchGameSceneServices& s = m_sceneServices;
    const std::string& id = s.sessionService->LevelParameters().levelID;
    const std::string level = id.empty() ? "unknown" : id;
    m_hitchTrackingService = *app.GetService<profiling::GameHitchTrackingService>();
    m_hitchTrackingService->StartTrackingMatchSession(level);
    m_hitchTrackingService->SetPendingPerformanceEventContext("PostMatch_" + level);
    if (const auto frameRates = foundation::ServiceManager::Get<profiling::PerformanceTrackerService>())
        frameRates->StartGameplayTracking();

    using analytics::LevelAccountMode;
    GetLife().New<MatchGameAnalyticsListener>(
        m_matchGameAnalyticsSettings,
        MatchGameAnalyticsListener::Services{
            *s.matchGameObserver, *s.sessionService, *s.matchGameManagerService, *app.GetService<tutorial::GameFTUEService>(),
            *s.winStreakService, *s.accountService, *s.signalProvider, *app.GetService<events::GameBrisaEventService>(), eventProgress,
            GetEngine().Clock(), *app.GetService<profiling::PerformanceTrackingService>(), *m_hitchTrackingService},
        s.endOfContentService->IsPlayerParticipatingInEndOfContent() ? LevelAccountMode::EndOfContent : LevelAccountMode::MainProgression);
}

void MatchGameSceneMono::SetDistributionDisposition(MatchGameSessionAdapter& adapter, const LevelParameters& level) {
    const auto active =
        LastThatFits(m_distributionDispositionSpecifications, level, [](const auto& one) { return one->ValidForDifficulties; });
    if (!active || !m_heroModeDistributionDispositionSpecification) return;
    adapter.SetDistributionDisposition(m_sceneServices.accountService->Account(), (*active)->Specification,
                                       m_heroModeDistributionDispositionSpecification->Specification);
}

void MatchGameSceneMono::CreateCameraService() {
    if (!m_UIConstrainedCameraSettings) {
        m_UIConstrainedCameraSettings = Object().GetStage().Find<MatchGameUIConstrainedCameraSettings>().Get();
    }
    const IMatchGameCameraSettings* settings = m_UIConstrainedCameraSettings.Get();
    if (!settings) {
        settings =
            &GetLife().New<MatchGameCameraSettings>(m_cameraFallbackNormalizedArea, m_fallbackGridSizeReference, m_fallbackCameraYPosition);
    }
    m_sceneServices.cameraService = GetLife().New<MatchGameCameraService>(*m_projectionCamera, *settings);
    GetServiceManager().AddService(*m_sceneServices.cameraService);
}

void MatchGameSceneMono::CreateHUDService() {
    MatchGameSceneServices& s = m_sceneServices;
    auto& hud = GetLife().New<MatchHUDService>(
        *m_matchHUDMono, s.sessionService->LevelParameters(),
        MatchHUDService::Services{s.sessionService->Adapter(), *s.accountService, *s.playerLivesService, *s.endOfContentService,
                                  m_sceneEffectsManager->PfxManager(), *s.heroModeService, *s.prerequisitePackageProviderService});
    GetServiceManager().AddService(hud);
    s.sharedUI = hud;
    s.sharedUIService = hud;
    s.matchHUDService = hud;
}

}  // namespace match_scene
