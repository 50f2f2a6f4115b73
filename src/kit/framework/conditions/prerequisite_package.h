#pragma once

#include <any>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/ordered.h"

namespace framework {

// A value that is read anew each time a condition is tested. Subclasses say what it can be read as: a number, a flag or both.
class ILiveValue {
public:
    virtual ~ILiveValue() = default;
    virtual std::optional<int> ToInt() const { return std::nullopt; }
    virtual std::optional<bool> ToBool() const { return std::nullopt; }
};

// What conditions are tested against: named values such as "GameAccount", "UtcNow" or "MatchGameLevel". Numbers, flags and
// enumerations convert into each other and texts into numbers; everything else is found as the type it was put in. A live
// value goes in as a `std::shared_ptr<const ILiveValue>`.
class PrerequisitePackage {
public:
    PrerequisitePackage() = default;
    PrerequisitePackage(const PrerequisitePackage&) = default;
    PrerequisitePackage& operator=(const PrerequisitePackage&) = default;
    virtual ~PrerequisitePackage() = default;

    template <class T>
    void Set(std::string_view key, T value) {
        if constexpr (std::is_enum_v<T>) {
            m_values.Set(key, static_cast<std::int64_t>(value));
        } else if constexpr (std::is_integral_v<T>) {
            m_values.Set(key, static_cast<std::int64_t>(value));
        } else if constexpr (std::is_floating_point_v<T>) {
            m_values.Set(key, static_cast<double>(value));
        } else if constexpr (std::is_convertible_v<T, std::string>) {
            m_values.Set(key, std::string(std::move(value)));
        } else {
            m_values.Set(key, std::move(value));
        }
    }

    void Clear() { m_values.Clear(); }

    // The value of a key; none when the key is absent. A value that does not convert is an error.
    std::optional<int> GetInt(std::string_view key) const;
    std::optional<bool> GetBool(std::string_view key) const;
    std::optional<std::string> GetText(std::string_view key) const;
    template <class T>
        requires std::is_enum_v<T>
    std::optional<T> GetEnum(std::string_view key) const {
        const auto number = GetInt(key);
        return number ? std::optional(static_cast<T>(*number)) : std::nullopt;
    }

    // An object or a date; none also when it is of another type.
    template <class T>
    std::optional<T> Get(std::string_view key) const {
        const std::any* value = m_values.Find(key);
        const T* found = value ? std::any_cast<T>(value) : nullptr;
        return found ? std::optional(*found) : std::nullopt;
    }

private:
    engine::OrderedMap<std::string, std::any> m_values;
};

}  // namespace framework
