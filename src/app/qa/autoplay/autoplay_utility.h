#pragma once

#include <string_view>

namespace engine {
class Stage;
}

namespace qa {

// Presses a button of the open scenes as a tap would: the first one of this name that the player could use now. False when
// there is none.
bool TryPressFIButtonInSceneByID(const engine::Stage& stage, std::string_view buttonID);

}  // namespace qa
