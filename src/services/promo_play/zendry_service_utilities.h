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
    // Every request tells the app's version and its store.
    static void AddBuildDataHeaders(backend::HttpRequestBuilder& request, const foundation::BuildData& build);
    // With those headers and the usual time-out.
    static backend::HttpRequestBuilder RequestTo(std::string_view url, const foundation::BuildData& build);

    // The signature is the server's to check.
    static std::optional<engine::Value> TryGetClaimsFromToken(std::string_view token);
    static std::optional<engine::Value> TryGetFieldFromToken(std::string_view token, std::string_view key);
    // Empty for a claim that is no text.
    static std::optional<std::string> TryGetTextFromToken(std::string_view token, std::string_view key);
    static std::optional<std::string> TryGetTnvAidFromToken(std::string_view token) { return TryGetTextFromToken(token, "tnv-aid"); }
    static std::optional<std::string> TryGetPamAidFromToken(std::string_view token) { return TryGetTextFromToken(token, "pam-aid"); }
    static std::optional<std::string> TryGetAccountIdFromToken(std::string_view token);
    // Whom the account signed in with: the name of a ZendryIdentityProvider.
    static std::optional<std::string> TryGetAccountIdentityProviderFromToken(std::string_view token);

    // "P1Y2M10DT2H30M" by its letters, with 'm' for minutes. Zeros are left out.
    static std::optional<engine::OrderedMap<char, int>> TryDecomposeISO8601String(std::string_view text);
    // Years and months are the calendar's: a month before 31 March is the last of February.
    static std::optional<engine::DateTime> TrySubtractISO8601DurationFromDateTime(std::string_view duration, engine::DateTime time);
};

}  // namespace promo_play
