#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"
#include "engine/data/value.h"

namespace backend {
class HttpRequestBuilder;
}

namespace foundation {
class BuildData;
}

namespace promo_play {

// What all of the partner's clients share. Whatever is malformed reads as none.
struct ZendryServiceUtilities {
    // Adds the app's version and its store, which every request tells.
    static void AddBuildDataHeaders(backend::HttpRequestBuilder& request, const foundation::BuildData& build);
    // A request with the headers that every request has, and the usual time-out.
    static backend::HttpRequestBuilder RequestTo(std::string_view url, const foundation::BuildData& build);

    // The claims of a token, all or one of them. The signature isn't checked: that is up to the server.
    static std::optional<engine::Value> TryGetClaimsFromToken(std::string_view token);
    static std::optional<engine::Value> TryGetFieldFromToken(std::string_view token, std::string_view key);
    // One claim of a token; empty for one that is no text.
    static std::optional<std::string> TryGetTextFromToken(std::string_view token, std::string_view key);
    static std::optional<std::string> TryGetTnvAidFromToken(std::string_view token) { return TryGetTextFromToken(token, "tnv-aid"); }
    static std::optional<std::string> TryGetPamAidFromToken(std::string_view token) { return TryGetTextFromToken(token, "pam-aid"); }
    static std::optional<std::string> TryGetAccountIdFromToken(std::string_view token);
    // The name of the ZendryIdentityProvider with which the account signed in.
    static std::optional<std::string> TryGetAccountIdentityProviderFromToken(std::string_view token);

    // Takes a duration such as "P1Y2M10DT2H30M" apart by its letters, with 'm' for minutes. Zeros are left out.
    static std::optional<engine::OrderedMap<char, int>> TryDecomposeISO8601String(std::string_view text);
    // Years and months are the calendar's: a month before 31 March is the last of February.
    static std::optional<engine::DateTime> TrySubtractISO8601DurationFromDateTime(std::string_view duration, engine::DateTime time);
};

}  // namespace promo_play
