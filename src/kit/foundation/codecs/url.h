#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"

namespace foundation {

// An absolute address of any scheme, in its parts. They are still percent-encoded.
struct Url {
    std::string scheme;  // in small letters
    std::string host;
    std::optional<int> port;  // only where the address states one
    std::string path;         // at least "/"
    std::string query;        // without the "?"
    std::string fragment;     // without the "#"

    // Takes an address apart; none for a text that is no such address.
    static std::optional<Url> Parse(std::string_view text);

    // Whether the address names this very machine.
    bool IsLoopback() const { return host == "127.0.0.1" || host == "localhost" || host == "[::1]"; }
};

// Encodes a text for an address. Letters, digits and "-._~" stay as they are.
std::string PercentEncode(std::string_view text);
// Encodes a text as one segment of a path, whatever it holds: it can add no segments and, being "..", take none away.
std::string PathSegment(std::string_view text);
// Undoes the encoding; a "%" without two hexadecimal digits stays.
std::string PercentDecode(std::string_view text);

// The part of an address behind "?", decoded: "a=1&b=x%20y"; "+" is a blank. A name without "=" has the empty value, a repeated one its
// last.
using Query = engine::OrderedMap<std::string, std::string>;
Query ParseQuery(std::string_view text);
std::string QueryText(const Query& query);

}  // namespace foundation
