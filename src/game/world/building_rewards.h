#pragma once

#include "rules/account/rewards/reward_handler.h"

namespace engine {
class SceneObject;
}

namespace world {

class BuildingSpatialPositionManager;

// A reward of so many buildings of the city.
class BuildingRewardItem : public inventory::ItemBase {
public:
    explicit BuildingRewardItem(int count = 0) : Count(count) {}

    int Count;

    std::string ItemName() const override { return "BuildingRewardItem"; }
    void Describe(engine::Fields& f) override;
};

// Gives the player the buildings nearest to their figure on the board. The strategy belongs to the handler as long as the city is there.
class BuildingRewardHandlerStrategy : public account::AccountRewardStrategy {
public:
    BuildingRewardHandlerStrategy(account::GameAccountProvider& gameAccountService, const BuildingSpatialPositionManager& buildings,
                                  const engine::SceneObject& avatar)
        : AccountRewardStrategy(gameAccountService), m_buildings(buildings), m_avatar(avatar) {}

protected:
    // Grants a building; false when all of them stand.
    bool TryHandle(inventory::ItemBase& item, const account::RewardContextProvider& context, account::GameAccount& account) override;

private:
    const BuildingSpatialPositionManager& m_buildings;
    const engine::SceneObject& m_avatar;
};

}  // namespace world
