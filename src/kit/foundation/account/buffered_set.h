#pragma once

#include <string>

#include "engine/base/ordered.h"
#include "kit/foundation/account/buffered_container.h"

namespace engine {
class Fields;
}

namespace foundation {

// Values that a player has or hasn't. Changes since the last save are seen at once, but written only after
// PrepareForSave. T is std::string.
template <class T>
class BufferedSet : public IBufferedContainer {
public:
    bool Contains(const T& value) const;
    void Add(const T& value);
    void Remove(const T& value);
    engine::OrderedSet<T> GetValues() const;
    // Replaces a member by another, unless both are members.
    void MigrateKey(const T& oldValue, const T& newValue);

    void PrepareForSave() override;
    void Describe(engine::Fields& f);

private:
    engine::OrderedSet<T> m_set;
    engine::OrderedSet<T> m_added;    // to be added to m_set, which has none of them yet
    engine::OrderedSet<T> m_removed;  // to be removed from m_set, which still has all of them
};

// The set that holds the account's tags.
template <class T>
class AccountBufferedSet : public BufferedSet<T> {
public:
    void Set(const T& key, bool isMember) { isMember ? this->Add(key) : this->Remove(key); }
};

}  // namespace foundation
