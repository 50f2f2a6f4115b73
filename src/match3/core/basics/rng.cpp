/*
 * Checks integer ranges before drawing from the engine's generator, and stretches a unit draw over
 * high-precision limits.
 */
#include "match3/core/basics/rng.h"

#include "engine/base/log.h"

namespace match3 {

int RNG::NextInt() { return NextInt(0, std::numeric_limits<int>::max()); }

int RNG::NextInt(int min, int max) {
    if (min > max) throw engine::Error("The random range is crossed: " + std::to_string(min) + " to " + std::to_string(max));
    return m_rng.Int(min, max);
}

HighPrecisionNumber RNG::NextHighPrecisionNumber(HighPrecisionNumber min, HighPrecisionNumber max) {
    // Limits 2 and 6 with a draw of 0.25 give 3.
    return min + (max - min) * NextHighPrecisionNumber();
}

}  // namespace match3
