#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>

#include "engine/base/log.h"

namespace engine {

// Makes a whole number by dropping the fraction. What does not fit becomes the nearest end of the range, not-a-number becomes 0.
template <std::integral Int = int>
constexpr Int ToInt(double value) {
    using Limits = std::numeric_limits<Int>;
    if (value != value) return 0;
    if (value <= static_cast<double>(Limits::min())) return Limits::min();
    if (value >= static_cast<double>(Limits::max())) return Limits::max();
    return static_cast<Int>(value);
}

// A number that is too large, or too small, for an int becomes the nearest end of its range instead of running over.
constexpr int Saturated(std::int64_t value) {
    return static_cast<int>(std::clamp<std::int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

constexpr int SaturatedSum(std::int64_t a, std::int64_t b) { return Saturated(a + b); }

// Rounds to the nearest whole number, halves to the even one.
inline double RoundHalfEven(double value) { return value - std::remainder(value, 1.0); }

// Divides by a number that comes from data: 0 is an error instead of a crash.
template <std::integral Int>
constexpr Int Divide(Int value, Int by) {
    if (by == 0) throw Error("Division by zero");
    if constexpr (std::signed_integral<Int>) {
        if (by == -1) return value == std::numeric_limits<Int>::min() ? value : static_cast<Int>(-value);
    }
    return static_cast<Int>(value / by);
}

}  // namespace engine
