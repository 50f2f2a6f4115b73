#pragma once

#include "engine/scene/stage.h"
#include "framework/flow/flow_stack.h"
#include "framework/flow/scene_view_providers.h"
#include "framework/scenes/serviced_states.h"
#include "framework/scenes/shared_ui_views.h"
#include "world/world_scene_services.h"

namespace world {

// Base of the flow states in the board's scene.
class FSWorldBase : public framework::FSCommonServicedBase<WorldSceneServices> {
public:
    using FSCommonServicedBase::FSCommonServicedBase;
};

// Base of their views.
class FVWorldBase : public framework::FVAnimatedSharedUI<WorldSceneServices, framework::WorldHUDTypes> {
public:
    using FVAnimatedSharedUI::FVAnimatedSharedUI;
};

}  // namespace world
