/*
 * Keeps the values in two layers: Set writes to m_modifiedData, and Look prefers that layer to
 * m_data. PrepareForSave folds the upper layer into the lower, which is the only one that Describe
 * passes on. Removal is not layered but takes effect in both at once.
 */
#include "kit/foundation/account/buffered_dictionary.h"

#include "engine/base/date_time.h"
#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"

namespace foundation {

template <class T>
const T* BufferedDictionary<T>::Look(std::string_view key) const {
    // The pointer leads into one of the maps, so the callers copy the value before anything
    // changes there.
    const T* modified = m_modifiedData.Find(key);
    return modified ? modified : m_data.Find(key);
}

template <class T>
std::optional<T> BufferedDictionary<T>::TryGetValue(std::string_view key) const {
    const T* value = Look(key);
    return value ? std::optional(*value) : std::nullopt;
}

template <class T>
T BufferedDictionary<T>::GetValueOrDefault(std::string_view key) const {
    const T* value = Look(key);
    return value ? *value : T();
}

template <class T>
void BufferedDictionary<T>::Set(std::string_view key, T value) {
    // With 5 saved and 7 set, Look finds 7 while m_data keeps 5 until PrepareForSave.
    m_modifiedData.Set(key, value);
    // The listeners get copies: one of them may change the entry.
    ValueChangedEvent(std::string(key), value);
}

template <class T>
std::optional<T> BufferedDictionary<T>::TryRemove(std::string_view key) {
    std::optional<T> value = TryGetValue(key);
    // A copy, as the view may point into the very entry that the first Remove destroys, and the
    // second still needs the key.
    const std::string removed(key);
    m_modifiedData.Remove(removed);
    // Both layers have to lose the key, or the saved value would show again. ValueChangedEvent
    // isn't raised for a removal.
    m_data.Remove(removed);
    return value;
}

template <class T>
bool BufferedDictionary<T>::Find(const std::function<bool(const std::string&, const T&)>& predicate, engine::List<Pair>& found) const {
    const std::size_t before = found.size();
    for (const Pair& pair : m_data) {
        // A changed pair is judged by its new value alone: with 5 saved and 7 set, a predicate for
        // values below 6 doesn't find it.
        if (!m_modifiedData.Contains(pair.first) && predicate(pair.first, pair.second)) found.push_back(pair);
    }
    for (const Pair& pair : m_modifiedData) {
        if (predicate(pair.first, pair.second)) found.push_back(pair);
    }
    // The list may come with earlier results, so only growth counts.
    return found.size() > before;
}

template <class T>
void BufferedDictionary<T>::MigrateKey(std::string_view oldKey, std::string_view newKey) {
    if (Look(oldKey) && Look(newKey)) {
        LogUtils::WarningLog(
            fmt::format("BufferedDictionary - Attempting to migrate {} to {} but {} already exists!", oldKey, newKey, newKey));
    } else if (const std::optional<T> value = TryRemove(oldKey)) {
        // The moved value counts as a change: it lands in the upper layer, and ValueChangedEvent
        // is raised for the new key. Without a value under the old key nothing happens.
        Set(newKey, *value);
    }
}

template <class T>
void BufferedDictionary<T>::PrepareForSave() {
    for (Pair& pair : m_modifiedData) m_data.Set(pair.first, std::move(pair.second));
    // The strings have been moved out of these pairs, so they must not be read again.
    m_modifiedData.Clear();
}

template <class T>
void BufferedDictionary<T>::Describe(engine::Fields& f) {
    f("m_data", m_data);
}

// The methods are defined in this file, so a further T needs its own line here to link.
template class BufferedDictionary<int>;
template class BufferedDictionary<float>;
template class BufferedDictionary<std::string>;
template class BufferedDictionary<bool>;
template class BufferedDictionary<engine::DateTime>;
template class BufferedDictionary<engine::TimeSpan>;

}  // namespace foundation
