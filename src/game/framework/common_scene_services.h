#pragma once

#include "kit/framework/scenes/scene_services.h"

namespace framework {
class SceneMono;
}

namespace framework {

// Hands a scene what the app has for every scene.
void FillCommonSceneServices(CommonSceneServices& services, SceneMono& scene);

}  // namespace framework
