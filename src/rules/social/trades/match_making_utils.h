#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/list.h"
#include "services/multiplayer/filter_parameters.h"

namespace account {
class GameAccountShardsSystem;
enum class InventoryTypeEnum;
}  // namespace account
namespace engine {
class Random;
}
namespace multiplayer {
struct RegisterOpponentRequestData;
}

namespace social {

// A matchmaking record holds the player's level in its first number, and then how many they have of each shard that can be traded.
struct MatchMakingUtils {
    using ParamName = multiplayer::ParamName;

    // The reward ids of the shards that can be traded, in the order of their parameters. Their value is 1.
    static const engine::List<std::string>& ShardInventoryItemTypesList();
    // The reward ids of the shards from which the opponents' offers are drawn. The other shards are counted in seconds of endless
    // lives or boosts.
    static engine::List<std::string> OfferedItemTypes();

    static void PopulateShardInventoryAmounts(multiplayer::RegisterOpponentRequestData& data,
                                              const account::GameAccountShardsSystem& shardAccount);
    // Gives a record plenty of each shard, for testers.
    static void PopulateShardInventoryWithTempAmounts(multiplayer::RegisterOpponentRequestData& data, engine::Random& random);
    // The number that stands for a shard; an error for any but the parameters of shards.
    static int& GetIntParamFromParamEnum(multiplayer::RegisterOpponentRequestData& data, ParamName paramName);

    // The parameter that counts a type. One that is traded both plain and timed has the parameter of the plain one.
    static std::optional<ParamName> TryGetParamNameFromInventoryType(account::InventoryTypeEnum inventoryType);
    static std::optional<ParamName> TryGetParamNameFromInventoryType(std::string_view inventoryTypeString);
};

}  // namespace social
