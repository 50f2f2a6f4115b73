#pragma once

#include "kit/foundation/debug.h"

namespace events {

// The log of all classes of the framework. Its errors are only written; they end nothing.
const foundation::IDebug& EventLog();

}  // namespace events
