#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/date_time.h"

namespace foundation {

// "Sun, 06 Nov 1994 08:49:37 GMT" and the older forms of a header's date, as UTC. None for any other text.
std::optional<engine::DateTime> ParseHttpDate(std::string_view text);
std::string HttpDateText(engine::DateTime utc);

}  // namespace foundation
