#pragma once

#include "engine/base/random.h"
#include "match3/core/basics/numbers.h"

namespace match3 {

// The session's own source of chance: autoplay and idle animations draw from it. What the board itself decides by
// chance comes from the match's general source.
class RNG {
public:
    explicit RNG(int seed) : m_rng(static_cast<std::uint32_t>(seed)) {}

    // A number from 0 to below the largest int.
    int NextInt();
    // A number in [min, max); min when both are equal, an error when they are crossed.
    int NextInt(int min, int max);

    // A number in [0, 1), or between the limits given.
    HighPrecisionNumber NextHighPrecisionNumber() { return m_rng.Unit(); }
    HighPrecisionNumber NextHighPrecisionNumber(HighPrecisionNumber min, HighPrecisionNumber max);

    // A number in [0, 1], rounded to the shorter type, so 1 itself can occur.
    Number NextNumber() { return static_cast<Number>(m_rng.Unit()); }
    Number NextNumber(Number min, Number max) { return min + (max - min) * NextNumber(); }

private:
    engine::Random m_rng;
};

}  // namespace match3
