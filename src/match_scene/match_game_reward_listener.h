#pragma once

#include "account/reward_handler.h"
#include "match_scene/match_result.h"

namespace account {
class MatchGameManagerService;
class RewardMutatorService;
}  // namespace account

namespace match_scene {

// What winning a level is worth.
class MatchRewardsProvider {
public:
    using Items = engine::List<inventory::ItemPtr>;

    MatchRewardsProvider(const LevelParameters& levelParameters, const account::RewardMutatorService& rewardMutatorService);

    // As the win would pay them now.
    Items ValidRewards() const;

private:
    const LevelParameters m_levelParameters;
    const account::RewardMutatorService& m_rewardMutatorService;
};

// Pays for the level when it is won, once.
class MatchGameRewardListener : public engine::Living {
public:
    MatchGameRewardListener(account::MatchGameManagerService& matchGameManagerService, account::RewardHandler& rewardHandler,
                            const MatchRewardsProvider& matchRewardsProvider);

private:
    void OnMatchResult(const MatchResultData& data);

    account::MatchGameManagerService& m_matchGameManagerService;
    account::RewardHandler& m_rewardHandler;
    const MatchRewardsProvider& m_matchRewardsProvider;
};

}  // namespace match_scene
