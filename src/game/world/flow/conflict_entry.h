#pragma once

#include "game/framework/world_scene_services.h"

namespace framework {
class FlowState;
}

namespace world {

// The first step of settling a conflict with another device's game. The HUD stays hidden until the last.
framework::FlowState& NewConcurrentPlayConflictFlow(WorldSceneServices& services);

}  // namespace world
