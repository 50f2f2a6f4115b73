/*
 * Copies letters, digits and spared characters, and writes each other byte as a percent sign and
 * two hex digits.
 */
#include "engine/base/percent_encoding.h"

#include <fmt/format.h>

namespace engine {

std::string PercentEncode(std::string_view text, std::string_view spared) {
    const auto isSpared = [spared](char c) {
        return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || spared.find(c) != spared.npos;
    };
    std::string encoded;
    for (const char c : text) {
        if (isSpared(c)) {
            encoded += c;
        } else {
            // The cast keeps bytes from 0x80 up positive: 0xC3 becomes "%C3".
            fmt::format_to(std::back_inserter(encoded), "%{:02X}", static_cast<unsigned char>(c));
        }
    }
    return encoded;
}

}  // namespace engine
