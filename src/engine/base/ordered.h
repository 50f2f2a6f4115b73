/*
 * Provides a map and a set that keep their entries in a vector, in the order of insertion, and
 * share one index to find a key's place in it. The containers change the vector first and tell the
 * index afterwards, and the index goes by the new size to choose between walking and hashing.
 * Adding or removing may move entries, so no pointer, reference or iterator into a container
 * should be kept across such a change.
 */
#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/log.h"

namespace engine {

namespace detail {

// Lets a text be found by a string_view without making a string.
struct TextHash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

template <class K>
constexpr bool k_isText = std::is_same_v<K, std::string>;
template <class K>
using KeyHash = std::conditional_t<k_isText<K>, TextHash, std::hash<K>>;
// Text is looked up by view, so the caller needs no string; other keys go by reference.
template <class K>
using KeyView = std::conditional_t<k_isText<K>, std::string_view, const K&>;

// The keys' places in an insertion-ordered container. Few keys are found by walking them.
template <class K>
class OrderIndex {
public:
    // Up to 12 entries are walked and m_places stays empty; the 13th fills it.
    static constexpr std::size_t k_walked = 12;
    static constexpr std::size_t k_none = static_cast<std::size_t>(-1);

    // Answers the place in the vector, or k_none. `keyOf` takes the key out of an entry, which
    // lets the map and the set share this code.
    template <class Entries, class KeyOf>
    std::size_t Find(const Entries& entries, KeyView<K> key, KeyOf keyOf) const {
        if (entries.size() > k_walked) {
            const auto found = m_places.find(key);
            return found == m_places.end() ? k_none : found->second;
        }
        for (std::size_t i = 0; i < entries.size(); ++i) {
            if (keyOf(entries[i]) == key) return i;
        }
        return k_none;
    }

    // Expects the new entry at the back already. With the 13th entry all 13 are indexed at once,
    // as none of the first 12 was recorded; from the 14th on only the last one is added.
    template <class Entries, class KeyOf>
    void Added(const Entries& entries, KeyOf keyOf) {
        if (entries.size() == k_walked + 1) {
            Rebuild(entries, keyOf);
        } else if (entries.size() > k_walked) {
            m_places.emplace(keyOf(entries.back()), entries.size() - 1);
        }
    }

    // Expects the entry to be erased already. The entries behind it have moved down by one, so
    // their places are written again: removing place 5 of 20 leaves 19, and places 5 to 18 are
    // renewed. Removing near the front therefore costs more than at the back.
    template <class Entries, class KeyOf>
    void Removed(const Entries& entries, const K& key, std::size_t place, KeyOf keyOf) {
        if (entries.size() <= k_walked) {
            // Back to walking: the places are no longer read, and Added() makes them anew if the
            // container grows again.
            m_places.clear();
            return;
        }
        m_places.erase(key);
        for (std::size_t i = place; i < entries.size(); ++i) m_places[keyOf(entries[i])] = i;
    }

    // For changes that may move many entries: one new index instead of a correction for each
    // removed entry.
    template <class Entries, class KeyOf>
    void Rebuild(const Entries& entries, KeyOf keyOf) {
        m_places.clear();
        if (entries.size() <= k_walked) return;
        for (std::size_t i = 0; i < entries.size(); ++i) m_places.emplace(keyOf(entries[i]), i);
    }

private:
    // Holds its own copies of the keys. std::equal_to<> together with TextHash lets find() take a
    // string_view.
    std::unordered_map<K, std::size_t, KeyHash<K>, std::equal_to<>> m_places;
};

}  // namespace detail

// A map that is walked in the order in which keys were first added.
template <class K, class V>
class OrderedMap {
public:
    using Entry = std::pair<K, V>;
    using key_type = K;
    using mapped_type = V;
    using value_type = Entry;
    using const_iterator = typename std::vector<Entry>::const_iterator;

    OrderedMap() = default;
    // A key given twice keeps its first place but takes the last value: {a, 1}, {b, 2}, {a, 3}
    // becomes a = 3, b = 2.
    OrderedMap(std::initializer_list<Entry> entries) {
        for (const Entry& entry : entries) Set(entry.first, entry.second);
    }

