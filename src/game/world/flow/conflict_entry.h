#pragma once

#include "game/framework/world_scene_services.h"

namespace framework {
class FlowState;
}

namespace world {

// The first step of settling a conflict with another device's game. From now until the last the HUD is hidden.
framework::FlowState& NewConcurrentPlayConflictFlow(WorldSceneServices& services);

}  // namespace world
