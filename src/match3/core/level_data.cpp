#include "match3/core/level_data.h"

#include <charconv>

#include "match3/core/objectives.h"

namespace match3 {

namespace {

template <class T>
std::optional<T> Parse(const std::optional<std::string>& text) {
    if (!text) return std::nullopt;
    T value{};
    const char* const end = text->data() + text->size();
    const auto [stop, error] = std::from_chars(text->data(), end, value);
    return error == std::errc() && stop == end ? std::optional<T>(value) : std::nullopt;
}

}  // namespace

const engine::Value* EntityData::TryGetPropertyValue(std::string_view name) const {
    const auto last =
        std::find_if(m_properties.rbegin(), m_properties.rend(), [name](const auto& property) { return property.name == name; });
    return last == m_properties.rend() ? nullptr : &last->value;
}

bool LevelData::HasTag(std::string_view tag) const { return std::find(tags.begin(), tags.end(), tag) != tags.end(); }

std::optional<std::string> LevelData::TryGetStringParameter(std::string_view key) const {
    const std::string* value = parameters.Find(key);
    return value ? std::optional(*value) : std::nullopt;
}

std::optional<int> LevelData::TryGetIntParameter(std::string_view key) const { return Parse<int>(TryGetStringParameter(key)); }
std::optional<Number> LevelData::TryGetNumberParameter(std::string_view key) const { return Parse<Number>(TryGetStringParameter(key)); }

}  // namespace match3
