#pragma once

#include <array>
#include <utility>

namespace foundation {

// Knuth's subtractive generator, for orders that follow from a seed and must come out the same on every device and in every
// version of the game.
class SubtractiveRandom {
public:
    explicit SubtractiveRandom(int seed);

    // The next number, from 0 up to but not including the end.
    int Next(int end);

    template <class List>
    void Shuffle(List& items) {
        for (int count = items.Count(); count > 1; --count) std::swap(items[Next(count)], items[count - 1]);
    }

private:
    std::array<int, 56> m_table{};  // index 0 is unused
    int m_first = 0;
    int m_second = 21;
};

}  // namespace foundation
