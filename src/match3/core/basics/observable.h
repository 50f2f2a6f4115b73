#pragma once

#include <optional>
#include <string>

#include "match3/core/basics/base.h"
#include "match3/core/basics/containers.h"

namespace match3 {

// A value that tells its listeners whenever it is written, also when it stays the same.
template <class T>
class Observable {
public:
    Observable() = default;
    explicit Observable(T value) : m_value(std::move(value)) {}

    const T& Value() const { return m_value; }
    void SetValue(T value) {
        m_value = std::move(value);
        ValueChanged.Raise(m_value);
    }
    bool IsEqual(const T& value) const { return m_value == value; }

    Listeners<T> ValueChanged;

private:
    T m_value{};
};

using ObservableBool = Observable<bool>;
using ObservableInt = Observable<int>;
using ObservableFloat = Observable<float>;
using ObservableString = Observable<std::optional<std::string>>;

// A list of pointers that tells when it starts or stops holding anything.
template <class T>
class ObservableList {
public:
    explicit ObservableList(bool unique) : m_unique(unique) {}

    const OneOrMore<T>& Items() const { return m_list; }

    // Adds an item; false for one that is in already, where the list holds each only once.
    bool Add(T item) {
        if (m_unique && m_list.Contains(item)) return false;
        m_list.Add(item);
        if (m_list.Count() == 1) Any.SetValue(true);
        return true;
    }
    bool Remove(T item) {
        if (!m_list.Remove(item)) return false;
        if (!m_list.Any()) Any.SetValue(false);
        return true;
    }
    void Clear() {
        if (!m_list.Any()) return;
        m_list.Clear();
        Any.SetValue(false);
    }

    ObservableBool Any;

private:
    OneOrMore<T> m_list;
    bool m_unique;
};

}  // namespace match3
