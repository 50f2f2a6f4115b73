#pragma once

#include "kit/foundation/debug.h"

namespace events {

// Shared by all classes of the framework. Its errors are only written; they end nothing.
const foundation::IDebug& EventLog();

}  // namespace events
