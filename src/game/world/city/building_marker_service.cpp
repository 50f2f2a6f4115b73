#include "game/world/city/building_marker_service.h"

#include <numeric>

#include "engine/scene/scene_object.h"
#include "game/world/city/buildings/building_controller.h"
#include "game/world/city/city_marker.h"
#include "kit/foundation/maths/math_extensions.h"
#include "rules/account/game_account.h"
#include "rules/board/current_board_info_provider.h"

namespace world {

void BuildingsDeedCollectionInitialiser::PerformInitialisation(const BuildingControllers& controllers) const {
    const auto& portfolio = m_gameAccountService.Account().PropertyPortfolio();
    const board::IBoardInfo& board = *m_boards.CurrentBoardInfo();
    const auto isComplete = [&](board::PropertyGroupColorEnum colour) {
        for (int i = 0; i < board.PropertyGroupCount(); ++i) {
            const auto group = board.GetPropertyGroupInfo(i);
            if (group && group->GroupColor() == colour) return portfolio.HasPropertyGroupAtCurrentLevel(*group);
        }
        return false;
    };
    for (const auto& [colour, controller] : controllers) {
        const int level = portfolio.GetBoardLevel(board) + (isComplete(colour) ? 1 : 0);
        const int views = controller->Mono().NumberViewTemplates();
        controller->Init(0, BuildingMarkerService::CalculateBuildingsViewIndex(views, level, board.TargetPropertyLevel()));
    }
}

BuildingMarkerService::BuildingMarkerService(content::ContentAbstractionSystem& cas, const board::CurrentBoardInfoProvider& boards,
                                             std::unique_ptr<BuildingsDeedCollectionInitialiser> buildingsInitialiser)
    : m_cas(cas), m_boards(boards), m_buildingsInitialiser(std::move(buildingsInitialiser)) {}

BuildingMarkerService::~BuildingMarkerService() = default;

void BuildingMarkerService::Init(const CityMarker& city) {
    m_activeControllers.clear();
    m_mapControllers.Clear();
    for (const auto& [colour, site] : city.MapPropertyGroupsToBuildingMarkers) {
        m_mapControllers.Set(colour, std::make_unique<BuildingController>(*site, m_cas));
    }
}

bool BuildingMarkerService::RequestBuildingViewChangeForPropertyLevel(int markerID, int level) {
    const auto controller = TryGetBuildingControllers(markerID);
    if (!controller) return false;
    const int last =
        CalculateBuildingsViewIndex(controller->Mono().NumberViewTemplates(), level, m_boards.CurrentBoardInfo()->TargetPropertyLevel());
    engine::List<int> viewIndices(static_cast<std::size_t>(std::max(last + 1, 0)));
    std::iota(viewIndices.begin(), viewIndices.end(), 0);
    return RequestBuildingViewIndexSpawn(markerID, viewIndices);
}

bool BuildingMarkerService::RequestBuildingViewIndexSpawn(int markerID, const engine::List<int>& viewIndices) {
    const auto controller = TryGetBuildingControllers(markerID);
    if (!controller) return false;
    controller->SpawnViews(viewIndices);
    m_activeControllers.Add(controller.Get());
    return true;
}

void BuildingMarkerService::RequestLandmarkViewChange() {
    const auto landmark = TryGetBuildingControllers(static_cast<int>(board::PropertyGroupColorEnum::None));
    if (!landmark) return;
    landmark->Restyle();
    m_activeControllers.Add(landmark.Get());
}

// Updates the sites that are at work, and drops those that have settled. A site without a state has settled, too: nothing was ever
// asked of it.
void BuildingMarkerService::Update() {
    for (std::size_t i = 0; i < m_activeControllers.size();) {
        BuildingController& controller = *m_activeControllers[i];
        controller.Update();
        const BuildingFSM::StatesEnum state = controller.FSM().CurrentState();
        if (state == BuildingFSM::StatesEnum::Idle || state == BuildingFSM::StatesEnum::None) {
            m_activeControllers.RemoveAt(i);
        } else {
            ++i;
        }
    }
}

engine::Maybe<BuildingController> BuildingMarkerService::TryGetBuildingControllers(int markerID) const {
    const auto* controller = m_mapControllers.Find(static_cast<board::PropertyGroupColorEnum>(markerID));
    return controller ? controller->get() : nullptr;
}

bool BuildingMarkerService::TryApplyCameraTweenSpecificationForMarker(int markerID, TweenSpecification& spec, glm::vec3& position) const {
    const auto controller = TryGetBuildingControllers(markerID);
    position = controller ? controller->Mono().CameraFocusNode->Position() : glm::vec3(0);
    if (!controller || !controller->Mono().OverrideTweenSpec) return false;
    const BuildingMarkerMono& site = controller->Mono();
    spec.Distance = site.TweenSpecification.Distance;
    spec.Pitch = site.TweenSpecification.Pitch;
    spec.Yaw = foundation::MathExtensions::YawRelativeToDirection(site.TweenSpecification.Yaw.value_or(0), site.CameraFocusNode->Forward());
    spec.FocusPosition = position;
    return true;
}

int BuildingMarkerService::CalculateBuildingsViewIndex(int numberBuildingViews, int currentPropertyGroupLevel,
                                                       int targetPropertyGroupLevel) {
    return targetPropertyGroupLevel == 0 ? 0 : currentPropertyGroupLevel * (numberBuildingViews - 1) / targetPropertyGroupLevel;
}

}  // namespace world
