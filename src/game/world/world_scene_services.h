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

namespace config {
class GameFeatureRegistryService;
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

namespace world {

// What the flow states and views of the board's scene work with.
struct WorldSceneServices : framework::BaseSceneServices<framework::WorldHUDTypes> {
    engine::Maybe<account::MatchGameManagerService> matchGameManagerService;
    engine::Maybe<const match3::IObjectiveTypeRegister> objectiveTypeRegister;
    engine::Maybe<account::PlayerLivesService> playerLivesService;
    engine::Maybe<account::WinStreakService> winStreakService;
    engine::Maybe<account::RewardHandler> rewardHandler;
    engine::Maybe<account::RewardMutatorService> rewardMutator;
    engine::Maybe<match_scene::MatchGameBoostUnlockService> matchGameBoostUnlockService;
    engine::Maybe<inventory::BoostPurchaseSettingsProviderService> boostPurchaseSettingsProviderService;
    engine::Maybe<account::HeroModeService> heroModeService;
    engine::Maybe<config::GameFeatureRegistryService> gameFeatureRegistryService;
    engine::Maybe<account::EndOfContentService> endOfContentService;
};

}  // namespace world
