#include "game/match_scene/match_start.h"

#include "game/match_scene/levels/level_parameter_providers.h"
#include "game/match_scene/match_game_scene_services.h"
#include "rules/account/game_account_service.h"
#include "rules/account/lives/player_lives_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/progress/win_streak_service.h"

namespace match_scene {

// A level that a tester tries out; he keeps his lives and his streak for his own.
static bool IsTriedOut(const account::MatchGameManagerService& matches) {
    return dynamic_cast<const DebugLevelParameterProvider*>(matches.CurrentLevelParameterProvider().Get()) != nullptr;
}

void BeginMatch(account::MatchGameManagerService& matches, account::GameAccountService& accounts, account::PlayerLivesService& lives,
                account::WinStreakService& winStreak, MatchStartReason reason, const engine::List<account::PreGameBoostType>& boosts,
                const engine::List<account::PreGameBoostType>& fromStock) {
    matches.CurrentLevelParameterProvider()->SetActivePreGameBoosts(boosts, fromStock);
    if (!IsTriedOut(matches)) {
        lives.SetLifeDeductionPromise(false);
        winStreak.SetWinStreakResetPromise(false);
    }
    matches.OnMatchStart(reason);
    accounts.RequestSaveOnActiveAccount(true, false);
}

bool TryBeginMatchWithoutPopup(MatchGameSceneServices& s) {
    if (s.playerLivesService->IsLifeDeductionPromised() || IsTriedOut(*s.matchGameManagerService)) return true;
    if (!s.playerLivesService->LivesRemaining()) return false;
    BeginMatch(*s.matchGameManagerService, *s.accountService, *s.playerLivesService, *s.winStreakService, MatchStartReason::Default);
    return true;
}

}  // namespace match_scene
