#include "rules/social/trades/game_shared_state_service.h"

#include "engine/data/fields.h"

namespace social {

void TradeTransactionData::Describe(engine::Fields& f) { f("Quantity", Quantity); }

void GameSharedStateData::Describe(engine::Fields& f) { f("TargetPlayerId", TargetPlayerId)("TradeTransactions", TradeTransactions); }

engine::Task<multiplayer::SharedStateCreateResult> GameSharedStateService::TryCreate(const std::string& channel,
                                                                                     engine::List<std::string> playerIds,
                                                                                     GameSharedStateData sharedStateData) {
    return m_sharedStateService.TryCreate(channel + m_settings->ChannelSuffix, std::move(playerIds), std::move(sharedStateData));
}

engine::Task<bool> GameSharedStateService::TryUpdate(std::string stateId, GameSharedStateData sharedStateData) {
    return m_sharedStateService.TryUpdate(std::move(stateId), std::move(sharedStateData));
}

engine::Task<TradeRecords> GameSharedStateService::TryGetList(const std::string& channel) {
    return m_sharedStateService.TryGetList<GameSharedStateData>(channel + m_settings->ChannelSuffix, /*force*/ false, /*deleted*/ false);
}

engine::Task<TradeRecords> GameSharedStateService::TryGetCurrentList(const std::string& channel) {
    return m_sharedStateService.TryGetList<GameSharedStateData>(channel + m_settings->ChannelSuffix, /*force*/ true, /*deleted*/ false);
}

engine::Task<TradeRecords> GameSharedStateService::TryGetHistory(const std::string& channel) {
    return m_sharedStateService.TryGetList<GameSharedStateData>(channel + m_settings->ChannelSuffix, /*force*/ true, /*deleted*/ true);
}

}  // namespace social
