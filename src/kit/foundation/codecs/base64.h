#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace foundation {

std::string ToBase64(std::string_view bytes);
// The bytes of a Base64 text, whose white space is skipped. None for a text that is no Base64.
std::optional<std::string> FromBase64(std::string_view text);

// Base64 for addresses and tokens: "-" and "_" in place of "+" and "/", and no padding.
std::string ToBase64Url(std::string_view bytes);
std::optional<std::string> FromBase64Url(std::string_view text);

}  // namespace foundation
