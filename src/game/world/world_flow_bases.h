#pragma once

#include "engine/scene/stage.h"
#include "game/world/world_scene_services.h"
#include "kit/framework/flow/flow_stack.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "kit/framework/scenes/serviced_states.h"
#include "kit/framework/scenes/shared_ui_views.h"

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