    // Values may be changed through these iterators, but keys must not: the index would still know
    // the old one.
    auto begin() { return m_entries.begin(); }
    auto end() { return m_entries.end(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }
    std::size_t size() const { return m_entries.size(); }
    bool empty() const { return m_entries.empty(); }
    int Count() const { return static_cast<int>(size()); }
    bool Contains(detail::KeyView<K> key) const { return Place(key) != k_none; }

    // The value of a key; none when the key is absent.
    V* Find(detail::KeyView<K> key) {
        const std::size_t place = Place(key);
        return place == k_none ? nullptr : &m_entries[place].second;
    }
    // The cast only shares the lookup, which changes nothing.
    const V* Find(detail::KeyView<K> key) const { return const_cast<OrderedMap*>(this)->Find(key); }

    // The value of a key; throws when the key is absent.
    V& At(detail::KeyView<K> key) {
        V* value = Find(key);
        if (!value) throw Error("The map has no such key");
        return *value;
    }
    const V& At(detail::KeyView<K> key) const { return const_cast<OrderedMap*>(this)->At(key); }

    // The value of a key; adds a default one when the key is absent.
    V& operator[](detail::KeyView<K> key) {
        if (V* value = Find(key)) return *value;
        // Makes the key the map's own, as a text arrives as a view of the caller's characters.
        m_entries.emplace_back(K(key), V());
        m_index.Added(m_entries, KeyOf);
        return m_entries.back().second;
    }

    // Sets the value of a key. An existing key keeps its place.
    void Set(detail::KeyView<K> key, V value) { (*this)[key] = std::move(value); }

    // Adds a value; changes nothing and answers false when the key exists.
    bool TryAdd(detail::KeyView<K> key, V value) {
        if (Contains(key)) return false;
        Set(key, std::move(value));
        return true;
    }

    bool Remove(detail::KeyView<K> key) {
        const std::size_t place = Place(key);
        if (place == k_none) return false;
        // The index needs the key after the erase. `key` may refer to this very entry, so it isn't
        // read from here on.
        const K removed = std::move(m_entries[place].first);
        m_entries.erase(m_entries.begin() + static_cast<std::ptrdiff_t>(place));
        m_index.Removed(m_entries, removed, place, KeyOf);
        return true;
    }

    // `test` gets the whole entry, key and value, and answers true for what is to go; the rest
    // keep their order.
    template <class Test>
    void RemoveIf(Test test) {
        std::erase_if(m_entries, test);
        m_index.Rebuild(m_entries, KeyOf);
    }

    void Clear() {
        m_entries.clear();
        m_index.Rebuild(m_entries, KeyOf);
    }

    // Order counts: the same keys and values added in another order compare as unequal.
    bool operator==(const OrderedMap& other) const { return m_entries == other.m_entries; }

private:
    static constexpr std::size_t k_none = detail::OrderIndex<K>::k_none;

    static const K& KeyOf(const Entry& entry) { return entry.first; }
    std::size_t Place(detail::KeyView<K> key) const { return m_index.Find(m_entries, key, KeyOf); }

    std::vector<Entry> m_entries;
    detail::OrderIndex<K> m_index;
};

// A set that is walked in the order in which its items were first added.
template <class T>
class OrderedSet {
public:
    using value_type = T;

    OrderedSet() = default;
    OrderedSet(std::initializer_list<T> items) {
        for (const T& item : items) Add(item);
    }

    // Items can only be read, since each is its own key and a change would leave the index wrong.
    auto begin() const { return m_items.begin(); }
    auto end() const { return m_items.end(); }
    std::size_t size() const { return m_items.size(); }
    bool empty() const { return m_items.empty(); }
    int Count() const { return static_cast<int>(size()); }
    bool Contains(detail::KeyView<T> item) const { return Place(item) != k_none; }

    const T& operator[](std::size_t index) const {
        // A negative number turned into std::size_t becomes huge, so it throws here too.
        if (index >= m_items.size()) throw Error("Index is out of range");
        return m_items[index];
    }

    // Adds an item; false when it is in already, and then it keeps its place.
    bool Add(detail::KeyView<T> item) {
        if (Contains(item)) return false;
        m_items.push_back(T(item));
        m_index.Added(m_items, KeyOf);
        return true;
    }

    bool Remove(detail::KeyView<T> item) {
        const std::size_t place = Place(item);
        if (place == k_none) return false;
        // Kept for the index, as `item` may refer to the one that is erased.
        const T removed = std::move(m_items[place]);
        m_items.erase(m_items.begin() + static_cast<std::ptrdiff_t>(place));
        m_index.Removed(m_items, removed, place, KeyOf);
        return true;
    }

    template <class Test>
    void RemoveIf(Test test) {
        std::erase_if(m_items, test);
        m_index.Rebuild(m_items, KeyOf);
    }

    void Clear() {
        m_items.clear();
        m_index.Rebuild(m_items, KeyOf);
    }

    // As in the map, order counts: {a, b} isn't equal to {b, a}.
    bool operator==(const OrderedSet& other) const { return m_items == other.m_items; }

private:
    static constexpr std::size_t k_none = detail::OrderIndex<T>::k_none;

    static const T& KeyOf(const T& item) { return item; }
    std::size_t Place(detail::KeyView<T> item) const { return m_index.Find(m_items, item, KeyOf); }

    std::vector<T> m_items;
    detail::OrderIndex<T> m_index;
};

}  // namespace engine
