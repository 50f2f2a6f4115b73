#pragma once

#include <fmt/core.h>
#include <optional>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/data/fields.h"
#include "kit/foundation/log_utils.h"

namespace foundation {

// An asset that finds values by keys. Its data lists the values with their keys or, where each value has a key of its own, such as
// a picture's name, without them.
template <class Key, class Value>
class BaseAtlasObject : public engine::Asset {
public:
    std::optional<Value> TryGet(const Key& key) const {
        const Value* found = m_dictionary.Find(key);
        return found ? std::optional(*found) : std::nullopt;
    }
    // The value of a key; a missing one is logged.
    std::optional<Value> Get(const Key& key) const {
        std::optional<Value> found = TryGet(key);
        if (!found) LogUtils::WarningLog(fmt::format("Missing atlas key: {}", key));
        return found;
    }

    void Describe(engine::Fields& f) override { f("Atlas", m_atlas)("Dictionary", m_dictionary); }
    void OnLoaded() override {
        if (!m_dictionary.empty()) return;
        for (const Value& value : m_atlas) {
            if (!m_dictionary.TryAdd(GetKey(value), value))
                throw engine::DataError(fmt::format("the key {} is there twice", GetKey(value)));
        }
    }

protected:
    virtual Key GetKey(const Value& value) const = 0;

private:
    engine::List<Value> m_atlas;
    engine::OrderedMap<Key, Value> m_dictionary;
};

}  // namespace foundation
