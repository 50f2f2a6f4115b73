#pragma once

#include <optional>

#include "engine/input/input_event.h"

namespace engine {

class Screen;

// The next thing that happened to the game's window, in the engine's own terms; none when there is no more.
std::optional<InputEvent> TakeWindowEvent(const Screen& screen);

}  // namespace engine
