#pragma once

#include "game/framework/world_scene_services.h"

namespace framework {
class FlowState;
}

namespace world {

// Makes the first step of settling a conflict with another device's game. The HUD is hidden from this call until the last step.
framework::FlowState& NewConcurrentPlayConflictFlow(WorldSceneServices& services);

}  // namespace world
