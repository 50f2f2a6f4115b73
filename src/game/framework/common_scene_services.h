/*
 * Declares the bundle of services that the game's scenes share, on top of what SceneServices
 * holds, and the function that fills it. A scene has its bundle filled once the app's services
 * exist; flow states and view providers then read the fields they need.
 */
#pragma once

#include "game/framework/game_transition_service.h"  // included for all flow states that change scenes
#include "kit/framework/scenes/scene_services.h"

namespace account {
// The services are only declared by name here, which keeps their headers out of the many files
// that include this one. Code that calls a service has to include that service's header itself.
class AccountPreparation;
class GameAccountConflictMonitoringService;
class GameAccountService;
}  // namespace account

namespace compliance {
class GameAgeVerificationInfoService;
class GameGeoLocationInfoService;
class GdprService;
}  // namespace compliance

namespace conditions {
class PrerequisitePackageProviderService;
}

namespace config {
class GameConfigurationService;
}

namespace content {
class GameContentService;
}

namespace experiments {
class GameExperimentsService;
}

namespace notices {
class GameNoticeService;
}

namespace notifications {
class GameLocalNotificationService;
}

namespace settings {
class GameConnectivityService;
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
    // Like the other fields, empty until FillCommonSceneServices has run.
    engine::Maybe<account::GameAccountService> accountService;
    engine::Maybe<account::AccountPreparation> accountPreparation;
    engine::Maybe<account::GameAccountConflictMonitoringService> conflictService;
    engine::Maybe<social::GameSocialService> gameSocialService;
    engine::Maybe<GameTransitionService> transitionService;
    // Names the scene to go to next; transitionService, given that name, does the loading.
    engine::Maybe<NextSceneProvider> nextSceneProvider;
    engine::Maybe<compliance::GameGeoLocationInfoService> geoLocationInfoService;
    engine::Maybe<compliance::GameAgeVerificationInfoService> ageVerificationInfoService;
    engine::Maybe<config::GameConfigurationService> gameConfigurationService;
    // LoadedWhenNeeded reads this field and stage by name from whatever bundle it is given, so
    // renaming either breaks that template.
    engine::Maybe<content::GameContentService> gameContentService;
    engine::Maybe<presentation::GameLocalisationService> localisationService;
    // Judges the variants of a view that depend on conditions, as experimentsService judges those
    // that depend on an experiment's group.
    engine::Maybe<conditions::PrerequisitePackageProviderService> prerequisitePackageProviderService;
    engine::Maybe<settings::GameConnectivityService> connectivityService;
    engine::Maybe<ITimeProvider> timeProvider;
    engine::Maybe<compliance::GdprService> gdprService;
    engine::Maybe<shop::GameAdService> gameAdService;
    engine::Maybe<experiments::GameExperimentsService> experimentsService;
    engine::Maybe<notices::GameNoticeService> noticeService;
    engine::Maybe<notifications::GameLocalNotificationService> gameLocalNotificationService;
    engine::Maybe<social::ImageDownloaderService> imageDownloaderService;
};

// Hands a scene what the app has for every scene.
void FillCommonSceneServices(CommonSceneServices& services, SceneMono& scene);

}  // namespace framework
