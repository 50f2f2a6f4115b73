#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/ordered.h"

namespace match3 {

// Enumerations whose members are single bits combine with | once they say so:
//     template <> inline constexpr bool k_isFlags<DamageScopeEnum> = true;
template <class E>
inline constexpr bool k_isFlags = false;
template <class E>
concept FlagEnum = std::is_enum_v<E> && k_isFlags<E>;

template <FlagEnum E>
constexpr E operator|(E a, E b) {
    using Bits = std::underlying_type_t<E>;
    return static_cast<E>(static_cast<Bits>(a) | static_cast<Bits>(b));
}
template <FlagEnum E>
constexpr E operator&(E a, E b) {
    using Bits = std::underlying_type_t<E>;
    return static_cast<E>(static_cast<Bits>(a) & static_cast<Bits>(b));
}
template <FlagEnum E>
constexpr E operator~(E a) {
    return static_cast<E>(~static_cast<std::underlying_type_t<E>>(a));
}
template <FlagEnum E>
constexpr E& operator|=(E& a, E b) {
    return a = a | b;
}
template <FlagEnum E>
constexpr E& operator&=(E& a, E b) {
    return a = a & b;
}
// Whether at least one of the flags asked for is set.
template <FlagEnum E>
constexpr bool HasAny(E flags, E asked) {
    return (flags & asked) != E{};
}
template <FlagEnum E>
constexpr bool HasAll(E flags, E asked) {
    return (flags & asked) == asked;
}

// Counts the zeros of 64-bit words; a zero word has 64 leading and 64 trailing ones.
class TilvexUtils {
public:
    static int CountLeadingZeros(std::uint64_t word);
    static int CountTrailingZeros(std::uint64_t word);
    static int CountBits(std::uint64_t word);
};

// A set of up to 256 numbered flags.
class FlagArray {
public:
    static constexpr int k_maxFlags = 256;

    bool GetFlag(int index) const;
    // Sets a flag; false beyond the last possible one.
    bool TrySetFlag(int index);

    // Sets the other array's flags here, or clears them, on the pages that both have; true when anything changed.
    bool Overlay(const FlagArray& other, bool subtractive);
    void Clear();

private:
    std::uint64_t m_flags0 = 0;                   // flags 0 to 63
    std::vector<std::uint64_t> m_flagsExpansion;  // 64 further flags in each word, as far as they were needed
};

// Numbers text keys in the order of their first use, so that named flags fit into a FlagArray.
class FlagTranslator {
public:
    // The number of a key; none for an unknown key that may not be added, and for one too many.
    std::optional<int> TryGetFlagIndex(std::string_view flagKey, bool addIfMissing);

private:
    static constexpr int k_flagCountWarningThreshold = 200;

    engine::OrderedMap<std::string, int> m_flagKeyToIndex;
};

}  // namespace match3
