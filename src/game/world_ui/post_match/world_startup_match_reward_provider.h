#pragma once

#include <functional>
#include <string_view>

#include "game/hud/medallions/medallion_reward_ceremony.h"
#include "game/rewards/ceremonies/reward_ceremony_options.h"

namespace account {
class RewardMutatorService;
}
namespace events {
class IGameBrisaEventService;
}
namespace world {
struct WorldSceneServices;
}

namespace world_ui {

// Works out what the last level brought: from the amounts that are held back, and from the events' unseen progress.
class WorldStartupMatchRewardProvider {
public:
    using Filter = std::function<bool(account::InventoryTypeEnum)>;

    explicit WorldStartupMatchRewardProvider(const world::WorldSceneServices& services);

    // The amounts held back under a context, each as it was before it was multiplied, with its multiplier.
    rewards::RewardItems GetRewardsForDeferredTransactionsWithContext(std::string_view context, const Filter& filter = {}) const;
    // What the popup shows: all but the cards, which fly to their own medallion.
    rewards::RewardItems GetPendingMatchLevelDeferredInventoryRewards(std::string_view context) const;
    // What flies to medallions: the cards first, then the progress of the events in their order.
    hud::MedallionCeremonyItems GetMedallionCeremonyItems() const;

private:
    account::GameAccountProvider& m_gameAccountService;
    const account::RewardMutatorService& m_rewardMutatorService;
    const events::IGameBrisaEventService& m_dozEventService;
};

}  // namespace world_ui
