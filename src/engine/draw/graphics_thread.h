#pragma once

#include "engine/base/job_thread.h"

namespace engine {

// The only thread that talks to the graphics library. A software renderer shades and sorts every triangle inside the call that hands it
// over, and compiles there too. So it does that here, while the game goes on with its next frame.
class GraphicsThread : public JobThread {};

}  // namespace engine
