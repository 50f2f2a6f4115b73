#pragma once

#include <string_view>
#include <utility>

#include "engine/base/list.h"
#include "kit/framework/services/service.h"
#include "services/inventory/items.h"

namespace account {

// May put something better in a reward's place before it is granted.
class IRewardMutator {
public:
    virtual ~IRewardMutator() = default;
    // The better item; none when this one stays as it is.
    virtual inventory::ItemPtr TryMutateReward(std::string_view rewardingContext, const inventory::ItemPtr& item) = 0;
};

class RewardMutatorService : public framework::IService {
public:
    explicit RewardMutatorService(engine::List<IRewardMutator*> mutators) : m_mutators(std::move(mutators)) {}

    // The item to grant, after all mutators were asked.
    inventory::ItemPtr MutateReward(std::string_view rewardingContext, inventory::ItemPtr item) const {
        for (IRewardMutator* mutator : m_mutators) {
            if (auto mutated = mutator->TryMutateReward(rewardingContext, item)) item = std::move(mutated);
        }
        return item;
    }
    engine::List<inventory::ItemPtr> MutateRewards(std::string_view rewardingContext, engine::List<inventory::ItemPtr> items) const {
        for (inventory::ItemPtr& item : items) item = MutateReward(rewardingContext, std::move(item));
        return items;
    }

private:
    const engine::List<IRewardMutator*> m_mutators;
};

}  // namespace account
