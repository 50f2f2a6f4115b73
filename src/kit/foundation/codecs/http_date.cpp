/*
 * Converts between the date text of HTTP headers and DateTime, in whole seconds of UTC.
 */
#include "kit/foundation/codecs/http_date.h"

#include <curl/curl.h>
#include <fmt/chrono.h>

namespace foundation {

std::optional<engine::DateTime> ParseHttpDate(std::string_view text) {
    const std::time_t seconds = curl_getdate(std::string(text).c_str(), nullptr);
    // curl_getdate returns -1 for a text it can't read, so dates before 1970 are refused as well;
    // 0, the start of 1970, passes.
    if (seconds < 0 || seconds > engine::DateTime{engine::DateTime::k_lastTicks}.ToUnixSeconds()) return std::nullopt;
    return engine::DateTime::FromUnixSeconds(seconds);
}

std::string HttpDateText(engine::DateTime utc) {
    return fmt::format("{:%a, %d %b %Y %H:%M:%S} GMT", fmt::gmtime(static_cast<std::time_t>(utc.ToUnixSeconds())));
}

}  // namespace foundation
