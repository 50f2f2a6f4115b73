#pragma once

#include <cstdint>

namespace engine {

// A source of chance. Whoever draws is handed one, so that a test can seed it and repeat a game; the same seed gives
// the same draws on every device.
class Random {
public:
    explicit Random(std::uint64_t seed) : m_state(seed) {}

    void Seed(std::uint64_t seed) { m_state = seed; }

    std::uint64_t Bits();

    // Uniform in [0, end); 0 when there is nothing to choose from.
    int Int(int end) { return Int(0, end); }
    // Uniform in [begin, end); begin when the range is empty.
    int Int(int begin, int end);

    // Uniform with both ends included.
    float Float(float low = 0, float high = 1);
    // Uniform in [0, 1).
    double Unit();

private:
    std::uint64_t m_state;
};

}  // namespace engine
