#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/base/routine.h"
#include "rules/account/rewards/reward_handler.h"

namespace engine {
class SceneObject;
}

namespace rewards {

class IInventoryStreamService;
class CurrencyStreamSettingsProvider;

// Shows rewards that were granted already: they fly to the counters, which count up as each unit arrives.
class RewardCollectionCeremony : public engine::Living {
public:
    // The context must be the one under which the rewards were granted: the amounts that are held back under it are released.
    RewardCollectionCeremony(account::GameAccountProvider& gameAccountService, IInventoryStreamService& streams,
                             std::string deferredInventoryContext)
        : m_gameAccountService(gameAccountService), m_streams(streams), m_deferredInventoryContext(std::move(deferredInventoryContext)) {}

    engine::Listeners<account::InventoryTypeEnum, int> OnReachedDestination;

    // Each reward flies from the place at its index; one without a place is counted at the end.
    engine::Routine Play(engine::List<engine::Ref<engine::SceneObject>> startPositions, account::RewardHandler::Items rewards,
                         engine::Maybe<const CurrencyStreamSettingsProvider> settings = {});

private:
    void OnUnitArrived(account::InventoryTypeEnum type, int amount);

    account::GameAccountProvider& m_gameAccountService;
    IInventoryStreamService& m_streams;
    const std::string m_deferredInventoryContext;
};

}  // namespace rewards
