#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/date_time.h"

namespace foundation {

// Reads the date of a header, "Sun, 06 Nov 1994 08:49:37 GMT" or one of the older forms, as UTC. None for any other text.
std::optional<engine::DateTime> ParseHttpDate(std::string_view text);
std::string HttpDateText(engine::DateTime utc);

}  // namespace foundation
