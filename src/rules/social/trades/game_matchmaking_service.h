#pragma once

#include "kit/framework/services/service.h"
#include "rules/account/game_account_provider.h"
#include "rules/social/brisa_profile.h"
#include "rules/social/trades/matchmaking_settings.h"
#include "services/multiplayer/matchmaking_service.h"

namespace backend {
class PlayerLife;
}

namespace social {

struct GameMatchmakingGetOpponentResult {
    std::string Id;  // the id of the opponent's matchmaking record
    std::string PlayerId;
    std::optional<BrisaProfile> Profile;
};

// Tells others the player's level and shards, and keeps those whom the last search has found.
class GameMatchmakingService : public engine::Living, public framework::IService {
public:
    GameMatchmakingService(multiplayer::MatchmakingService& matchmakingService, account::GameAccountProvider& gameAccountService,
                           std::shared_ptr<const MatchmakingSettings> settings, backend::PlayerLife& player);

    // Registers the player, and gives the id of his record.
    engine::Task<std::optional<std::string>> TryRegister();
    // A search that fails leaves the opponents as they were.
    engine::Task<multiplayer::MatchmakingGetOpponentResults> FindOpponents(multiplayer::FilterParameters filterParams);
    const engine::List<GameMatchmakingGetOpponentResult>& Opponents() const { return m_opponents; }
    // Changes one of the opponents that were found.
    engine::Task<> UpdateOpponent(std::string playerId, multiplayer::ParamName paramName, multiplayer::UpdateOperation updateOperation,
                                  int value);
    int GetLevelIndex() const;

private:
    void ForgetPlayer() { m_opponents.clear(); }

    multiplayer::MatchmakingService& m_matchmakingService;
    account::GameAccountProvider& m_gameAccountService;
    const std::shared_ptr<const MatchmakingSettings> m_settings;
    engine::List<GameMatchmakingGetOpponentResult> m_opponents;
};

}  // namespace social
