#pragma once

namespace analytics {

// The game has connected to the backend.
struct LoginSignal {};

}  // namespace analytics
