#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/ordered.h"

namespace foundation {

// Keeps loaded things by name, shared by all who need them. Each stays in the bank as long as somebody holds it.
template <class T>
class CacheBank {
public:
    // The thing of that name, from the bank or else made by the call `load(path)`, which may answer none.
    template <class LoadMethod>
    std::shared_ptr<T> Load(std::string_view path, LoadMethod&& load) {
        if (std::shared_ptr<T> present = TryGetObject(path)) return present;
        std::shared_ptr<T> loaded = load(path);
        return loaded ? CacheObject(path, std::move(loaded)) : nullptr;
    }

    // Puts a thing into the bank. One that is there already stays, and is returned.
    std::shared_ptr<T> CacheObject(std::string_view identifier, std::shared_ptr<T> object) {
        if (std::shared_ptr<T> present = TryGetObject(identifier)) return present;
        m_map.RemoveIf([](const auto& entry) { return entry.second.expired(); });
        m_map.Set(identifier, object);
        return object;
    }

    std::shared_ptr<T> TryGetObject(std::string_view identifier) const {
        const std::weak_ptr<T>* found = m_map.Find(identifier);
        return found ? found->lock() : nullptr;
    }

private:
    engine::OrderedMap<std::string, std::weak_ptr<T>> m_map;
};

}  // namespace foundation
