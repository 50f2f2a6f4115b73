#include "game/world/startup/world_startup_states.h"

#include <fmt/core.h>

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "game/analytics/game_analytics_service.h"
#include "game/compliance/game_geo_location_info_service.h"
#include "game/deep_links/deep_linking_service.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/hud/world_hud.h"
#include "game/notices/game_notice_service.h"
#include "game/sweepstakes/popups/reminder_popups.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/camera/world_camera_service.h"
#include "game/world/camera/world_player_provider.h"
#include "game/world/city/building_marker_service.h"
#include "game/world/city/building_spatial_position_manager.h"
#include "game/world/city/city_manager_service.h"
#include "game/world/city/city_marker.h"
#include "game/world/city/world_lighting.h"
#include "game/world/city/world_traffic_service.h"
#include "game/world/startup/meta_progress_migration.h"
#include "game/world/startup/world_startup_feature_junction.h"
#include "game/world/tiles/railway_service.h"
#include "kit/content/tree/virtual_utils.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/framework/time/net_active_time.h"
#include "kit/framework/widgets/notifications.h"
#include "kit/presentation/animation/animation_utils.h"
#include "rules/account/game_account_service.h"
#include "rules/account/progress/end_of_content_service.h"
#include "rules/board/board_info_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/experiments/game_experiments_service.h"
#include "rules/social/mischief/mischief_social_feature_service.h"
#include "services/content/game_content_service.h"
#include "services/settings/remote_settings_service.h"

namespace world {

void FSMetaExperimentMigration::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    engine::Guarded("Migrating the board", [this] {
        if (IsMetaMigrationEligible()) MigratePlayerFromExperimentVariant();
    });
    Stack()->Swap(NewState<FSMatchGameProgressRepair>(m_sceneMusicTriggerAnimation));
}

bool FSMetaExperimentMigration::IsMetaMigrationEligible() const {
    const auto account = m_services.accountService->ActiveAccount();
    return account && !account->HasMetaExperimentBeenMigrated() &&
           m_services.gameConfigurationService->IsMetaExperimentMigrationRequired() &&
           m_services.noticeService->ContainsNoticeID(k_metaMigrationNoticeId);
}

void FSMetaExperimentMigration::MigratePlayerFromExperimentVariant() const {
    account::GameAccount& account = m_services.accountService->Account();
    const int matchLevel = account.MatchGameProgress().GetLevelIndex();
    const int boardIndex = account.Board().GetBoardIndex();
    const auto currentBoard = m_services.boardService->CurrentBoardInfo();
    const auto& boards = MetaProgressMigrationSettings::BoardMatchLevelStartAndEnd;
    if (!currentBoard || boardIndex < 0 || boardIndex >= std::ssize(boards)) return;
    const auto board = m_services.boardInfoService->LoadBoardInfo(boardIndex);
    if (!board) return;

    m_services.experimentsService->RemoveExperiments(ExperimentNamesToMigrate);
    m_services.boardService->SetBoardIndexAndStartNewBoardSave(boardIndex, *currentBoard);
    const BoardMigrationData& span = boards[static_cast<std::size_t>(boardIndex)];
    MetaExperimentProgressMigrator::ApplyBoardProgressionToGameAccount(
        account, *board,
        MetaExperimentProgressMigrator::ConvertDeedsProgress(boardIndex, matchLevel, span.LevelStart, span.LevelEnd, span.MaxDeeds));
    account.Board().MarkCurrentBoardAsSeen();
    m_services.mischiefSocialFeatureService->ClearMischiefSocialGameAccountData();
    account.SetTag("MExR", true);
    // Saves again, because the save with which the new board began has no deeds yet.
    account.SaveEverywhere();
}

void FSMatchGameProgressRepair::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    RepairMatchGameProgress();
    Stack()->Swap(NewState<FSWorldInitialise>(m_sceneMusicTriggerAnimation));
}

void FSMatchGameProgressRepair::RepairMatchGameProgress() const {
    const auto account = m_services.accountService->ActiveAccount();
    const std::optional<int> barrier = m_services.endOfContentService->TryGetEndOfContentBarrierLevel();
    if (!account || !barrier) return;
    const int level = account->MatchGameProgress().GetLevelIndex(), furthest = *barrier + 1;
    if (level > furthest) foundation::LogUtils::WarningLog(fmt::format("current level is `{}` but barrier level is `{}`", level, *barrier));
    account->MatchGameProgress().KeepWithin(furthest);
}

void FSWorldInitialise::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    Try(&FSWorldInitialise::Initialise);
}

void FSWorldInitialise::StateUpdate_Active() { Try(&FSWorldInitialise::GoOnWhenReady); }

void FSWorldInitialise::Try(void (FSWorldInitialise::*step)()) {
    // Once the scene is being loaded anew, this one takes no further step: where a link leads the player is for the new scene.
    if (!m_beginsAnew) m_beginsAnew = !engine::Guarded(typeid(*this), [this, step] { (this->*step)(); }) && TryBeginAnew(m_services);
}

