#pragma once

#include <fmt/core.h>

#include "engine/data/data_type.h"

namespace foundation {

// A map whose keys may be of any type that data knows. It is stored as {"m_keys": […], "m_values": […]}; use a plain
// OrderedMap where the keys are texts, numbers or enumerations.
template <class K, class V>
class SerialisableDictionary : public engine::OrderedMap<K, V> {
public:
    using engine::OrderedMap<K, V>::OrderedMap;
};

}  // namespace foundation

template <class K, class V>
struct engine::DataForm<foundation::SerialisableDictionary<K, V>> {
    using Dictionary = foundation::SerialisableDictionary<K, V>;

    // Reads the map, which an error leaves empty.
    static void Read(Dictionary& target, const Value& from, DataReader& reader) {
        target.Clear();
        if (from.IsNull()) return;
        List<K> keys;
        List<V> values;
        if (const Value* stored = from.Find("m_keys")) DataForm<List<K>>::Read(keys, *stored, reader);
        if (const Value* stored = from.Find("m_values")) DataForm<List<V>>::Read(values, *stored, reader);
        if (keys.size() != values.size()) {
            reader.Fail(
                fmt::format("there are {} keys and {} values after deserialization. "
                            "Make sure that both key and value types are serializable.",
                            keys.size(), values.size()));
        }
        Dictionary read;
        for (std::size_t i = 0; i < keys.size(); ++i) {
            if (!read.TryAdd(keys[i], std::move(values[i]))) reader.Fail(fmt::format("key {} is there twice", i));
        }
        target = std::move(read);
    }

    static Value Write(const Dictionary& source, FieldStyle style) {
        Value::Array keys, values;
        for (const auto& [key, value] : source) {
            keys.push_back(DataForm<K>::Write(key, style));
            values.push_back(DataForm<V>::Write(value, style));
        }
        return Value::Object{{"m_keys", std::move(keys)}, {"m_values", std::move(values)}};
    }

    static void MapObjects(Dictionary& target, const IObjectMap& map) { DataForm<OrderedMap<K, V>>::MapObjects(target, map); }
};
