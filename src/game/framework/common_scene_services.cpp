/*
 * Fills the bundle of services that a scene passes on to its flow states and views. The scene
 * itself gives its life and its stage, and nearly everything else is looked up by class in the
 * app's service manager. Nothing is created here, so the services have to be in place before a
 * scene asks for them.
 */
#include "game/framework/common_scene_services.h"

#include "engine/scene/scene_object.h"
#include "game/compliance/game_age_verification_info_service.h"
#include "game/compliance/gdpr_service.h"
#include "game/framework/account_preparation.h"
#include "game/framework/game_transition_service.h"
#include "game/notices/game_notice_service.h"
#include "game/notifications/game_local_notification_service.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/framework/roots/scene_mono.h"
#include "kit/framework/signals/signal_service.h"
#include "kit/presentation/flow/flow_spy_repeater.h"
#include "kit/presentation/texts/game_localisation_service.h"
#include "rules/account/game_account_service.h"
#include "rules/account/saving/conflict_monitoring_service.h"
#include "rules/conditions/prerequisite_package_provider_service.h"
#include "rules/config/game_configuration_service.h"
#include "rules/experiments/game_experiments_service.h"
#include "rules/shop/game_ad_service.h"
#include "rules/social/game_social_service.h"
#include "rules/social/image_downloader_service.h"
#include "services/content/game_content_service.h"
#include "services/settings/connectivity_service.h"
#include "services/settings/time_service.h"

namespace framework {

void FillCommonSceneServices(CommonSceneServices& s, SceneMono& scene) {
    // Used at once, so the app's root object must exist before the first scene is filled.
    const ServiceManager& app = AppMono::Instance()->GetServiceManager();
    // The life and the stage belong to this one scene, so a bundle filled for one scene does not
    // fit another. These two fields, signalProvider and flowSpyRepeater come from the base,
    // SceneServices.
    s.life = scene.GetLife();
    s.stage = scene.Object().GetStage();
    s.accountService = app.GetService<account::GameAccountService>();
    s.accountPreparation = app.GetService<account::AccountPreparation>();
    s.conflictService = app.GetService<account::GameAccountConflictMonitoringService>();
    s.transitionService = app.GetService<GameTransitionService>();
    s.nextSceneProvider = app.GetService<NextSceneProvider>();
    s.signalProvider = app.GetService<SignalService>();
    s.gameConfigurationService = app.GetService<config::GameConfigurationService>();
    s.prerequisitePackageProviderService = app.GetService<conditions::PrerequisitePackageProviderService>();
    s.localisationService = app.GetService<presentation::GameLocalisationService>();
    s.flowSpyRepeater = app.GetService<presentation::FlowSpyRepeater>();
    // The clock is asked of foundation::ServiceManager and not of the app's manager. The field
    // knows it only as an ITimeProvider, a conversion that needs the full TimeService type and
    // thus its header.
    s.timeProvider = foundation::ServiceManager::Get<settings::TimeService>();
    s.gameContentService = app.GetService<content::GameContentService>();
    s.gameSocialService = app.GetService<social::GameSocialService>();
    s.experimentsService = app.GetService<experiments::GameExperimentsService>();
    s.geoLocationInfoService = app.GetService<compliance::GameGeoLocationInfoService>();
    s.ageVerificationInfoService = app.GetService<compliance::GameAgeVerificationInfoService>();
    s.noticeService = app.GetService<notices::GameNoticeService>();
    s.gameLocalNotificationService = app.GetService<notifications::GameLocalNotificationService>();
    s.imageDownloaderService = app.GetService<social::ImageDownloaderService>();
    s.gdprService = app.GetService<compliance::GdprService>();
    s.connectivityService = app.GetService<settings::GameConnectivityService>();
    // A field added to CommonSceneServices needs a line in this function as well, or it stays
    // empty in every scene that is filled here.
    s.gameAdService = app.GetService<shop::GameAdService>();
}

}  // namespace framework
