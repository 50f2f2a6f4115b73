#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/ordered.h"
#include "kit/foundation/account/buffered_container.h"

namespace engine {
class Fields;
}

namespace foundation {

// A player's values of one type by their keys. Changes since the last save lie over the saved values; reading sees them
// at once, the account's JSON only after PrepareForSave. T is int, float, std::string, bool, DateTime or TimeSpan.
template <class T>
class BufferedDictionary : public IBufferedContainer {
public:
    using Pair = std::pair<std::string, T>;

    // Raised after every Set, whether or not the value is a new one.
    engine::Listeners<const std::string&, const T&> ValueChangedEvent;

    std::optional<T> TryGetValue(std::string_view key) const;
    T GetValueOrDefault(std::string_view key) const;
    void Set(std::string_view key, T value);
    // Removes a value, for good and at once, and answers it; none when there was none.
    std::optional<T> TryRemove(std::string_view key);
    // Adds all pairs that the predicate accepts to the list; false when there are none.
    bool Find(const std::function<bool(const std::string& key, const T& value)>& predicate, engine::List<Pair>& found) const;
    // Gives a value another key, unless both keys have one.
    void MigrateKey(std::string_view oldKey, std::string_view newKey);

    void PrepareForSave() override;
    void Describe(engine::Fields& f);

private:
    const T* Look(std::string_view key) const;

    engine::OrderedMap<std::string, T> m_data;
    engine::OrderedMap<std::string, T> m_modifiedData;
};

}  // namespace foundation
