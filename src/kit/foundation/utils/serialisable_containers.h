#pragma once

#include <string>

#include "engine/data/fields.h"

// Small containers for settings and templates. A date stands in them as an engine::DateTime, a map as an OrderedMap or a
// SerialisableDictionary.
namespace foundation {

template <class K, class V>
struct SerialisablePair {
    K Key{};
    V Value{};

    void Describe(engine::Fields& f) { f("Key", Key)("Value", Value); }
};

class SerialiseableStringHashSet {
public:
    // False when it is in already.
    bool Add(std::string_view text) { return m_hashSet.Add(text); }
    bool Contains(std::string_view text) const { return m_hashSet.Contains(text); }

    void Describe(engine::Fields& f) { f("keys", m_hashSet); }

private:
    engine::OrderedSet<std::string> m_hashSet;
};

}  // namespace foundation
