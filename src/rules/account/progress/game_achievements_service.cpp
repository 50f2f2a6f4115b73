#include "rules/account/progress/game_achievements_service.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace account {

namespace {

const engine::Registered<GameAchievementServiceSettingsSO> s_gameAchievementServiceSettings;

}  // namespace

void LevelCompleteAchievement::Describe(engine::Fields& f) { f("Id", Id)("Level", Level); }

void BoardUnlockAchievement::Describe(engine::Fields& f) { f("Id", Id)("Board", Board); }

void GameAchievementServiceSettingsSO::Describe(engine::Fields& f) {
    f("LevelCompleteAchievements", LevelCompleteAchievements)("BoardUnlockAchievements", BoardUnlockAchievements);
}

GameAchievementsService::GameAchievementsService(analytics::IAchievementsService& achievementsService,
                                                 std::shared_ptr<const GameAchievementServiceSettingsSO> settings,
                                                 MatchGameManagerService& matchGameManagerService, GameAccountProvider& gameAccountService)
    : m_achievementsService(achievementsService),
      m_gameAchievementServiceSettings(std::move(settings)),
      m_gameAccountService(gameAccountService) {
    matchGameManagerService.OnMatchResultEvent.Add(this, &GameAchievementsService::OnMatchResult);
    m_gameAccountService.ActiveGameAccountChanged.Add(this, &GameAchievementsService::OnActiveGameAccountChanged);
    if (const auto account = m_gameAccountService.ActiveAccount()) OnActiveGameAccountChanged(*account);
}

engine::Task<> GameAchievementsService::Initialise() {
    co_await m_achievementsService.Initialise();
    m_isInitialised = true;
    if (const auto account = m_gameAccountService.ActiveAccount()) AwardAchievementsForGameAccountProgress(*account);
}

void GameAchievementsService::OnActiveGameAccountChanged(GameAccount& account) {
    account.Board().OnBoardIndexChangedEvent.Add(this, &GameAchievementsService::OnBoardIndexChanged);
    AwardAchievementsForGameAccountProgress(account);
}

void GameAchievementsService::AwardAchievementsForGameAccountProgress(GameAccount& account) {
    if (!m_isInitialised) return;
    const int levelIndex = account.MatchGameProgress().GetLevelIndex();
    for (const LevelCompleteAchievement& achievement : m_gameAchievementServiceSettings->LevelCompleteAchievements) {
        if (achievement.Level <= levelIndex) m_achievementsService.Unlock(achievement.Id);
    }
    const int boardNumber = account.Board().GetBoardIndex() + 1;
    for (const BoardUnlockAchievement& achievement : m_gameAchievementServiceSettings->BoardUnlockAchievements) {
        if (achievement.Board <= boardNumber) m_achievementsService.Unlock(achievement.Id);
    }
}

void GameAchievementsService::OnMatchResult(const match_scene::MatchResultData& data) {
    if (data.outcome != match_scene::MatchOutcome::Won) return;
    const int levelIndex = m_gameAccountService.Account().MatchGameProgress().GetLevelIndex();
    for (const LevelCompleteAchievement& achievement : m_gameAchievementServiceSettings->LevelCompleteAchievements) {
        if (achievement.Level == levelIndex) m_achievementsService.Unlock(achievement.Id);
    }
}

void GameAchievementsService::OnBoardIndexChanged(int boardIndex) {
    for (const BoardUnlockAchievement& achievement : m_gameAchievementServiceSettings->BoardUnlockAchievements) {
        if (achievement.Board == boardIndex + 1) m_achievementsService.Unlock(achievement.Id);
    }
}

}  // namespace account
