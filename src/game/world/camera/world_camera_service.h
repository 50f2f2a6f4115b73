#pragma once

#include <memory>
#include <optional>

#include "engine/base/living.h"
#include "game/world/camera/world_camera.h"
#include "kit/framework/arbitration/arbitrator.h"
#include "kit/framework/services/service.h"

namespace framework {
class TimeAugmentation;
}

namespace world {

// One way of driving the camera.
class IWorldCameraControlModule : public engine::Living {
public:
    // The module has the camera from OnActivated until OnDeactivated.
    virtual void OnActivated(WorldCamera& camera) = 0;
    virtual void OnDeactivated() = 0;
    virtual void Update(float deltaTime) = 0;
};

using WorldCameraControlArbitrator = framework::SortedListArbitrator<int, engine::Ref<IWorldCameraControlModule>>;

// A module's wish to drive the camera. Its owner keeps both, the contestant as a shared_ptr.
class WorldCameraControlArbitrationContestant : public framework::ArbitrationContestant<int, engine::Ref<IWorldCameraControlModule>> {
public:
    WorldCameraControlArbitrationContestant(IWorldCameraControlModule& module, int bid, std::string name = {})
        : ArbitrationContestant(bid, module, std::move(name)) {}
};

using WorldCameraContestant = std::shared_ptr<const WorldCameraControlArbitrationContestant>;

inline WorldCameraContestant BidForCamera(IWorldCameraControlModule& module, int bid, std::string name = {}) {
    return std::make_shared<const WorldCameraControlArbitrationContestant>(module, bid, std::move(name));
}

// The world has one camera, and nobody moves it directly: whoever wants it enters a contestant. Once a frame, when everything
// else has moved, the module of the highest bid drives it; of equal bids the later one. Without any the camera stands still.
//
// The bids: 0 the player's fingers, 1 the flight back while the dice roll, 2 and 3 following the token, 3 and 4 buildings and
// opponents, 10 a pouch, the largest numbers for what nothing may interrupt.
class WorldCameraService : public framework::IService, public framework::ILateUpdateSubscriber {
public:
    WorldCameraService(engine::Camera& camera, const framework::TimeAugmentation& timeAugmentation, bool yawInvert, bool pitchInvert);

    // Places the camera at once.
    void Initialise(const std::optional<WorldCameraPosition>& position);

    WorldCameraControlArbitrator& ControlArbitrator() { return m_controlArbitrator; }
    // The camera's values, to work out where a flight would end.
    const world::WorldCamera& WorldCamera() const { return m_worldCamera; }
    engine::Camera& CameraComponent() const { return m_worldCamera.CameraComponent(); }

    void LateUpdate() override;
    void Release();

private:
    // Gives the camera to the module with the highest bid. A module that has it already isn't activated again, even if it wins by
    // another contestant.
    void RefreshArbitration();

    WorldCameraControlArbitrator m_controlArbitrator;
    world::WorldCamera m_worldCamera;
    const framework::TimeAugmentation& m_timeAugmentation;
    engine::Ref<IWorldCameraControlModule> m_activeControlModule;
};

}  // namespace world
