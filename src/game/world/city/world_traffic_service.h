#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "game/world/city/traffic/navigation_web.h"
#include "game/world/city/traffic/world_entity.h"
#include "kit/framework/services/service.h"
#include "rules/account/game_account_provider.h"

namespace board {
class CurrentBoardInfoProvider;
}

namespace world {

class CityMarker;
class WorldVehicleController;

// The cars of the city. More and more of them drive as it grows, and the account remembers how many for each board.
class WorldTrafficService : public engine::Living, public framework::IService, public framework::IUpdateSubscriber {
public:
    WorldTrafficService(account::GameAccountProvider& gameAccountService, const board::CurrentBoardInfoProvider& boards);
    ~WorldTrafficService() override;

    // Gives each vehicle a node of its own to start from; none drives yet.
    void Initialise(const CityMarker& city);
    void InitFromSave();
    // Lets so many more cars drive, as far as the city has them.
    void SpawnTraffic(int amount);
    void Update() override;

private:
    // Starts the cars that wait, in turn, each as soon as there is room for it on the road.
    void StartWaitingVehicles();

    account::GameAccountProvider& m_gameAccountService;
    const board::CurrentBoardInfoProvider& m_boards;
    GameNavigationWebManager m_navigationWebManager;
    engine::List<std::unique_ptr<WorldVehicleController>> m_allVehicles;
    int m_activeVehicles = 0;   // how many cars may drive: the first ones of m_allVehicles
    int m_drivingVehicles = 0;  // how many of the active cars have started
    WorldEntityObstacleData m_obstacleData;
};

// Lets the city's data ask for more traffic.
class TrafficSpawnerEvent : public engine::Asset {
public:
    void Init(WorldTrafficService& worldTrafficService) { m_worldTrafficService = worldTrafficService; }
    void Release() override { m_worldTrafficService = nullptr; }
    void SpawnAdditionalTraffic(int amount);

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<WorldTrafficService> m_worldTrafficService;
};

}  // namespace world
