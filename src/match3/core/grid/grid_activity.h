#pragma once

#include "match3/core/basics/flags.h"

namespace match3 {

// How busy the board was in a frame. Only positive activity keeps it from settling.
enum class GridActivityLevelEnum { None, Neutral, Positive };

// What kept the board busy.
enum class GridActivityFlags : std::uint64_t { None = 0, Flow = 1, Swap = 2, Match = 4, ExecutiveMatch = 8, Special = 16, Boost = 32 };
template <>
inline constexpr bool k_isFlags<GridActivityFlags> = true;

}  // namespace match3
