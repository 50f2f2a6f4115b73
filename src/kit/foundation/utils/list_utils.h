#pragma once

#include <algorithm>
#include <functional>
#include <iterator>
#include <optional>
#include <ranges>
#include <utility>

#include "engine/base/list.h"
#include "engine/base/log.h"
#include "engine/base/ordered.h"
#include "engine/base/random.h"
#include "engine/base/ref.h"

namespace foundation {

// Answers what lists don't answer themselves: chance, searches, sorted lists.
class ListUtils {
public:
    template <class L>
    using MaybeItem = engine::Maybe<std::remove_reference_t<std::ranges::range_reference_t<L>>>;

    template <class L>
    static void Shuffle(L& list, engine::Random& random) {
        for (std::size_t n = list.size(); n > 1; --n) {
            using std::swap;
            swap(list[static_cast<std::size_t>(random.Int(static_cast<int>(n)))], list[n - 1]);
        }
    }

    // Mixes the list: the same order for the same seed, on every device and in every run.
    template <class L>
    static void SeededShuffle(L& list, int seed) {
        engine::Random random(static_cast<std::uint64_t>(seed));
        Shuffle(list, random);
    }

    // Any of the items, each as likely; throws when there are none.
    template <class L>
    static const auto& PickRandom(const L& options, engine::Random& random) {
        if (options.empty()) throw engine::Error("There is nothing to pick from");
        return *std::next(options.begin(), random.Int(static_cast<int>(options.size())));
    }
    // Any of the items that pass, each as likely; none when none does.
    template <class L, class Predicate>
    static MaybeItem<const L> PickRandomWithPredicate(const L& options, Predicate predicate, engine::Random& random) {
        engine::List<decltype(&*options.begin())> passing;
        for (const auto& option : options) {
            if (std::invoke(predicate, option)) passing.push_back(&option);
        }
        if (passing.empty()) return {};
        return PickRandom(passing, random);
    }

    // The first item that passes.
    template <class L, class Predicate>
    static MaybeItem<L> Find(L& list, Predicate predicate) {
        const auto found = std::ranges::find_if(list, predicate);
        if (found == list.end()) return {};
        return *found;
    }
    // The item at that index; none for one outside the list.
    template <class L>
    static MaybeItem<L> TryGetElement(L& list, int index) {
        if (index < 0 || index >= std::ssize(list)) return {};
        return *std::next(list.begin(), index);
    }
    template <class L>
    static std::optional<typename L::value_type> TryRemove(L& list, int index) {
        if (index < 0 || index >= std::ssize(list)) return std::nullopt;
        const auto place = std::next(list.begin(), index);
        std::optional removed(std::move(*place));
        list.erase(place);
        return removed;
    }

    // The first item of each key, in the order in which the keys appear.
    template <class L, class KeyOf>
    static auto DistinctBy(const L& list, KeyOf keyOf) {
        engine::OrderedSet<std::decay_t<decltype(std::invoke(keyOf, *list.begin()))>> keys;
        engine::List<typename L::value_type> distinct;
        for (const auto& item : list) {
            if (keys.Add(std::invoke(keyOf, item))) distinct.push_back(item);
        }
        return distinct;
    }

    // Adds an item to a sorted list, and tells where it went: before its equals.
    template <class L, class Less = std::less<>>
    static int InsertSorted(L& list, typename L::value_type item, Less less = {}) {
        const auto place = std::ranges::lower_bound(list, item, less);
        return static_cast<int>(list.insert(place, std::move(item)) - list.begin());
    }
    // Takes the elements out of the list, one equal item for each at most. Both are sorted.
    template <class L, class Elements>
    static void RemoveSortedElementsFromSortedList(L& sortedList, const Elements& sortedElements) {
        L rest;
        std::ranges::set_difference(sortedList, sortedElements, std::back_inserter(rest));
        sortedList = std::move(rest);
    }

    // Adds the newest entry and, when the history has become too long, drops the oldest.
    template <class L>
    static void TryAddToHistory(L& history, typename L::value_type newest, int maxHistory) {
        history.push_back(std::move(newest));
        if (std::ssize(history) > maxHistory) history.erase(history.begin());
    }
};

}  // namespace foundation
