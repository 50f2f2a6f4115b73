#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace foundation {

std::string Gzip(std::string_view bytes);
// Unpacks gzip data. None for bytes that are none, are damaged or cut off, or would unpack to more than the limit.
std::optional<std::string> Gunzip(std::string_view packed, std::size_t largestSize = 256 << 20);

}  // namespace foundation
