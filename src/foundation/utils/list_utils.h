#pragma once

#include <utility>

#include "engine/base/log.h"
#include "engine/base/random.h"

namespace foundation {

// Chance in lists.
class ListUtils {
public:
    template <class L>
    static void Shuffle(L& list, engine::Random& random) {
        for (std::size_t n = list.size(); n > 1; --n) {
            using std::swap;
            swap(list[static_cast<std::size_t>(random.Int(static_cast<int>(n)))], list[n - 1]);
        }
    }

    // The same order for the same seed, on every device and in every run.
    template <class L>
    static void SeededShuffle(L& list, int seed) {
        engine::Random random(static_cast<std::uint64_t>(seed));
        Shuffle(list, random);
    }

    // Throws when there is nothing to pick from.
    template <class L>
    static const auto& PickRandom(const L& options, engine::Random& random) {
        if (options.empty()) throw engine::Error("There is nothing to pick from");
        return *std::next(options.begin(), random.Int(static_cast<int>(options.size())));
    }
};

}  // namespace foundation
