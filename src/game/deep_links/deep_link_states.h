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

// The state that opens what a link names, in exactly these letters; none for anything else.
engine::Maybe<framework::FlowState> NewDeepLinkState(std::string_view target, world::WorldSceneServices& services);

}  // namespace deep_links
