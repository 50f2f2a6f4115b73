#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/base/ordered.h"

namespace foundation {

// Names something and what it must be like: "Tile?index=3&owned=true".
struct RequestInfo {
    using Dictionary = engine::OrderedMap<std::string, std::string>;

    std::string Key;
    std::optional<Dictionary> Parameters;
};

struct RequestUtils {
    using Object = std::variant<std::string, int, float, bool>;

    // Reads several requests, with ";" between them.
    static std::vector<RequestInfo> ParseAllRequestInfoFromString(std::string_view text);
    // Reads one request; none for a blank text.
    static std::optional<RequestInfo> ParseRequestInfoFromString(std::string_view text, bool parseQueryIntoParameters = true);
    // Reads the part behind "?". A piece with nothing before or behind its "=" is skipped with a warning. Of a name that comes twice the
    // first value counts.
    static RequestInfo::Dictionary StringDictionaryFromQuery(std::string_view query);

    // Whether the values match the texts: for each text there must be a value of the same name that CompareStringToObject finds
    // equal.
    static bool CompareStringDictionaryToObjectDictionary(const std::optional<RequestInfo::Dictionary>& texts,
                                                          const engine::OrderedMap<std::string, Object>& values);
    // Whether the text means this value. A text that can't be read as the value's type is an error.
    static bool CompareStringToObject(std::string_view text, const Object& value);
};

}  // namespace foundation
