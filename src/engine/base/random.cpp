/*
 * Derives all draws from one 64-bit state, which each call of Bits() advances by one step.
 */
#include "engine/base/random.h"

namespace engine {

// splitmix64: every seed, 0 included, starts a good sequence.
std::uint64_t Random::Bits() {
    std::uint64_t z = m_state += 0x9e3779b97f4a7c15u;
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
    z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
    return z ^ (z >> 31);
}

int Random::Int(int begin, int end) {
    // Draws nothing, so the sequence doesn't advance.
    if (end <= begin) return begin;
    const auto range = static_cast<std::uint64_t>(static_cast<std::int64_t>(end) - begin);
    // Scales 32 bits without a division: for a range of 10, 0x80000000 gives 5.
    return static_cast<int>(begin + static_cast<std::int64_t>(((Bits() >> 32) * range) >> 32));
}

float Random::Float(float low, float high) {
    constexpr double k_last = (1u << 24) - 1;
    // Dividing by the greatest 24-bit value lets the fraction reach 1.
    return static_cast<float>(low + (static_cast<double>(high) - low) * (static_cast<double>(Bits() >> 40) / k_last));
}

double Random::Unit() { return static_cast<double>(Bits() >> 11) * 0x1.0p-53; }

}  // namespace engine
