#pragma once

#include <glm/vec3.hpp>

#include "engine/base/ref.h"
#include "game/account/rewards/reward_handler.h"

namespace board {
enum class PropertyGroupColorEnum;
}

namespace engine {
class SceneObject;
}

namespace world {

// So many buildings of the city.
class BuildingRewardItem : public inventory::ItemBase {
public:
    explicit BuildingRewardItem(int count = 0) : Count(count) {}

    int Count;

    std::string ItemName() const override { return "BuildingRewardItem"; }
    void Describe(engine::Fields& f) override;
};

// Knows where in the city each building stands, or will stand.
class BuildingSpatialPositionManager {
public:
    struct BuildingSpatialData {
        engine::Ref<engine::SceneObject> SceneObject;  // not active until it is built
        glm::vec3 Position;
        int ViewIndex;  // among those of its colour
        board::PropertyGroupColorEnum PropertyGroupColor;
    };

    void Add(BuildingSpatialData building) { m_data.Add(std::move(building)); }

    // Those that aren't built yet, the nearest first.
    engine::List<BuildingSpatialData> FindClosestUnbuilt(const glm::vec3& position, int count) const;

private:
    engine::List<BuildingSpatialData> m_data;
};

// Gives the player the buildings nearest to their figure on the board. It belongs to the handler as long as the city is there.
class BuildingRewardHandlerStrategy : public account::AccountRewardStrategy {
public:
    BuildingRewardHandlerStrategy(account::GameAccountProvider& gameAccountService, const BuildingSpatialPositionManager& buildings,
                                  const engine::SceneObject& avatar)
        : AccountRewardStrategy(gameAccountService), m_buildings(buildings), m_avatar(avatar) {}

protected:
    // False when all is built.
    bool TryHandle(inventory::ItemBase& item, const account::RewardContextProvider& context, account::GameAccount& account) override;

private:
    const BuildingSpatialPositionManager& m_buildings;
    const engine::SceneObject& m_avatar;
};

}  // namespace world
