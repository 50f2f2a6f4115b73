#pragma once

#include "kit/foundation/debug.h"

namespace dlc {

class ContentEngineService;

// Shared by all classes of the content engine.
const foundation::IDebug& ContentEngineLog();

}  // namespace dlc
