#pragma once

#include "engine/base/date_time.h"
#include "game/framework/common_scene_services.h"

namespace account {
class DeferredGameManagerService;
class GameAccountSnapshotService;
class GamePlayerStateService;
}  // namespace account

namespace analytics {
class GameAnalyticsService;
}

namespace backend {
class GameManagerService;
}

namespace compliance {
class AdsTrackingPermissionService;
class PlayerDataDeletionService;
}  // namespace compliance

namespace config {
class FTUESettingsProviderService;
class GameVersionService;
}  // namespace config

namespace content {
class GameDLCService;
}

namespace deep_links {
class DeepLinkingService;
}

namespace framework {
class NetActiveTimeSinceStartupProvider;
class RedirectionService;
}  // namespace framework

namespace match_scene {
class LevelLibraryService;
}

namespace presentation {
class GameGraphicsQualityService;
}

namespace profiling {
class PerformanceTrackingService;
}

namespace settings {
class TimeService;
}

namespace social {
class BotService;
class LoginContinuationAvailabilityChecker;
class PosOrNegSocialFeatureService;
}  // namespace social

namespace support {
class SupportService;
}

namespace bootstrap {

class DeferredDLCService;

// What the steps of the start work with.
struct StartupSceneServices : framework::CommonSceneServices {
    engine::Maybe<backend::GameManagerService> gameManagerService;
    engine::TimeSpan startedAt;  // when the start began, counted from when the phone was switched on
    bool isFirstStart = false;   // whether this start made the device's first player, who can't have another game on the backend
    engine::Maybe<settings::TimeService> timeService;
    // The next two remove themselves after their work. They are absent when the start runs again in the same process.
    engine::Maybe<account::DeferredGameManagerService> deferredGameManagerService;
    engine::Maybe<DeferredDLCService> deferredDLCService;
    engine::Maybe<content::GameDLCService> gameDlcService;

    engine::Maybe<account::GamePlayerStateService> playerStateService;
    engine::Maybe<account::GameAccountSnapshotService> gameAccountSnapshotService;
    engine::Maybe<config::GameVersionService> gameVersionService;
    engine::Maybe<config::FTUESettingsProviderService> ftueSettingsProviderService;
    engine::Maybe<presentation::GameGraphicsQualityService> graphicsQualityService;
    engine::Maybe<match_scene::LevelLibraryService> levelLibraryService;
    engine::Maybe<social::BotService> botService;
    engine::Maybe<social::PosOrNegSocialFeatureService> socialFeatureService;  // present only where a tester has added it
    engine::Maybe<profiling::PerformanceTrackingService> performanceTrackingService;
    engine::Maybe<analytics::GameAnalyticsService> analyticsService;
    engine::Maybe<deep_links::DeepLinkingService> deepLinkingService;
    engine::Maybe<support::SupportService> supportService;
    engine::Maybe<compliance::PlayerDataDeletionService> playerDataDeletionService;
    engine::Maybe<compliance::AdsTrackingPermissionService> adsTrackingPermissionService;  // absent where the phone asks nothing
    engine::Maybe<framework::NetActiveTimeSinceStartupProvider> netActiveTimeSinceStartupProvider;
    engine::Maybe<social::LoginContinuationAvailabilityChecker> loginContinuationAvailabilityChecker;
    engine::Maybe<framework::RedirectionService> redirectionService;
};

}  // namespace bootstrap
