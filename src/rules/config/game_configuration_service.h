#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered.h"
#include "kit/framework/arbitration/arbitrator.h"
#include "kit/framework/services/service.h"

namespace engine {
class Fields;
}

namespace config {

enum class GameConfigurationStringEnum {
    FTUECourseSuffix,
    LevelFilenameSuffix,
    GoTileBehaviourVariation,
    JailTileBehaviourVariation,
    FreeParkingTileBehaviourVariation,
    TaxTilesBehaviourVariation,
    UtilityTilesBehaviourVariation,
    FTUEVariation,
    RewardTrackExperimentVariant,
    MetaGameType,
    StarterBundleVariation,
    StarterBundleVisualsSuffix,
    TilvexConfiguration
};

enum class GameConfigurationIntEnum {
    StartingMatchGameDiversions,
    AwaitPausesBeforePropertyFlow,
    InventoryInitialQuantityOverride_Dice,
    InventoryInitialQuantityOverride_Money,
    PromoPlayIAPIndex,
    PlayOnWithAdVersion
};

enum class GameConfigurationBoolEnum {
    DoubleRollsAwardDice,
    PlayOnWithAdFeatureAvailable,
    ChainOfferEventAvailable,
    ShardSystemEnabled,
    DynamicOffersEnabled,
    SocialTransactionLogEnabled
};

enum class GameConfigurationFloatEnum {};

// Values that an experiment gives to some players.
struct GameConfigurationOverrideInfo {
    std::string Name;
    int Priority = 0;
    engine::OrderedMap<GameConfigurationStringEnum, std::string> Strings;
    engine::OrderedMap<GameConfigurationBoolEnum, bool> Bools;
    engine::OrderedMap<GameConfigurationFloatEnum, float> Floats;
    engine::OrderedMap<GameConfigurationIntEnum, int> Ints;

    void Describe(engine::Fields& f);
};

// The keys of one type. Overrides bid for them, and the highest bid gives a key its value.
template <class Key, class Value>
class ArbitratedTypeConfiguration {
public:
    void AddContestants(const engine::OrderedMap<Key, Value>& values, const std::string& name, int bid);
    void RemoveContestantsByName(const std::string& name);

    std::optional<Value> TryGetValue(Key key) const;
    Value GetValue(Key key) const { return TryGetValue(key).value_or(Value()); }
    // The keys that have a value.
    std::vector<Key> GetKeys() const;
    // All values for testers, a line for each: "MetaGameType: Collect_Houses (HousesGroup: 5)".
    std::string CreateDebugString() const;

private:
    engine::OrderedMap<Key, std::unique_ptr<framework::SortedListArbitrator<int, Value>>> m_configuration;
};

// Which variant of the game this player gets. A key has no value until an override gives it one; nothing is saved.
class GameConfigurationService : public framework::IService {
public:
    // A second override of the same name is ignored.
    void AddOverride(const GameConfigurationOverrideInfo& info);
    void RemoveOverride(const std::string& name);

    std::optional<std::string> TryGetValue(GameConfigurationStringEnum key) const { return m_strings.TryGetValue(key); }
    std::optional<int> TryGetValue(GameConfigurationIntEnum key) const { return m_ints.TryGetValue(key); }
    std::optional<bool> TryGetValue(GameConfigurationBoolEnum key) const { return m_bools.TryGetValue(key); }
    // Whether the player gets the new behaviour of something that has an old and a new one, as most tiles have.
    bool HasNewVariation(GameConfigurationStringEnum key) const { return TryGetValue(key) == "NewVariation"; }
    const auto& Strings() const { return m_strings; }
    const auto& Bools() const { return m_bools; }
    const auto& Floats() const { return m_floats; }
    const auto& Ints() const { return m_ints; }

    bool IsMetaGameTypeConfigured(std::string_view metaGameType) const;
    bool IsTestCaseCConfigured() const { return IsMetaGameTypeConfigured("Collect_Houses") || IsTestCaseDConfigured(); }
    bool IsTestCaseDConfigured() const { return IsMetaGameTypeConfigured("Property_Play_Level"); }
    bool IsMetaExperimentMigrationRequired() const { return IsTestCaseCConfigured(); }
    // Whether new players play levels before they see the board.
    bool IsMatchLevelFirstIntroConfigured() const;

    std::string CreateDebugString() const;

private:
    ArbitratedTypeConfiguration<GameConfigurationStringEnum, std::string> m_strings;
    ArbitratedTypeConfiguration<GameConfigurationBoolEnum, bool> m_bools;
    ArbitratedTypeConfiguration<GameConfigurationFloatEnum, float> m_floats;
    ArbitratedTypeConfiguration<GameConfigurationIntEnum, int> m_ints;
    engine::OrderedSet<std::string> m_activeOverrides;
};

}  // namespace config
