#pragma once

#include "engine/base/ref.h"

namespace engine {
class Life;
class Stage;
}  // namespace engine

namespace account {
class GameAccountConflictMonitoringService;
class GameAccountService;
}  // namespace account

namespace analytics {
class GameAgeVerificationInfoService;
class GameGeoLocationInfoService;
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

namespace inventory {
class AdTrackerService;
}

namespace presentation {
class FlowSpyRepeater;
class GameLocalisationService;
class ISharedUIService;
template <class SharedUITypes>
class SharedUIService;
}  // namespace presentation

namespace shop {
class GameAdService;
}

namespace social {
class GameSocialService;
}

namespace framework {

class GameTransitionService;
class ITimeProvider;
class NextSceneProvider;
class SignalService;

// What every scene gives its flow states and views to work with. The scene's root fills it once; it owns nothing. A scene
// leaves out what it does not have, and using that is an error.
struct CommonSceneServices {
    // Makes the scene's states and whatever else lives as long as the scene.
    engine::Maybe<engine::Life> life;
    engine::Maybe<engine::Stage> stage;

    engine::Maybe<account::GameAccountService> accountService;
    engine::Maybe<account::GameAccountConflictMonitoringService> conflictService;
    engine::Maybe<social::GameSocialService> gameSocialService;
    engine::Maybe<GameTransitionService> transitionService;
    engine::Maybe<NextSceneProvider> nextSceneProvider;
    engine::Maybe<SignalService> signalProvider;
    engine::Maybe<analytics::GameGeoLocationInfoService> geoLocationInfoService;
    engine::Maybe<analytics::GameAgeVerificationInfoService> ageVerificationInfoService;
    engine::Maybe<config::GameConfigurationService> gameConfigurationService;
    engine::Maybe<content::GameContentService> gameContentService;
    engine::Maybe<presentation::GameLocalisationService> localisationService;
    engine::Maybe<conditions::PrerequisitePackageProviderService> prerequisitePackageProviderService;
    engine::Maybe<settings::GameConnectivityService> connectivityService;
    engine::Maybe<presentation::FlowSpyRepeater> flowSpyRepeater;
    engine::Maybe<ITimeProvider> timeProvider;
    engine::Maybe<inventory::AdTrackerService> adTrackerService;
    engine::Maybe<analytics::GdprService> gdprService;
    engine::Maybe<shop::GameAdService> gameAdService;
    engine::Maybe<experiments::GameExperimentsService> experimentsService;
    engine::Maybe<analytics::GameNoticeService> noticeService;

    // The scene's HUD, for those who need not know its elements.
    engine::Maybe<presentation::ISharedUIService> sharedUI;
};

// With the scene's own HUD. Each scene derives its bundle from this one and adds its services.
template <class SharedUITypes, class Common = CommonSceneServices>
struct BaseSceneServices : Common {
    engine::Maybe<presentation::SharedUIService<SharedUITypes>> sharedUIService;
};

}  // namespace framework
