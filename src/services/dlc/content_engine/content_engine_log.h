#pragma once

#include "kit/foundation/debug.h"

namespace dlc {

// The log of all classes of the content engine.
const foundation::IDebug& ContentEngineLog();

}  // namespace dlc
