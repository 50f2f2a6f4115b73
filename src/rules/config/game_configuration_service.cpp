#include "rules/config/game_configuration_service.h"

#include <fmt/format.h>

#include "engine/base/enum_names.h"
#include "engine/data/fields.h"

namespace config {

namespace {

// Reads and writes a map; an empty one is left out of the data.
template <class Map>
struct SparseMapForm : engine::DataForm<Map> {
    static engine::Value Write(const Map& source, engine::FieldStyle style) {
        return source.empty() ? engine::Value() : engine::DataForm<Map>::Write(source, style);
    }
};

template <class Map>
void DescribeSparse(engine::Fields& f, std::string_view name, Map& map) {
    f(name, map, engine::TypeOf<Map, SparseMapForm<Map>>(), engine::FieldStyle::OmitNull);
}

std::string DebugTextOf(bool value) { return value ? "True" : "False"; }

template <class Value>
std::string DebugTextOf(const Value& value) {
    return fmt::to_string(value);
}

}  // namespace

void GameConfigurationOverrideInfo::Describe(engine::Fields& f) {
    f("Name", Name)("Priority", Priority);
    DescribeSparse(f, "m_strings", Strings);
    DescribeSparse(f, "m_bools", Bools);
    DescribeSparse(f, "m_floats", Floats);
    DescribeSparse(f, "m_ints", Ints);
}

template <class Key, class Value>
void ArbitratedTypeConfiguration<Key, Value>::AddContestants(const engine::OrderedMap<Key, Value>& values, const std::string& name,
                                                             int bid) {
    for (const auto& [key, value] : values) {
        auto& arbitrator = m_configuration[key];
        if (!arbitrator) arbitrator = std::make_unique<framework::SortedListArbitrator<int, Value>>();
        arbitrator->AddContestant(std::make_shared<framework::ArbitrationContestant<int, Value>>(bid, value, name));
    }
}

template <class Key, class Value>
void ArbitratedTypeConfiguration<Key, Value>::RemoveContestantsByName(const std::string& name) {
    for (auto& [key, arbitrator] : m_configuration) arbitrator->RemoveContestantsByName(name);
    m_configuration.RemoveIf([](const auto& entry) { return !entry.second->CurrentWinner(); });
}

template <class Key, class Value>
std::optional<Value> ArbitratedTypeConfiguration<Key, Value>::TryGetValue(Key key) const {
    const auto* const arbitrator = m_configuration.Find(key);
    return arbitrator ? std::optional((*arbitrator)->CurrentValue()) : std::nullopt;
}

template <class Key, class Value>
std::vector<Key> ArbitratedTypeConfiguration<Key, Value>::GetKeys() const {
    std::vector<Key> keys;
    for (const auto& [key, arbitrator] : m_configuration) keys.push_back(key);
    return keys;
}

template <class Key, class Value>
std::string ArbitratedTypeConfiguration<Key, Value>::CreateDebugString() const {
    std::string text;
    for (const auto& [key, arbitrator] : m_configuration) {
        const auto& winner = *arbitrator->CurrentWinner();
        text += fmt::format("{}: {} ({}: {})\n", engine::EnumName(key), DebugTextOf(winner.Value()), winner.Name(), winner.Bid());
    }
    return text;
}

template class ArbitratedTypeConfiguration<GameConfigurationStringEnum, std::string>;
template class ArbitratedTypeConfiguration<GameConfigurationBoolEnum, bool>;
template class ArbitratedTypeConfiguration<GameConfigurationFloatEnum, float>;
template class ArbitratedTypeConfiguration<GameConfigurationIntEnum, int>;

void GameConfigurationService::AddOverride(const GameConfigurationOverrideInfo& info) {
    if (!m_activeOverrides.Add(info.Name)) return;
    m_strings.AddContestants(info.Strings, info.Name, info.Priority);
    m_bools.AddContestants(info.Bools, info.Name, info.Priority);
    m_floats.AddContestants(info.Floats, info.Name, info.Priority);
    m_ints.AddContestants(info.Ints, info.Name, info.Priority);
}

void GameConfigurationService::RemoveOverride(const std::string& name) {
    if (!m_activeOverrides.Remove(name)) return;
    m_strings.RemoveContestantsByName(name);
    m_bools.RemoveContestantsByName(name);
    m_floats.RemoveContestantsByName(name);
    m_ints.RemoveContestantsByName(name);
}

bool GameConfigurationService::IsMetaGameTypeConfigured(std::string_view metaGameType) const {
    return TryGetValue(GameConfigurationStringEnum::MetaGameType) == metaGameType;
}

bool GameConfigurationService::IsMatchLevelFirstIntroConfigured() const {
    return m_ints.GetValue(GameConfigurationIntEnum::StartingMatchGameDiversions) > 0;
}

std::string GameConfigurationService::CreateDebugString() const {
    return fmt::format("Strings\n{}\nBools\n{}\nFloats\n{}\nInts\n{}\n", m_strings.CreateDebugString(), m_bools.CreateDebugString(),
                       m_floats.CreateDebugString(), m_ints.CreateDebugString());
}

}  // namespace config
