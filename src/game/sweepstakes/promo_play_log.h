#pragma once

#include <fmt/core.h>

#include "kit/foundation/prefixed_logger.h"

// The sweepstakes' lines are built and written only while their logger is switched on.
namespace sweepstakes {

template <class... Args>
void Log(foundation::ICustomLogger& logger, fmt::format_string<Args...> text, Args&&... args) {
    if (logger.Enabled()) logger.Log(fmt::format(text, std::forward<Args>(args)...));
}

template <class... Args>
void LogWarning(foundation::ICustomLogger& logger, fmt::format_string<Args...> text, Args&&... args) {
    if (logger.Enabled()) logger.LogWarning(fmt::format(text, std::forward<Args>(args)...));
}

}  // namespace sweepstakes
