#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The parts of a text between the separators, empty ones too; there is always one.
inline std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1)) parts.emplace_back(text.substr(0, end));
    parts.emplace_back(text);
    return parts;
}

template <class Texts>
std::string Join(const Texts& texts, std::string_view separator) {
    std::string joined;
    bool isFirst = true;
    for (const auto& text : texts) {
        if (!isFirst) joined += separator;
        joined += text;
        isFirst = false;
    }
    return joined;
}

// The next three functions know the letters A to Z only, whatever the device's language.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool IsSameIgnoringCase(std::string_view a, std::string_view b);

// The text without the blanks, tabs and line ends at both ends.
std::string_view Trim(std::string_view text);

// The number that a text holds; none unless the whole text is one decimal number.
inline std::optional<int> ParseInt(std::string_view text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

}  // namespace engine
