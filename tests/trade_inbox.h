#pragma once

#include <fmt/format.h>
#include <string>

#include "stand_ins/server/server.h"

// The record of a trade, as another player's game writes it: how this player's shards change.
inline std::string TradeRecord(const std::string& player, const std::string& shard, int quantity) {
    return fmt::format(R"({{"TargetPlayerId": "{}", "TradeTransactions": {{"{}": {{"Quantity": {}}}}}}})", player, shard, quantity);
}

// Puts a trade's record into the player's inbox at the backend, where his game finds it when it next looks.
inline void LeaveTrade(stand_ins::Server& server, engine::DateTime now, const std::string& player, const std::string& record,
                       const std::string& writer = "rogue") {
    server.Db().Run("INSERT INTO shared_states VALUES (?, ?, ?, ?, ?, ?, 0)",
                    {server.NewId(), player + "-trades", record, stand_ins::Array{player, writer}, now.ToText(), now.ToText()});
}
