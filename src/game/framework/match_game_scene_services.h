#pragma once

#include "game/framework/common_scene_services.h"
#include "game/framework/hud_types.h"
#include "game/framework/shop_scene_services.h"

namespace account {
class EndOfContentService;
class HeroModeService;
class LevelLossInformationProvider;
class MatchGameManagerService;
class PlayerLivesService;
class RewardMutatorService;
}  // namespace account

namespace analytics {
class GameAnalyticsService;
}

namespace config {
class GameFeatureRegistryService;
}
namespace haptics {
class GameHapticsService;
}

namespace framework {
class NetActiveTimeSinceStartupProvider;
}
namespace foundation {
class WorkFacadeService;
}

namespace inventory {
class RetryWithBoostSettingsProviderService;
class BoostPurchaseSettingsProviderService;
}  // namespace inventory

namespace match3 {
class IObjectiveTypeRegister;
class MatchGameHintService;
class MatchGameSceneEffectsMono;
}  // namespace match3

namespace presentation {
class GameAudioService;
}

namespace match_scene {

class MatchGameBoostUnlockService;
class MatchGameCameraService;
class MatchGameObserver;
class MatchGameSessionService;
class MatchHUDService;
class MatchRewardsProvider;

// What the flow states and views of a level work with.
struct MatchGameSceneServices : framework::BaseSceneServices<framework::MatchHUDTypes, shop::IShopSceneServices> {
    engine::Maybe<haptics::GameHapticsService> hapticsService;
    engine::Maybe<presentation::GameAudioService> audioService;
    engine::Maybe<MatchGameSessionService> sessionService;
    engine::Maybe<MatchGameCameraService> cameraService;
    engine::Maybe<MatchHUDService> matchHUDService;
    engine::Maybe<account::MatchGameManagerService> matchGameManagerService;
    engine::Maybe<const match3::IObjectiveTypeRegister> objectiveTypeRegister;
    engine::Maybe<match3::MatchGameSceneEffectsMono> matchGameSceneEffects;
    engine::Maybe<account::PlayerLivesService> playerLivesService;
    engine::Maybe<MatchGameBoostUnlockService> matchGameBoostUnlockService;
    engine::Maybe<inventory::BoostPurchaseSettingsProviderService> boostPurchaseSettingsProviderService;
    engine::Maybe<MatchGameObserver> matchGameObserver;
    engine::Maybe<MatchRewardsProvider> matchRewardsProvider;

    engine::Maybe<account::HeroModeService> heroModeService;

    engine::Maybe<account::RewardMutatorService> rewardMutator;
    engine::Maybe<config::GameFeatureRegistryService> gameFeatureRegistryService;
    engine::Maybe<match3::MatchGameHintService> matchGameHintService;
    engine::Maybe<inventory::RetryWithBoostSettingsProviderService> retryWithBoostSettingsProviderService;
    engine::Maybe<account::EndOfContentService> endOfContentService;
    engine::Maybe<account::LevelLossInformationProvider> levelLossInformationProvider;
    engine::Maybe<analytics::GameAnalyticsService> analyticsService;
    engine::Maybe<framework::NetActiveTimeSinceStartupProvider> netActiveTimeSinceStartupProvider;
    engine::Maybe<foundation::WorkFacadeService> workFacadeService;
};

}  // namespace match_scene
