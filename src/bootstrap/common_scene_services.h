#pragma once

#include "framework/scenes/scene_services.h"

namespace framework {
class SceneMono;
}

namespace bootstrap {

// Hands a scene what the app has for every scene.
void FillCommonSceneServices(framework::CommonSceneServices& services, framework::SceneMono& scene);

}  // namespace bootstrap
