#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace match3 {

// Reads a whole text that is one decimal number.
template <class T>
std::optional<T> ParseNumber(std::string_view text) {
    T value{};
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, value);
    return error == std::errc() && stop == end ? std::optional<T>(value) : std::nullopt;
}

}  // namespace match3
