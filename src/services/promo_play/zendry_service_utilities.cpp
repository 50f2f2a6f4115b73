/*
 * Holds the stateless helpers that the partner's clients build on: the start of a request, the
 * reading of token claims, and arithmetic with ISO 8601 durations. The claim readers are layered,
 * from the decoded payload to one field, then to its text, then to the account id, and a none from
 * a lower layer passes up through them. The durations go through two steps: the text is taken
 * apart into units, then each unit is subtracted in turn.
 */
#include "services/promo_play/zendry_service_utilities.h"

#include <algorithm>
#include <chrono>

#include "engine/base/enum_names.h"
#include "engine/base/text.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/codecs/base64.h"
#include "services/backend/transport/http_request.h"
#include "services/promo_play/try_deserialise.h"

namespace promo_play {

// Counts in months since year 0, so that borrowing from the year needs no special case: for 31
// March 2023 less one month, 2023 * 12 + 3 - 1 - 1 = 24277, which gives year 2023, remainder 1 and
// so February. The day is then cut from 31 to 28, and the time of day is added back.
static engine::DateTime MonthsBefore(engine::DateTime time, std::int64_t months) {
    const engine::CalendarDate date = time.Calendar();
    // The clamp keeps the result between January of year 1 and December of year 9999. It works on
    // 64 bits and comes before the cast, so a huge count can't overflow the int.
    const int target = static_cast<int>(std::clamp<std::int64_t>(date.year * 12 + date.month - 1 - months, 12, 9999 * 12 + 11));
    const int year = target / 12, month = target % 12 + 1;
    const int lastDay = static_cast<unsigned>((std::chrono::year(year) / month / std::chrono::last).day());
    return engine::DateTime::Utc(year, month, std::min(date.day, lastDay)) + (time - time.Date());
}

static engine::DateTime PartBefore(engine::DateTime time, char unit, int count) {
    switch (unit) {
        // Widened before the multiplication, as twelve times a large count doesn't fit an int.
        case 'Y': return MonthsBefore(time, std::int64_t{count} * 12);
        case 'M': return MonthsBefore(time, count);
        case 'W': return time - engine::TimeSpan::Days(count * 7.0);
        case 'D': return time - engine::TimeSpan::Days(count);
        case 'H': return time - engine::TimeSpan::Hours(count);
        case 'm': return time - engine::TimeSpan::Minutes(count);
        // Of the letters that TryDecomposeISO8601String lets through, 'S' alone is left for this
        // case.
        default: return time - engine::TimeSpan::Seconds(count);
    }
}

void ZendryServiceUtilities::AddBuildDataHeaders(backend::HttpRequestBuilder& request, const foundation::BuildData& build) {
    request.AddHeader("x-app-version", build.ApplicationVersion()).AddHeader("x-system", engine::EnumName(build.StoreVendor()));
}

// The caller still has to choose the method, and to add the body and the authorisation where the
// call needs them.
backend::HttpRequestBuilder ZendryServiceUtilities::RequestTo(std::string_view url, const foundation::BuildData& build) {
    backend::HttpRequestBuilder request;
    AddBuildDataHeaders(request.WithUrl(url).WithTimeoutSeconds(backend::HttpRequest::k_defaultHttpRequestTimeout), build);
    return request;
}

std::optional<engine::Value> ZendryServiceUtilities::TryGetClaimsFromToken(std::string_view token) {
    const std::vector<std::string> parts = engine::Split(token, '.');
    // A signed token has three parts with dots between them, and the middle one holds the claims
    // as base64url text.
    const std::optional<std::string> payload = parts.size() == 3 ? foundation::FromBase64Url(parts[1]) : std::nullopt;
    return payload ? TryDeserialise<engine::Value>(*payload) : std::nullopt;
}

std::optional<engine::Value> ZendryServiceUtilities::TryGetFieldFromToken(std::string_view token, std::string_view key) {
    const std::optional<engine::Value> claims = TryGetClaimsFromToken(token);
    const engine::Value* const claim = claims ? claims->Find(key) : nullptr;
    // The pointer leads into the local claims, so the value is copied out before they go.
    return claim ? std::optional(*claim) : std::nullopt;
}

std::optional<std::string> ZendryServiceUtilities::TryGetTextFromToken(std::string_view token, std::string_view key) {
    const std::optional<engine::Value> claim = TryGetFieldFromToken(token, key);
    if (!claim) return std::nullopt;
    // Empty text means that the claim is there but isn't text; none means that there is no such
    // claim, or no readable token.
    return claim->IsText() ? claim->AsText() : std::string();
}

std::optional<std::string> ZendryServiceUtilities::TryGetAccountIdFromToken(std::string_view token) {
    // The pam-aid claim is read only when the token has no tnv-aid claim.
    const std::optional<std::string> id = TryGetTnvAidFromToken(token);
    return id ? id : TryGetPamAidFromToken(token);
}

std::optional<std::string> ZendryServiceUtilities::TryGetAccountIdentityProviderFromToken(std::string_view token) {
    const std::optional<engine::Value> identities = TryGetFieldFromToken(token, "tnv-identities");
    if (!identities || !identities->IsArray() || identities->AsArray().empty()) return std::nullopt;
    const engine::Value& first = identities->AsArray().front();
    // Text is returned as it is, because WriteJson would put quotes around it.
    return first.IsText() ? first.AsText() : engine::WriteJson(first);
}

std::optional<engine::OrderedMap<char, int>> ZendryServiceUtilities::TryDecomposeISO8601String(std::string_view text) {
    if (!text.starts_with('P')) return std::nullopt;
    engine::OrderedMap<char, int> parts;
    std::string number;
    bool inTime = false;
    for (const char c : text.substr(1)) {
        if ((c >= '0' && c <= '9') || c == '-') {
            number += c;
            continue;
        }
        if (c == 'T') {
            if (std::exchange(inTime, true)) return std::nullopt;
        } else {
            // 'M' means months before the 'T' and minutes after it, so minutes get a key of their
            // own: "P5M" gives M = 5 and "PT5M" gives m = 5.
            const char key = inTime && c == 'M' ? 'm' : c;
            // A letter on the wrong side of the 'T', or a unit that is in the map already, spoils
            // the whole text. So does a decimal point, as in "PT1.5S".
            if (std::string_view(inTime ? "HMS" : "YMWD").find(c) == std::string_view::npos || parts.Contains(key)) return std::nullopt;
            if (const int count = engine::ParseInt(number).value_or(0)) parts.Set(key, count);
        }
        number.clear();
    }
    return parts;
}

std::optional<engine::DateTime> ZendryServiceUtilities::TrySubtractISO8601DurationFromDateTime(std::string_view duration,
                                                                                               engine::DateTime time) {
    const auto parts = TryDecomposeISO8601String(duration);
    if (!parts) return std::nullopt;
    // Each unit is taken from the result of the one before, and the order can matter: from 31
    // March 2023, a month and then a day lead to 27 February, a day and then a month to 28
    // February. A negative count moves the time forward.
    for (const auto& [unit, count] : *parts) time = PartBefore(time, unit, count);
    return time;
}

}  // namespace promo_play
