#include "rules/social/trades/game_matchmaking_service.h"

#include "engine/data/fields.h"
#include "rules/account/game_account.h"
#include "rules/social/trades/match_making_utils.h"
#include "services/backend/core/player_life.h"

namespace social {

static std::optional<BrisaProfile> TryReadProfileOf(const multiplayer::MatchmakingGetOpponentResult& opponent) {
    if (opponent.profileData.IsNull()) return std::nullopt;
    try {
        return opponent.ProfileToObject<BrisaProfile>();
    } catch (const engine::DataError&) {
        return std::nullopt;
    }
}

GameMatchmakingService::GameMatchmakingService(multiplayer::MatchmakingService& matchmakingService,
                                               account::GameAccountProvider& gameAccountService,
                                               std::shared_ptr<const MatchmakingSettings> settings, backend::PlayerLife& player)
    : m_matchmakingService(matchmakingService), m_gameAccountService(gameAccountService), m_settings(std::move(settings)) {
    player.Bind(this, &GameMatchmakingService::ForgetPlayer);
}

engine::Task<std::optional<std::string>> GameMatchmakingService::TryRegister() {
    multiplayer::RegisterOpponentRequestData data{.group = m_settings->GroupId};
    data.intParams[multiplayer::ParamName::intParam01] = GetLevelIndex();
    MatchMakingUtils::PopulateShardInventoryAmounts(data, m_gameAccountService.Account().ShardsSystem());
    return m_matchmakingService.TryRegister(std::move(data));
}

engine::Task<multiplayer::MatchmakingGetOpponentResults> GameMatchmakingService::FindOpponents(multiplayer::FilterParameters filterParams) {
    const auto results = co_await m_matchmakingService.TryGetOpponents(m_settings->GroupId, m_settings->GroupSize, std::move(filterParams));
    if (results.success) m_opponents.clear();
    for (const auto& opponent : results.opponents) m_opponents.Add({opponent.id, opponent.playerId, TryReadProfileOf(opponent)});
    co_return results;
}

engine::Task<> GameMatchmakingService::UpdateOpponent(std::string playerId, multiplayer::ParamName paramName,
                                                      multiplayer::UpdateOperation updateOperation, int value) {
    const auto opponent = std::ranges::find(m_opponents, playerId, &GameMatchmakingGetOpponentResult::PlayerId);
    if (opponent != m_opponents.end()) co_await m_matchmakingService.TryUpdate(opponent->Id, paramName, updateOperation, value);
}

int GameMatchmakingService::GetLevelIndex() const { return m_gameAccountService.Account().MatchGameProgress().GetLevelIndex(); }

}  // namespace social
