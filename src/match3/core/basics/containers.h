#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/base/ordered.h"
#include "match3/core/basics/base.h"

namespace match3 {

template <class List, class T>
bool Contains(const List& list, const T& item) {
    return std::find(list.begin(), list.end(), item) != list.end();
}

// A list of pointers that needs no memory of its own for the first one: most lists of the engine hold just one.
template <class T>
class OneOrMore {
public:
    bool Any() const { return Count() > 0; }
    int Count() const { return static_cast<int>(m_all.empty() ? (m_first ? 1 : 0) : m_all.size()); }
    // The first item; none when there is none.
    T First() const { return m_all.empty() ? m_first : m_all.front(); }

    T operator[](std::size_t index) const {
        if (index >= static_cast<std::size_t>(Count())) engine::ThrowOutOfRange(index, Count());
        return begin()[index];
    }

    void Add(T item) {
        if (!Any()) {
            m_first = item;
            return;
        }
        if (m_all.empty()) m_all.push_back(m_first);
        m_all.push_back(item);
    }
    bool TryAddUnique(T item) {
        if (Contains(item)) return false;
        Add(item);
        return true;
    }
    // Takes out the first equal item; false when there is none.
    bool Remove(T item) {
        const auto found = std::find(begin(), end(), item);
        if (found == end()) return false;
        if (m_all.empty()) {
            m_first = {};
        } else {
            m_all.erase(m_all.begin() + (found - begin()));
            m_first = m_all.empty() ? T{} : m_all.front();
        }
        return true;
    }
    bool Contains(T item) const { return std::find(begin(), end(), item) != end(); }
    void Clear() {
        m_all.clear();
        m_first = {};
    }

    const T* begin() const { return m_all.empty() ? &m_first : m_all.data(); }
    const T* end() const { return begin() + Count(); }

private:
    T m_first{};
    std::vector<T> m_all;  // all items, the first one too, once there was more than one
};

// A set that may insist on telling its items apart: with `validate` it refuses to add one twice or to remove a stranger.
template <class T>
class GroupHashSetBase {
public:
    explicit GroupHashSetBase(bool validate = true) : m_validate(validate) {}

    bool TryAdd(const T& entry) { return m_set.Add(entry) || !m_validate; }
    bool TryRemove(const T& entry) { return m_set.Remove(entry) || !m_validate; }
    bool Contains(const T& entry) const { return m_set.Contains(entry); }

    // The items in the order of joining.
    const engine::OrderedSet<T>& ReadOnlyCollection() const { return m_set; }

private:
    engine::OrderedSet<T> m_set;
    bool m_validate;
};

// Sorts entries into groups by a key that the derived class finds for each.
template <class T, class U>
class GroupFilterBase {
public:
    explicit GroupFilterBase(bool validate) : m_validate(validate) {}
    virtual ~GroupFilterBase() = default;

    // Files an entry, and gives the key that it was filed under; none when it belongs nowhere, or is filed already and may not move.
    std::optional<U> TryAdd(const T& entry, bool allowUpdate) {
        if (m_validate && m_entries.Contains(entry) && (!allowUpdate || !TryRemove(entry))) return std::nullopt;
        const std::optional<U> filter = TryDetermineFilter(entry);
        if (!filter) return std::nullopt;
        if (!m_filters.Contains(*filter)) m_filters.Set(*filter, CreateNewGroup());
        if (!m_filters.At(*filter).TryAdd(entry)) return std::nullopt;
        m_entries.Set(entry, *filter);
        return filter;
    }
    bool TryRemove(const T& entry) {
        const std::optional<U> filter = TryGetFilter(entry);
        if (!filter || !m_filters.Contains(*filter)) return false;
        m_entries.Remove(entry);
        return m_filters.At(*filter).TryRemove(entry);
    }
    std::optional<U> TryGetFilter(const T& entry) const {
        const U* filter = m_entries.Find(entry);
        return filter ? std::optional<U>(*filter) : std::nullopt;
    }
    // The group of a key; none while nothing was filed under it.
    const GroupHashSetBase<T>* GetGroup(const U& filter) const { return m_filters.Find(filter); }

protected:
    virtual std::optional<U> TryDetermineFilter(const T& entry) const = 0;
    virtual GroupHashSetBase<T> CreateNewGroup() const { return GroupHashSetBase<T>(m_validate); }

private:
    engine::OrderedMap<U, GroupHashSetBase<T>> m_filters;
    engine::OrderedMap<T, U> m_entries;
    bool m_validate;
};

}  // namespace match3
