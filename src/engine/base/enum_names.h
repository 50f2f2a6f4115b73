#pragma once

#include <array>
#include <charconv>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/text.h"

namespace engine {

// Enumerations know their names: members with values from -1 to 62 and single flags are found by themselves.
namespace detail {

constexpr int k_firstEnumValue = -1;
constexpr int k_enumValues = 64;
constexpr int k_flagValues = 24;  // single flags from 1 << 6 on; k_enumValues covers the lower ones

// The compiler's text ends "V = Colour::Red]" for a member and "V = (Colour)9]" for any other value.
template <auto V>
constexpr std::string_view NameOfValue() {
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_suffix(1);
    const auto begin = text.rfind("V = ") + 4;
    text.remove_prefix(begin);
    const bool isCast = text.front() == '(' && !text.starts_with("(anonymous namespace)");
    if (isCast || text.front() == '-' || (text.front() >= '0' && text.front() <= '9')) return {};
    const auto scope = text.rfind("::");
    return scope == text.npos ? text : text.substr(scope + 2);
}

constexpr std::int64_t EnumCandidate(int place) {
    return place < k_enumValues ? place + k_firstEnumValue : std::int64_t{1} << (place - k_enumValues + 6);
}

template <class E, int... Places>
constexpr auto NamesOf(std::integer_sequence<int, Places...>) {
    return std::array{NameOfValue<static_cast<E>(EnumCandidate(Places))>()...};
}

template <class E>
    requires std::is_enum_v<E>
inline constexpr auto k_names = NamesOf<E>(std::make_integer_sequence<int, k_enumValues + (sizeof(E) > 1 ? k_flagValues : 0)>());

}  // namespace detail

// The member's name; a value without one as its number.
template <class E>
std::string EnumName(E value) {
    const auto number = static_cast<std::int64_t>(value);
    for (std::size_t place = 0; place < detail::k_names<E>.size(); ++place) {
        if (detail::EnumCandidate(static_cast<int>(place)) == number && !detail::k_names<E>[place].empty()) {
            return std::string(detail::k_names<E>[place]);
        }
    }
    return std::to_string(number);
}

// All members, by ascending value.
template <class E>
const std::vector<E>& EnumValues() {
    static const std::vector<E> values = [] {
        std::vector<E> found;
        for (std::size_t place = 0; place < detail::k_names<E>.size(); ++place) {
            if (!detail::k_names<E>[place].empty()) found.push_back(static_cast<E>(detail::EnumCandidate(static_cast<int>(place))));
        }
        return found;
    }();
    return values;
}

// The member of that name, in the exact case or, when asked to ignore it, in any; or of that number. None for anything else.
template <class E>
std::optional<E> ParseEnum(std::string_view text, bool ignoreCase = false) {
    for (std::size_t place = 0; place < detail::k_names<E>.size(); ++place) {
        const std::string_view name = detail::k_names<E>[place];
        if (!name.empty() && (name == text || (ignoreCase && IsSameIgnoringCase(name, text)))) {
            return static_cast<E>(detail::EnumCandidate(static_cast<int>(place)));
        }
    }
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || text.empty()) return std::nullopt;
    return static_cast<E>(number);
}

// An enumeration whose members stand in data under texts of their own says so beside its definition:
//
//     constexpr auto WireTexts(Document) {
//         return std::to_array<engine::WireText<Document>>({{Document::Terms, "terms-of-use"}, {Document::Rules, "RULES"}});
//     }
template <class E>
struct WireText {
    E value;
    std::string_view text;
};

template <class E>
concept HasWireTexts = requires(E value) { WireTexts(value); };

// The text by which a member stands in data: its own one, else its name.
template <class E>
std::string WireTextOf(E value) {
    if constexpr (HasWireTexts<E>) {
        for (const WireText<E>& entry : WireTexts(value)) {
            if (entry.value == value) return std::string(entry.text);
        }
    }
    return EnumName(value);
}

// The member of that text or name, in any case, or of that number.
template <class E>
std::optional<E> ParseWireText(std::string_view text) {
    if constexpr (HasWireTexts<E>) {
        for (const WireText<E>& entry : WireTexts(E{})) {
            if (IsSameIgnoringCase(entry.text, text)) return entry.value;
        }
    }
    return ParseEnum<E>(text, true);
}

}  // namespace engine
