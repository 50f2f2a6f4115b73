#pragma once

#include <string_view>

#include "engine/base/ref.h"

namespace framework {
class FlowState;
}

namespace world {
struct WorldSceneServices;
}

namespace deep_links {

// Makes the state that opens a link's target. The name must match exactly; none for an unknown one.
engine::Maybe<framework::FlowState> NewDeepLinkState(std::string_view target, world::WorldSceneServices& services);

}  // namespace deep_links
