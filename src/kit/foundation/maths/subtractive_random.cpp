/*
 * Produces a repeatable sequence from a seed: the constructor fills and stirs a table of 55
 * numbers, and Next subtracts one entry from another and writes the result back. Each call changes
 * the table, so results depend on the number and order of calls.
 */
#include "kit/foundation/maths/subtractive_random.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace foundation {

static constexpr int k_subtractiveModulus = std::numeric_limits<int>::max();

// The difference, kept within the generator's modulus; an overflow wraps round as 32-bit integers do.
static int SubtractModulo(int a, int b) {
    const auto difference = static_cast<int>(static_cast<unsigned>(a) - static_cast<unsigned>(b));
    return difference < 0 ? difference + k_subtractiveModulus : difference;
}

SubtractiveRandom::SubtractiveRandom(int seed) {
    // The smallest int has no positive counterpart, so std::abs cannot take it.
    int before = 161803398 - (seed == std::numeric_limits<int>::min() ? k_subtractiveModulus : std::abs(seed));
    int next = 1;
    m_table[55] = before;
    for (int i = 1; i < 55; ++i) {
        // 21 and 55 share no factor, so the slots 21, 42, 8 and so on reach each of 1 to 54 once.
        m_table[21 * i % 55] = next;
        before = std::exchange(next, SubtractModulo(before, next));
    }
    for (int round = 0; round < 4; ++round) {
        for (int i = 1; i <= 55; ++i) m_table[i] = SubtractModulo(m_table[i], m_table[1 + (i + 30) % 55]);
    }
}

int SubtractiveRandom::Next(int end) {
    m_first = m_first % 55 + 1;
    m_second = m_second % 55 + 1;
    // Staying below the modulus keeps the quotient under 1, and so the result under a positive
    // `end`.
    const int value = std::min(SubtractModulo(m_table[m_first], m_table[m_second]), k_subtractiveModulus - 1);
    m_table[m_first] = value;
    return static_cast<int>(static_cast<double>(value) / k_subtractiveModulus * end);
}

}  // namespace foundation
