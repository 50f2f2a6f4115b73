#pragma once

#include "kit/framework/services/service.h"
#include "rules/social/trades/matchmaking_settings.h"
#include "services/multiplayer/shared_state_service.h"

namespace social {

struct TradeTransactionData {
    int Quantity = 0;  // of shards that the record's target gets; below 0 they give them

    void Describe(engine::Fields& f);
    bool operator==(const TradeTransactionData&) const = default;
};

// What trades have left for one player to take in. Another player's game has written it.
struct GameSharedStateData {
    using Transactions = engine::OrderedMap<std::string, TradeTransactionData>;  // by reward id

    std::string TargetPlayerId;
    Transactions TradeTransactions;

    void Describe(engine::Fields& f);
    bool operator==(const GameSharedStateData&) const = default;
};

using TradeRecord = multiplayer::SharedStateListEntry<GameSharedStateData>;
using TradeRecords = multiplayer::SharedStateGetListResult<GameSharedStateData>;

// Each player's inbox of trades. A channel is named by the player's id.
class GameSharedStateService : public framework::IService {
public:
    GameSharedStateService(multiplayer::SharedStateService& sharedStateService, std::shared_ptr<const MatchmakingSettings> settings)
        : m_sharedStateService(sharedStateService), m_settings(std::move(settings)) {}

    engine::Task<multiplayer::SharedStateCreateResult> TryCreate(const std::string& channel, engine::List<std::string> playerIds,
                                                                 GameSharedStateData sharedStateData);
    engine::Task<bool> TryUpdate(std::string stateId, GameSharedStateData sharedStateData);
    // TryGetList reads an inbox from memory for a while, TryGetCurrentList as the backend has it now, and TryGetHistory reads the
    // deleted records.
    engine::Task<TradeRecords> TryGetList(const std::string& channel);
    engine::Task<TradeRecords> TryGetCurrentList(const std::string& channel);
    engine::Task<TradeRecords> TryGetHistory(const std::string& channel);
    engine::Task<bool> TryDelete(std::string stateId) { return m_sharedStateService.TryDelete(std::move(stateId)); }

private:
    multiplayer::SharedStateService& m_sharedStateService;
    const std::shared_ptr<const MatchmakingSettings> m_settings;
};

}  // namespace social
