#include "game/world/camera/world_camera_service.h"

#include "game/world/camera/camera_control_modules.h"
#include "kit/framework/time/time_augmentation.h"

namespace world {

WorldCameraService::WorldCameraService(engine::Camera& camera, const framework::TimeAugmentation& timeAugmentation, bool yawInvert,
                                       bool pitchInvert)
    : m_worldCamera(camera, WorldCameraFollowControlModule::k_distanceEpsilon, 0, 0, yawInvert, pitchInvert),
      m_timeAugmentation(timeAugmentation) {}

void WorldCameraService::Initialise(const std::optional<WorldCameraPosition>& position) {
    if (position) m_worldCamera.SetCameraPosition(*position);
}

void WorldCameraService::LateUpdate() {
    RefreshArbitration();
    if (m_activeControlModule) m_activeControlModule->Update(m_timeAugmentation.DeltaTime());
}

void WorldCameraService::RefreshArbitration() {
    const engine::Ref<IWorldCameraControlModule> winner = m_controlArbitrator.CurrentValue();
    if (winner == m_activeControlModule) return;
    if (const auto previous = std::exchange(m_activeControlModule, winner)) previous->OnDeactivated();
    if (winner) winner->OnActivated(m_worldCamera);
}

void WorldCameraService::Release() {
    m_controlArbitrator.RemoveAllContestants();
    RefreshArbitration();
}

}  // namespace world
