#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "kit/framework/services/service.h"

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

// Values that an experiment gives to some players.
struct GameConfigurationOverrideInfo {
    std::string Name;
    int Priority = 0;
    engine::OrderedMap<GameConfigurationStringEnum, std::string> Strings;
    engine::OrderedMap<GameConfigurationIntEnum, int> Ints;
    engine::OrderedMap<GameConfigurationBoolEnum, bool> Bools;
};

// Which variant of the game this player gets. A key has no value until an override gives it one; the override of the highest
// priority counts.
class GameConfigurationService : public framework::IService {
public:
    // A second one of the same name is ignored.
    void AddOverride(GameConfigurationOverrideInfo info);
    void RemoveOverride(std::string_view name);

    std::optional<std::string> TryGetValue(GameConfigurationStringEnum key) const;
    std::optional<int> TryGetValue(GameConfigurationIntEnum key) const;
    std::optional<bool> TryGetValue(GameConfigurationBoolEnum key) const;

private:
    engine::List<GameConfigurationOverrideInfo> m_activeOverrides;  // the highest priority first
};

}  // namespace config
