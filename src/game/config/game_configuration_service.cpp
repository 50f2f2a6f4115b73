#include "game/config/game_configuration_service.h"

namespace config {

namespace {

template <class Key, class Value>
std::optional<Value> FindFirst(const engine::List<GameConfigurationOverrideInfo>& overrides,
                               engine::OrderedMap<Key, Value> GameConfigurationOverrideInfo::* values, Key key) {
    for (const GameConfigurationOverrideInfo& info : overrides) {
        if (const Value* value = (info.*values).Find(key)) return *value;
    }
    return std::nullopt;
}

}  // namespace

void GameConfigurationService::AddOverride(GameConfigurationOverrideInfo info) {
    const auto isSame = [&](const auto& present) { return present.Name == info.Name; };
    if (std::any_of(m_activeOverrides.begin(), m_activeOverrides.end(), isSame)) return;
    const auto place = std::find_if(m_activeOverrides.begin(), m_activeOverrides.end(),
                                    [&](const auto& present) { return present.Priority < info.Priority; });
    m_activeOverrides.insert(place, std::move(info));
}

void GameConfigurationService::RemoveOverride(std::string_view name) {
    std::erase_if(m_activeOverrides, [&](const auto& present) { return present.Name == name; });
}

std::optional<std::string> GameConfigurationService::TryGetValue(GameConfigurationStringEnum key) const {
    return FindFirst(m_activeOverrides, &GameConfigurationOverrideInfo::Strings, key);
}

std::optional<int> GameConfigurationService::TryGetValue(GameConfigurationIntEnum key) const {
    return FindFirst(m_activeOverrides, &GameConfigurationOverrideInfo::Ints, key);
}

std::optional<bool> GameConfigurationService::TryGetValue(GameConfigurationBoolEnum key) const {
    return FindFirst(m_activeOverrides, &GameConfigurationOverrideInfo::Bools, key);
}

}  // namespace config
