#pragma once

#include <array>

#include "kit/foundation/account/account_service.h"
#include "rules/match_scene/levels/level_parameters.h"

namespace account {
class GameAccount;
class IEndOfContentStageProvider;
class MatchGameRewardsLevelVariantSO;
class MatchGameRewardsProviderService;
using GameAccountProvider = foundation::AccountService<GameAccount>;
}  // namespace account

namespace match_scene {

class LevelLibrary;

// How hard each level of the main progression is: the first 30 are regular, then ten steps repeat.
class MainDifficulty {
public:
    static constexpr int k_difficultySequenceStartLevel = 31;
    static constexpr std::array<LevelDifficultyEnum, 10> k_difficultySequence = {
        LevelDifficultyEnum::Relief,  LevelDifficultyEnum::Regular,  LevelDifficultyEnum::Regular, LevelDifficultyEnum::Regular,
        LevelDifficultyEnum::Hard,    LevelDifficultyEnum::Relief,   LevelDifficultyEnum::Regular, LevelDifficultyEnum::Regular,
        LevelDifficultyEnum::Regular, LevelDifficultyEnum::SuperHard};

    static LevelDifficultyEnum Of(int levelIndex);
};

// The player's own progression; after the last level the library begins again.
class MainLevelParameterProvider : public ILevelParameterProvider {
public:
    MainLevelParameterProvider(account::GameAccountProvider& gameAccountService, const LevelLibrary& levelLibrary,
                               const account::MatchGameRewardsProviderService& matchGameRewardsProviderService)
        : m_gameAccountService(gameAccountService),
          m_levelLibrary(levelLibrary),
          m_matchGameRewardsProviderService(matchGameRewardsProviderService) {}

    LevelParameters GetLevelParameters() const override;
    std::optional<int> TryFindNextLevelIndexWithDifficultyType(LevelDifficultyEnum targetDifficulty) const override;

private:
    int LevelIndex() const;

    account::GameAccountProvider& m_gameAccountService;
    const LevelLibrary& m_levelLibrary;
    const account::MatchGameRewardsProviderService& m_matchGameRewardsProviderService;
};

// Says how hard the stages after the last level are.
class ILevelDifficultyProvider {
public:
    virtual ~ILevelDifficultyProvider() = default;
    virtual LevelDifficultyEnum GetLevelDifficulty(int levelIndex) const = 0;
    virtual int LevelDifficultySequenceLength() const = 0;
};

// The stages of a player who has won all levels. They are levels of the main progression: "Level_214" counts as number 214.
class EndOfContentLevelParameterProvider : public ILevelParameterProvider {
public:
    EndOfContentLevelParameterProvider(const account::IEndOfContentStageProvider& endOfContentStageProvider,
                                       const ILevelDifficultyProvider& levelDifficultyProvider, const LevelLibrary& levelLibrary,
                                       const account::MatchGameRewardsLevelVariantSO& matchGameRewards)
        : m_endOfContentStageProvider(endOfContentStageProvider),
          m_levelDifficultyProvider(levelDifficultyProvider),
          m_levelLibrary(levelLibrary),
          m_matchGameRewards(matchGameRewards) {}

    LevelParameters GetLevelParameters() const override;
    // Returns the index of a stage of the league, not that of a level.
    std::optional<int> TryFindNextLevelIndexWithDifficultyType(LevelDifficultyEnum targetDifficulty) const override;

private:
    const account::IEndOfContentStageProvider& m_endOfContentStageProvider;
    const ILevelDifficultyProvider& m_levelDifficultyProvider;
    const LevelLibrary& m_levelLibrary;
    const account::MatchGameRewardsLevelVariantSO& m_matchGameRewards;
};

// One level that a tester tries out; it pays nothing.
class DebugLevelParameterProvider : public ILevelParameterProvider {
public:
    DebugLevelParameterProvider(int levelIndex, std::string levelID) : m_levelIndex(levelIndex), m_levelID(std::move(levelID)) {}

    LevelParameters GetLevelParameters() const override;
    std::optional<int> TryFindNextLevelIndexWithDifficultyType(LevelDifficultyEnum) const override { return {}; }

private:
    const int m_levelIndex;
    const std::string m_levelID;
};

}  // namespace match_scene
