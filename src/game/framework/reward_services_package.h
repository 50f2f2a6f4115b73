#pragma once

#include "game/framework/common_scene_services.h"

namespace hud {
class WorldHUDService;
}

namespace account {

class RewardCardDeckService;
class RewardHandler;
class ShardSystemService;
class WinStreakService;
}  // namespace account

namespace board {
class PassedGoRewardsProviderService;
}
namespace framework {
class FlowViewMonoProviderService;
class GameMessageService;
}  // namespace framework

namespace rewards {

class InventoryStreamService;

// What a reward ceremony needs of its scene. The bundles of the world and of a level both derive from it.
struct IRewardServicesPackage : framework::CommonSceneServices {
    virtual ~IRewardServicesPackage() = default;

    // The HUD and the flights to it, which only the world has; elsewhere rewards fade away instead of flying.
    engine::Maybe<hud::WorldHUDService> worldHUDService;
    engine::Maybe<InventoryStreamService> inventoryStreamService;

    engine::Maybe<account::RewardHandler> rewardHandler;
    engine::Maybe<account::WinStreakService> winStreakService;
    engine::Maybe<board::PassedGoRewardsProviderService> passedGoRewardsProviderService;
    engine::Maybe<account::ShardSystemService> shardsService;
    engine::Maybe<account::RewardCardDeckService> rewardCardDeckService;
    engine::Maybe<framework::FlowViewMonoProviderService> flowViewMonoProviderService;
    engine::Maybe<framework::GameMessageService> gameMessageService;
};

}  // namespace rewards
