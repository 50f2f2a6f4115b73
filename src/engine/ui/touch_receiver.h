#pragma once

#include "engine/scene/component.h"

namespace engine {

// Lets the widgets of a canvas take touches; without it, or while it is disabled, they are only looked at. It serves its
// object and everything below that has no receiver of its own.
class TouchReceiver : public Component {};

}  // namespace engine
