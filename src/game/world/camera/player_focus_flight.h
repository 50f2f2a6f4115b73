#pragma once

#include <limits>

#include "engine/base/task.h"
#include "game/world/camera/camera_control_modules.h"
#include "game/world/camera/world_camera_service.h"

namespace world {

struct WorldSceneServices;

// Takes the camera after the player's token, which has jumped somewhere else, to the place from which it is followed.
class PlayerFocusFlight : public engine::Living {
public:
    // Flies the camera there. From now on nothing else moves it, until GiveCameraBack is called.
    engine::Task<> Fly(WorldSceneServices& services, float seconds);
    void GiveCameraBack(const WorldSceneServices& services);

private:
    engine::Task<> TweenEnd();

    WorldCameraTweenControlModule m_module;
    const WorldCameraContestant m_contestant = BidForCamera(m_module, std::numeric_limits<int>::max());
};

}  // namespace world
