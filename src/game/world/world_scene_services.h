#pragma once

#include "kit/framework/scenes/hud_types.h"
#include "kit/framework/scenes/scene_services.h"

namespace account {
class EndOfContentService;
class HeroModeService;
class MatchGameManagerService;
class PlayerLivesService;
class RewardHandler;
class RewardMutatorService;
class WinStreakService;
}  // namespace account

namespace board {
class BoardInfoService;
class BoardService;
class NumDiceProviderService;
class TileInteractionListenerService;
}  // namespace board

namespace config {
class GameFeatureRegistryService;
}

namespace events {
class GameBrisaEventService;
}

namespace framework {
class GameMessageService;
}

namespace inventory {
class BoostPurchaseSettingsProviderService;
}

namespace match3 {
class IObjectiveTypeRegister;
}

namespace match_scene {
class MatchGameBoostUnlockService;
}

namespace presentation {
class GameAudioService;
class GameInputManager;
}  // namespace presentation

namespace world {

class CameraSettingsMono;
class WorldCameraService;
class WorldPlayerProvider;

// What the flow states and views of the board's scene work with. It names its services by forward declaration only, so that one
// more costs nobody a build; the scene's root fills it.
struct WorldSceneServices : framework::BaseSceneServices<framework::WorldHUDTypes> {
    // Flow and presentation
    engine::Maybe<presentation::GameAudioService> audioService;

    // Camera and input
    engine::Maybe<WorldCameraService> cameraService;
    engine::Maybe<const CameraSettingsMono> cameraSettingsProvider;
    engine::Maybe<const WorldPlayerProvider> worldPlayerProvider;
    engine::Maybe<presentation::GameInputManager> inputManager;

    // The board
    engine::Maybe<board::BoardService> boardService;
    engine::Maybe<board::BoardInfoService> boardInfoService;
    engine::Maybe<board::TileInteractionListenerService> tileInteractionListenerService;
    engine::Maybe<board::NumDiceProviderService> numDiceProviderService;

    // Rewards and items
    engine::Maybe<account::RewardHandler> rewardHandler;
    engine::Maybe<account::RewardMutatorService> rewardMutator;

    // The player
    engine::Maybe<account::PlayerLivesService> playerLivesService;
    engine::Maybe<account::WinStreakService> winStreakService;

    // Levels
    engine::Maybe<account::MatchGameManagerService> matchGameManagerService;
    engine::Maybe<match_scene::MatchGameBoostUnlockService> matchGameBoostUnlockService;
    engine::Maybe<inventory::BoostPurchaseSettingsProviderService> boostPurchaseSettingsProviderService;
    engine::Maybe<account::HeroModeService> heroModeService;
    engine::Maybe<const match3::IObjectiveTypeRegister> objectiveTypeRegister;

    // Events and features
    engine::Maybe<events::GameBrisaEventService> gameBrisaEventService;
    engine::Maybe<account::EndOfContentService> endOfContentService;
    engine::Maybe<config::GameFeatureRegistryService> gameFeatureRegistryService;
    engine::Maybe<framework::GameMessageService> gameMessageService;
};

}  // namespace world
