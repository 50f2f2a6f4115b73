#include "match3/core/levels/level_data.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "match3/core/basics/parse_number.h"
#include "match3/core/objectives/objectives.h"

namespace match3 {

const engine::Value* EntityData::TryGetPropertyValue(std::string_view name) const {
    const auto last =
        std::find_if(m_properties.rbegin(), m_properties.rend(), [name](const auto& property) { return property.name == name; });
    return last == m_properties.rend() ? nullptr : &last->value;
}

std::optional<int> EntityData::TryGetIntProperty(std::string_view name) const {
    const engine::Value* const value = TryGetPropertyValue(name);
    if (!value) return {};
    if (value->IsBool()) return value->AsBool();
    if (value->IsNumber()) return engine::ToInt<int>(engine::RoundHalfEven(value->AsNumber()));
    if (const auto number = value->IsText() ? ParseNumber<int>(value->AsText()) : std::nullopt) return number;
    throw engine::Error(
        fmt::format("The property \"{}\" of the {} at {} is no whole number", name, m_entityType, m_coordinates.at(0).ToText()));
}

int EntityData::PropertyOr(const EntityData* data, std::string_view name, int otherwise) {
    return data ? data->TryGetIntProperty(name).value_or(otherwise) : otherwise;
}

engine::Maybe<const DistributionSet> GridData::FindDistributionSet(std::string_view id) const {
    const auto set = std::ranges::find(distributionSets, id, &DistributionSet::id);
    return set == distributionSets.end() ? nullptr : &*set;
}

bool LevelData::HasTag(std::string_view tag) const { return std::find(tags.begin(), tags.end(), tag) != tags.end(); }

std::optional<std::string> LevelData::TryGetStringParameter(std::string_view key) const {
    const std::string* value = parameters.Find(key);
    return value ? std::optional(*value) : std::nullopt;
}

std::optional<int> LevelData::TryGetIntParameter(std::string_view key) const {
    return ParseNumber<int>(TryGetStringParameter(key).value_or(""));
}

std::optional<Number> LevelData::TryGetNumberParameter(std::string_view key) const {
    return ParseNumber<Number>(TryGetStringParameter(key).value_or(""));
}

}  // namespace match3
