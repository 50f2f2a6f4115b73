#pragma once

#include "rules/match_scene/levels/level_parameters.h"

namespace account {
class GameAccountService;
class MatchGameManagerService;
class PlayerLivesService;
class WinStreakService;
}  // namespace account

namespace match_scene {

// Begins a level: from now on it costs a life and the win streak, unless it is won. That is saved at once, so that ending the app saves
// nobody either. The boosts are there when it begins; the caller has taken some of them from the player's stock before.
void BeginMatch(account::MatchGameManagerService& matches, account::GameAccountService& accounts, account::PlayerLivesService& lives,
                account::WinStreakService& winStreak, MatchStartReason reason, const engine::List<account::PreGameBoostType>& boosts = {},
                const engine::List<account::PreGameBoostType>& fromStock = {});

struct MatchGameSceneServices;

// Whether the level of this scene has begun.
bool HasMatchBegun(const MatchGameSceneServices& services);
// Begins a level that no popup has begun, as when levels follow each other. False while the player has no life for it.
bool TryBeginMatchWithoutPopup(MatchGameSceneServices& services);

}  // namespace match_scene
