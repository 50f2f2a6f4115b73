#pragma once

#include <algorithm>

namespace foundation {

// Merges and compares maps.
class DictionaryUtils {
public:
    // The entries of all maps in one; of equal keys the last map's value holds.
    template <class Map, class... Others>
    static Map MergeLeft(Map merged, const Others&... others) {
        const auto add = [&merged](const auto& other) {
            for (const auto& [key, value] : other) merged.Set(key, value);
        };
        (add(others), ...);
        return merged;
    }

    // Whether both hold equal values under the same keys, in whatever order.
    template <class Map>
    static bool CompareDictionaryContent(const Map& first, const Map& second) {
        return first.size() == second.size() && std::ranges::all_of(first, [&second](const auto& entry) {
                   const auto* other = second.Find(entry.first);
                   return other && *other == entry.second;
               });
    }
};

}  // namespace foundation
