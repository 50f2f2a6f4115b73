/*
 * Prepends the prefix and passes on to LogUtils, whose caller tag therefore names these methods,
 * not their callers.
 */
#include "kit/foundation/prefixed_logger.h"

#include "kit/foundation/log_utils.h"

namespace foundation {

void PrefixedLogger::LogWarning(std::string_view message) { LogUtils::WarningLog(fmt::format("{}: {}", m_prefix, message)); }

void PrefixedLogger::LogError(std::string_view message) { LogUtils::ErrorLog(fmt::format("{}: {}", m_prefix, message)); }

}  // namespace foundation
