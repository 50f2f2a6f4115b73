#pragma once

#include <string>

#include "game/rewards/ceremonies/reward_flow_state_builder.h"

namespace rewards {

struct ShardPouchRewardPreset {
    // A pouch that the player taps open, and taps again to claim what was in it. The caller has credited the items.
    static RewardFlowStateBuilder CreatePouchPreset(IRewardServicesPackage& services, account::RewardContextProvider context,
                                                    RewardItems items, std::string pouchSkin);
};

struct ShardPouchRewardFactory {
    // Makes the ceremony of the first pouch, with which shards are explained. It credits the rewards.
    static FSRewardBase& CreateTutorialPouch(IRewardServicesPackage& services, RewardItems rewards);
};

}  // namespace rewards
