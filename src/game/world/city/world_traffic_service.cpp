#include "game/world/city/world_traffic_service.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/drawing.h"
#include "game/world/city/city_marker.h"
#include "game/world/city/traffic/world_vehicle.h"
#include "rules/account/game_account.h"
#include "rules/board/current_board_info_provider.h"

namespace world {

static const engine::Registered<TrafficSpawnerEvent> s_trafficSpawnerEvent;

WorldTrafficService::WorldTrafficService(account::GameAccountProvider& gameAccountService, const board::CurrentBoardInfoProvider& boards)
    : m_gameAccountService(gameAccountService), m_boards(boards) {}

WorldTrafficService::~WorldTrafficService() = default;

void WorldTrafficService::Initialise(const CityMarker& city) {
    m_allVehicles.clear();
    m_activeVehicles = 0;
    m_navigationWebManager.SetNavigationWebParent(*city.NavigationWebParent);
    auto freeNodes = m_navigationWebManager.PopulateListWithAvailableNodes(ZoneFlags::Outside);
    engine::Random& random = city.GetEngine().GetDrawing().EffectsRandom();
    for (const auto& vehicle : city.Vehicles) {
        if (freeNodes.empty()) break;
        m_allVehicles.Add(std::make_unique<WorldVehicleController>(*vehicle, m_navigationWebManager, *random.Take(freeNodes)));
    }
}

void WorldTrafficService::InitFromSave() {
    SpawnTraffic(m_gameAccountService.Account().Board().GetVehicleCountForBoard(*m_boards.CurrentBoardInfo()));
}

void WorldTrafficService::SpawnTraffic(int amount) {
    for (; amount > 0 && m_activeVehicles < m_allVehicles.Count(); --amount)
        m_allVehicles[static_cast<std::size_t>(m_activeVehicles++)]->Activate();
    m_gameAccountService.Account().Board().SetVehicleCountForBoard(*m_boards.CurrentBoardInfo(), m_activeVehicles);
}

void WorldTrafficService::Update() {
    for (int i = 0; i < m_activeVehicles; ++i) m_allVehicles[static_cast<std::size_t>(i)]->Update(m_obstacleData);
}

void TrafficSpawnerEvent::SpawnAdditionalTraffic(int amount) {
    if (m_worldTrafficService) m_worldTrafficService->SpawnTraffic(amount);
}

void TrafficSpawnerEvent::Describe(engine::Fields& f) { f("SpawnAdditionalTraffic", &TrafficSpawnerEvent::SpawnAdditionalTraffic); }

}  // namespace world