bool FSWorldInitialise::TryBeginAnew(const WorldSceneServices& services) {
    if (!content::VirtualUtils::ReturnToOwnFiles(services.gameContentService->CAS())) return false;
    services.stage->LoadScene(services.stage->SceneName());
    return true;
}

void FSWorldInitialise::Initialise() {
    m_services.worldHUDService->Init(m_services);
    m_services.remoteSettingsService->TakeNewSettings();  // before the events, which may depend on settings
    m_services.gameBrisaEventService->BrisaEventService().RefreshEventsFromContentEngine();
    m_services.boardService->Initialise();
    m_services.worldHUDService->View().RefreshConditionalUI();
    InitialiseCity();
    if (m_services.accountService->Account().Board().HasSeenCurrentBoard()) {
        RestoreCity();
        InitialiseCamera();
    }
    m_services.buildingSpatialPositionManager->Init(m_services.cityManagerService->ActiveCityMarker());
}

void FSWorldInitialise::InitialiseCity() const {
    CityManagerService& cities = *m_services.cityManagerService;
    cities.InitCity(*m_services.boardService->CurrentBoardInfo());
    m_services.buildingMarkerService->Init(cities.ActiveCityMarker());
    m_services.worldTrafficService->Initialise(cities.ActiveCityMarker());
    m_services.railwayService->Init(cities.RailwaySettings(), *m_services.boardService);
    m_services.lightingService->Apply(cities.LightingSettings());
}

void FSWorldInitialise::RestoreCity() const {
    CityMarker& city = m_services.cityManagerService->ActiveCityMarker();
    city.ShowCity();
    m_services.buildingMarkerService->InitFromSave();
    m_services.worldTrafficService->InitFromSave();
    if (city.Animation) presentation::AnimationUtils::SkipCurrentClip(*city.Animation);
}

void FSWorldInitialise::InitialiseCamera() const {
    const FollowCameraSettings& settings = m_services.cameraSettingsProvider->FollowCameraSettings;
    m_services.cameraService->Initialise(settings.GetCameraTransformSettings(m_services.worldPlayerProvider->CameraFocusPosition()));
}

void FSWorldInitialise::GoOnWhenReady() {
    if (!m_services.boardService->Ready()) return;
    if (deep_links::DeepLinkingService& links = *m_services.deepLinkingService; links.TryGetPendingDeepLinkData()) {
        if (const auto target = links.HandleDeepLink(links.ConsumePendingDeepLink(), m_services)) {
            m_isRedirected = true;
            Stack()->Swap(*target);
            return;
        }
    }
    const auto createWorldStartupFeatureJunction = [&services = m_services]() -> FlowState& {
        return WorldStartupFeatureJunction::Create(services);
    };
    m_isRedirected = m_services.redirectionService->PeekRedirection() != framework::RedirectionTypes::None;
    Stack()->Swap(m_isRedirected ? NewState<FSStartupRedirection>(createWorldStartupFeatureJunction) : createWorldStartupFeatureJunction());
}

void FSWorldInitialise::StateEntry_Detaching() {
    FSWorldBase::StateEntry_Detaching();
    if (!m_isRedirected) m_services.transitionService->TryTearOffTransitionLock();
    if (m_services.analyticsService->TrySendNewSessionEvent()) m_services.netActiveTimeSinceStartupProvider->End();
    m_sceneMusicTriggerAnimation.Play();
}

void FSStartupRedirection::StateEntry_Active() {
    FSWorldBase::StateEntry_Active();
    m_pendingRedirection = m_services.redirectionService->TryConsumeRedirection();
    m_elapsedTime = 0;
}

void FSStartupRedirection::StateUpdate_Active() {
    m_elapsedTime += m_services.stage->GetEngine().Time().UnscaledDelta();
    if (!m_pendingRedirection || m_elapsedTime >= k_waitTimeoutSeconds) {
        Stack()->Swap(m_defaultNextState());
    } else if (m_pendingRedirection == framework::RedirectionTypes::PromoPlay) {
        const sweepstakes::SweepStakeService& service = *m_services.sweepStakeService;
        // Waits until the event is known. Where the sweepstakes aren't available, say to the game that came with the sign-in, no
        // event will come, and only the player's location is waited for.
        const auto place = m_services.geoLocationInfoService->PromotionalPlayPermissionStatus();
        const bool isKnown = service.SweepStakeAvailabilityController().Available()
                                 ? service.SweepStakesEventProvider().CachedCompositeEvent().IsEventValid()
                                 : place != compliance::PermissionStatus::Undetermined;
        if (!isKnown) return;
        if (const auto screen = sweepstakes::DueSweepStakesPopups::Entrance(m_services, "StartupRedirection")) {
            Stack()->Push(*screen);
        } else {
            Stack()->Swap(m_defaultNextState());
        }
    }
}

}  // namespace world
