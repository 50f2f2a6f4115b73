#pragma once

#include <string>
#include <string_view>

#include "engine/base/ordered.h"

namespace backend {

// Percent-encoding as the backend has it: unlike the usual one it spares "!'()*" and doesn't spare "-_.".
class UrlEncoder {
public:
    static std::string UrlEncode(std::string_view text);
    // Decodes a text up to a percent sign that lacks its two digits.
    static std::string UrlDecode(std::string_view text);

    // Writes the text's UTF-16 bytes, low one first, in capital digits.
    static std::string ToHexString(std::string_view text);
    static std::string FromHexString(std::string_view hex);
};

// The query of an address, without its "?". Only the values are encoded.
class HttpQueryStringCollection {
public:
    HttpQueryStringCollection& Set(std::string_view name, std::string value);
    std::string ToString() const;

private:
    engine::OrderedMap<std::string, std::string> m_values;
};

}  // namespace backend
