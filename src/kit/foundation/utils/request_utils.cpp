/*
 * Turns request texts into a key with optional parameters and checks such parameters against typed
 * values. A text is cut at ";" into requests, at the first "?" into key and query, then at "&" and
 * "=" into names and texts. Parameters stay texts until they are compared, when the type held by
 * the value decides how its text is read.
 */
#include "kit/foundation/utils/request_utils.h"

#include <charconv>
#include <cmath>
#include <limits>

#include "engine/base/text.h"
#include "kit/foundation/log_utils.h"

namespace foundation {

namespace {

// Compared as it stands: blanks and case count here, while the other overloads trim the text
// first.
bool CompareStringToTypedObject(std::string_view text, const std::string& value) { return text == value; }

bool CompareStringToTypedObject(std::string_view text, int value) {
    const auto number = engine::ParseInt(engine::Trim(text));
    if (!number) LogUtils::ErrorLog("couldn't parse int from " + std::string(text));
    return *number == value;
}

bool CompareStringToTypedObject(std::string_view text, float value) {
    const std::string digits(engine::Trim(text));
    float number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // from_chars stops at the first character it can't read, so the end is checked too: "1.5x"
    // would otherwise pass as 1.5.
    if (error != std::errc() || end != digits.data() + digits.size()) LogUtils::ErrorLog("couldn't parse float from " + std::string(text));
    // The tolerance grows with the larger number: near 1000 it is about 0.001. The tiny floor lets
    // 0 equal 0, since the test below is a strict "less than".
    const float tolerance = std::max(1e-6f * std::max(std::abs(number), std::abs(value)), 8 * std::numeric_limits<float>::denorm_min());
    return std::abs(value - number) < tolerance;
}

bool CompareStringToTypedObject(std::string_view text, bool value) {
    const std::string word = engine::ToLower(engine::Trim(text));
    if (word != "true" && word != "false") LogUtils::ErrorLog("couldn't parse bool from " + std::string(text));
    return (word == "true") == value;
}

}  // namespace

std::vector<RequestInfo> RequestUtils::ParseAllRequestInfoFromString(std::string_view text) {
    std::vector<RequestInfo> requests;
    for (const std::string& piece : engine::Split(text, ';')) {
        if (auto request = ParseRequestInfoFromString(piece)) requests.push_back(std::move(*request));
    }
    return requests;
}

std::optional<RequestInfo> RequestUtils::ParseRequestInfoFromString(std::string_view text, bool parseQueryIntoParameters) {
    if (engine::Trim(text).empty()) return std::nullopt;
    const std::size_t mark = text.find('?');
    // Parameters stay unset here, which the dictionary comparison takes as no condition at all.
    if (mark == text.npos || mark + 1 == text.size()) return RequestInfo{std::string(text)};

    RequestInfo request{std::string(text.substr(0, mark))};
    if (parseQueryIntoParameters) request.Parameters = StringDictionaryFromQuery(text.substr(mark + 1));
    return request;
}

RequestInfo::Dictionary RequestUtils::StringDictionaryFromQuery(std::string_view query) {
    RequestInfo::Dictionary parameters;
    if (engine::Trim(query).empty()) return parameters;
    for (const std::string& part : engine::Split(query, '&')) {
        // Only the first "=" divides, so "a=b=c" gives a the text "b=c".
        const std::size_t mark = part.find('=');
        if (mark == part.npos) {
            parameters.TryAdd(part, "");
        } else if (mark == 0 || mark + 1 == part.size()) {
            LogUtils::WarningLog("malformed query part " + part);
        } else {
            parameters.TryAdd(part.substr(0, mark), part.substr(mark + 1));
        }
    }
    return parameters;
}

bool RequestUtils::CompareStringDictionaryToObjectDictionary(const std::optional<RequestInfo::Dictionary>& texts,
                                                             const engine::OrderedMap<std::string, Object>& values) {
    // Unset or empty texts match everything, and values that no text names are ignored. The walk
    // ends at the first mismatch, so later texts are not even read.
    return !texts || std::all_of(texts->begin(), texts->end(), [&](const auto& entry) {
        const Object* const value = values.Find(entry.first);
        return value && CompareStringToObject(entry.second, *value);
    });
}

bool RequestUtils::CompareStringToObject(std::string_view text, const Object& value) {
    return std::visit([&](const auto& typed) { return CompareStringToTypedObject(text, typed); }, value);
}

}  // namespace foundation
