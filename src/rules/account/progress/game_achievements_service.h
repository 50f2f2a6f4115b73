#pragma once

#include "engine/assets/asset.h"
#include "rules/account/game_account.h"
#include "rules/config/game_feature_registry_service.h"
#include "services/analytics/achievements_service.h"

namespace match_scene {
struct MatchResultData;
}

namespace account {

class MatchGameManagerService;

struct LevelCompleteAchievement {
    std::string Id;
    int Level = 0;

    void Describe(engine::Fields& f);
};

struct BoardUnlockAchievement {
    std::string Id;
    int Board = 0;  // the first board is 1

    void Describe(engine::Fields& f);
};

class GameAchievementServiceSettingsSO : public engine::Asset {
public:
    engine::List<LevelCompleteAchievement> LevelCompleteAchievements;
    engine::List<BoardUnlockAchievement> BoardUnlockAchievements;

    void Describe(engine::Fields& f) override;
};

// Tells the platform which of its achievements the player has earned: for winning a level, for coming to a board.
class GameAchievementsService : public engine::Living, public framework::IService, public config::IGameFeature {
public:
    GameAchievementsService(analytics::IAchievementsService& achievementsService,
                            std::shared_ptr<const GameAchievementServiceSettingsSO> settings,
                            MatchGameManagerService& matchGameManagerService, GameAccountProvider& gameAccountService);

    // Connects to the platform and tells it of all achievements that were earned earlier.
    engine::Task<> Initialise();

private:
    void AwardAchievementsForGameAccountProgress(GameAccount& account);
    void OnActiveGameAccountChanged(GameAccount& account);
    void OnMatchResult(const match_scene::MatchResultData& data);
    void OnBoardIndexChanged(int boardIndex);

    analytics::IAchievementsService& m_achievementsService;
    const std::shared_ptr<const GameAchievementServiceSettingsSO> m_gameAchievementServiceSettings;
    GameAccountProvider& m_gameAccountService;
    bool m_isInitialised = false;
};

}  // namespace account
