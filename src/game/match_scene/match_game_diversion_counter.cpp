#include "game/match_scene/match_game_diversion_counter.h"

#include "game/framework/game_transition_service.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace match_scene {

MatchGameDiversionCounter::MatchGameDiversionCounter(account::GameAccountProvider& gameAccountService,
                                                     account::MatchGameManagerService& matchGameManagerService)
    : m_gameAccountService(gameAccountService), m_matches(matchGameManagerService) {
    matchGameManagerService.OnMatchResultEvent.Add(this, &MatchGameDiversionCounter::OnMatchResult);
}

void MatchGameDiversionCounter::OnMatchResult(const MatchResultData& data) {
    const auto account = m_gameAccountService.ActiveAccount();
    if (data.outcome != MatchOutcome::Won || !account || m_matches.IsTrial()) return;
    const int remaining = account->Ints().GetValueOrDefault(framework::NextSceneProvider::k_diversionsKey);
    if (remaining > 0) account->Ints().Set(framework::NextSceneProvider::k_diversionsKey, remaining - 1);
}

}  // namespace match_scene
