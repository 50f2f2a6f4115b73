#pragma once

#include <fmt/core.h>
#include <optional>
#include <string>

namespace foundation {

// The values from a minimum to a maximum, both included. A minimum above the maximum makes it invalid and empty.
template <class T>
struct Range {
    T Minimum{};
    T Maximum{};

    bool IsValid() const { return Minimum <= Maximum; }
    bool ContainsValue(const T& value) const { return Minimum <= value && value <= Maximum; }
    bool ContainsRange(const Range& other) const {
        return IsValid() && other.IsValid() && ContainsValue(other.Minimum) && ContainsValue(other.Maximum);
    }
    bool IsInsideRange(const Range& other) const { return other.ContainsRange(*this); }
    std::string ToString() const { return fmt::format("[{} - {}]", Minimum, Maximum); }
};

using FloatRange = Range<float>;

struct RangeUtils {
    // The index of the first range that holds the value.
    template <class Ranges, class T>
    static std::optional<int> FindCorrectRange(const Ranges& ranges, const T& value) {
        int index = 0;
        for (const auto& range : ranges) {
            if (range.ContainsValue(value)) return index;
            ++index;
        }
        return std::nullopt;
    }
};

}  // namespace foundation
