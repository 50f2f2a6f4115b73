/*
 * Keeps the saved members in m_set and the changes in two sets beside it. Add and Remove choose
 * between these by whether m_set has the value, so no value is in both and opposite changes cancel
 * out. PrepareForSave folds them into m_set, which alone is written.
 */
#include "kit/foundation/account/buffered_set.h"

#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"

namespace foundation {

template <class T>
bool BufferedSet<T>::Contains(const T& value) const {
    return m_added.Contains(value) || (m_set.Contains(value) && !m_removed.Contains(value));
}

template <class T>
void BufferedSet<T>::Add(const T& value) {
    if (m_set.Contains(value)) {
        // Only a pending removal can hide a saved value. Remove and then Add of a saved value thus
        // leave no change behind.
        m_removed.Remove(value);
    } else {
        m_added.Add(value);
    }
}

template <class T>
void BufferedSet<T>::Remove(const T& value) {
    if (m_set.Contains(value)) {
        m_removed.Add(value);
    } else {
        m_added.Remove(value);
    }
}

template <class T>
engine::OrderedSet<T> BufferedSet<T>::GetValues() const {
    engine::OrderedSet<T> values = m_set;
    for (const T& value : m_added) values.Add(value);
    values.RemoveIf([this](const T& value) { return m_removed.Contains(value); });
    return values;
}

template <class T>
void BufferedSet<T>::MigrateKey(const T& oldValue, const T& newValue) {
    if (!Contains(oldValue)) return;
    // Also true when both values are the same; the member then stays, with a warning.
    if (Contains(newValue)) {
        LogUtils::WarningLog(
            fmt::format("BufferedDictionary - Attempting to migrate {} to {} but {} already exists!", oldValue, newValue, newValue));
        return;
    }
    Add(newValue);
    Remove(oldValue);
}

template <class T>
void BufferedSet<T>::PrepareForSave() {
    if (m_added.empty() && m_removed.empty()) return;
    // GetValues reads both change sets, so they are cleared only after it.
    m_set = GetValues();
    m_added.Clear();
    m_removed.Clear();
}

template <class T>
void BufferedSet<T>::Describe(engine::Fields& f) {
    f("m_set", m_set);
}

template class BufferedSet<std::string>;

}  // namespace foundation
