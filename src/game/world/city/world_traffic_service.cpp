/*
 * Runs a city's cars from one list that two counters divide: the first m_drivingVehicles are on
 * the road, those up to m_activeVehicles wait for room, and the rest stay out of traffic.
 * Initialise builds the list and zeroes both counters, so it has to come before InitFromSave,
 * which adds the saved count. Update then starts waiting cars and moves the driving ones.
 */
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
    m_activeVehicles = m_drivingVehicles = 0;
    m_navigationWebManager.SetNavigationWebParent(*city.NavigationWebParent);
    auto freeNodes = m_navigationWebManager.PopulateListWithAvailableNodes(ZoneFlags::Outside);
    engine::Random& random = city.GetEngine().GetDrawing().EffectsRandom();
    for (const auto& vehicle : city.Vehicles) {
        // When the free nodes run out, the remaining vehicles get no controller, so m_allVehicles
        // can be shorter than city.Vehicles.
        if (freeNodes.empty()) break;
        m_allVehicles.Add(std::make_unique<WorldVehicleController>(*vehicle, m_navigationWebManager, *random.Take(freeNodes)));
    }
}

void WorldTrafficService::InitFromSave() {
    SpawnTraffic(m_gameAccountService.Account().Board().GetVehicleCountForBoard(*m_boards.CurrentBoardInfo()));
}

void WorldTrafficService::SpawnTraffic(int amount) {
    // Adds at most the cars not yet active: with 10 cars and 7 active, a request for 5 adds 3, and
    // a negative one adds 0.
    m_activeVehicles += std::clamp(amount, 0, m_allVehicles.Count() - m_activeVehicles);
    StartWaitingVehicles();
    // Saves the cars that may drive, with those still waiting for room, so none is lost on the
    // next load.
    m_gameAccountService.Account().Board().SetVehicleCountForBoard(*m_boards.CurrentBoardInfo(), m_activeVehicles);
}

void WorldTrafficService::StartWaitingVehicles() {
    for (; m_drivingVehicles < m_activeVehicles; ++m_drivingVehicles) {
        WorldVehicleController& next = *m_allVehicles[m_drivingVehicles];
        const auto driving = m_allVehicles | std::views::take(m_drivingVehicles);
        // Stops here rather than trying the car after it, because the driving cars must stay an
        // unbroken run at the front of the list. Update tries again.
        if (std::ranges::any_of(driving, [&](const auto& other) { return next.WouldStartIn(*other); })) return;
        next.Activate();
    }
}

void WorldTrafficService::Update() {
    StartWaitingVehicles();
    for (const auto& vehicle : m_allVehicles | std::views::take(m_drivingVehicles)) vehicle->Update(m_obstacleData);
}

void TrafficSpawnerEvent::SpawnAdditionalTraffic(int amount) {
    if (m_worldTrafficService) m_worldTrafficService->SpawnTraffic(amount);
}

void TrafficSpawnerEvent::Describe(engine::Fields& f) { f("SpawnAdditionalTraffic", &TrafficSpawnerEvent::SpawnAdditionalTraffic); }

}  // namespace world
