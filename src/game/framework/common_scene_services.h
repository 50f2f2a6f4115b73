#pragma once

#include "game/framework/game_transition_service.h"  // every state can go to other scenes
#include "kit/framework/scenes/scene_services.h"

namespace account {
class AccountPreparation;
class GameAccountConflictMonitoringService;
class GameAccountService;
}  // namespace account

namespace analytics {
class GameAgeVerificationInfoService;
class GameGeoLocationInfoService;
class GameLocalNotificationService;
class GameNoticeService;
class GdprService;
}  // namespace analytics

namespace config {
class GameConfigurationService;
}
namespace experiments {
class GameExperimentsService;
}
namespace settings {
class GameConnectivityService;
}
namespace content {
class GameContentService;
}
namespace conditions {
class PrerequisitePackageProviderService;
}

namespace inventory {}

namespace presentation {
class GameLocalisationService;
}

namespace shop {
class GameAdService;
}

namespace social {
class GameSocialService;
class ImageDownloaderService;
}  // namespace social

namespace framework {

class ITimeProvider;
class SceneMono;

// What every scene of the game gives its flow states and views to work with.
struct CommonSceneServices : SceneServices {
    engine::Maybe<account::GameAccountService> accountService;
    engine::Maybe<account::AccountPreparation> accountPreparation;
    engine::Maybe<account::GameAccountConflictMonitoringService> conflictService;
    engine::Maybe<social::GameSocialService> gameSocialService;
    engine::Maybe<GameTransitionService> transitionService;
    engine::Maybe<NextSceneProvider> nextSceneProvider;
    engine::Maybe<analytics::GameGeoLocationInfoService> geoLocationInfoService;
    engine::Maybe<analytics::GameAgeVerificationInfoService> ageVerificationInfoService;
    engine::Maybe<config::GameConfigurationService> gameConfigurationService;
    engine::Maybe<content::GameContentService> gameContentService;
    engine::Maybe<presentation::GameLocalisationService> localisationService;
    engine::Maybe<conditions::PrerequisitePackageProviderService> prerequisitePackageProviderService;
    engine::Maybe<settings::GameConnectivityService> connectivityService;
    engine::Maybe<ITimeProvider> timeProvider;
    engine::Maybe<analytics::GdprService> gdprService;
    engine::Maybe<shop::GameAdService> gameAdService;
    engine::Maybe<experiments::GameExperimentsService> experimentsService;
    engine::Maybe<analytics::GameNoticeService> noticeService;
    engine::Maybe<analytics::GameLocalNotificationService> gameLocalNotificationService;
    engine::Maybe<social::ImageDownloaderService> imageDownloaderService;
};

// Hands a scene what the app has for every scene.
void FillCommonSceneServices(CommonSceneServices& services, SceneMono& scene);

}  // namespace framework
