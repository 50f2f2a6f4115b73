#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

namespace engine {

// A source of chance. Whoever draws is handed one, so that a test can seed it and repeat a game; the same seed gives
// the same draws on every device.
class Random {
public:
    explicit Random(std::uint64_t seed) : m_state(seed) {}

    void Seed(std::uint64_t seed) { m_state = seed; }

    std::uint64_t Bits();

    // A whole number in [0, end), each as likely; 0 when there is nothing to choose from.
    int Int(int end) { return Int(0, end); }
    // A whole number in [begin, end), each as likely; `begin` when the range is empty.
    int Int(int begin, int end);

    // A number between the two, both included.
    float Float(float low = 0, float high = 1);
    // A number in [0, 1).
    double Unit();

    // Chooses one item of a list that isn't empty; taking removes it.
    template <class List>
    auto& Choose(List& from) {
        return from[static_cast<std::size_t>(Int(static_cast<int>(from.size())))];
    }
    template <class List>
    auto Take(List& from) {
        const auto chosen = from.begin() + Int(static_cast<int>(from.size()));
        auto taken = std::move(*chosen);
        from.erase(chosen);
        return taken;
    }

private:
    std::uint64_t m_state;
};

}  // namespace engine
