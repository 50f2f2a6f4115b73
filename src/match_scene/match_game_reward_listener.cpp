/*
 * Pays out a won level: the listener signs up for the match result when it is built, and on a win
 * asks the provider for the rewards and passes them to the handler. The provider picks the active
 * variant for the level and lets the mutator service change it.
 */
#include "match_scene/match_game_reward_listener.h"

#include "account/match_game_manager_service.h"
#include "account/match_game_rewards.h"
#include "account/reward_mutator_service.h"

namespace match_scene {

// The level's parameters are copied, but the service is only referred to and has to outlive the
// provider.
MatchRewardsProvider::MatchRewardsProvider(const LevelParameters& levelParameters,
                                           const account::RewardMutatorService& rewardMutatorService)
    : m_levelParameters(levelParameters), m_rewardMutatorService(rewardMutatorService) {}

MatchRewardsProvider::Items MatchRewardsProvider::ValidRewards() const {
    const auto settings = m_levelParameters.matchGameRewards;
    const auto rewards = settings ? settings->SelectActiveVariant(m_levelParameters) : nullptr;
    // No settings and no active variant both end here, with an empty list.
    if (!rewards) return {};
    return m_rewardMutatorService.MutateRewards(account::RewardHandlingContext::k_matchLevelCompleteContext, rewards->Rewards);
}

MatchGameRewardListener::MatchGameRewardListener(account::MatchGameManagerService& matchGameManagerService,
                                                 account::RewardHandler& rewardHandler, const MatchRewardsProvider& matchRewardsProvider)
    : m_matchGameManagerService(matchGameManagerService), m_rewardHandler(rewardHandler), m_matchRewardsProvider(matchRewardsProvider) {
    m_matchGameManagerService.OnMatchResultEvent.Add(this, &MatchGameRewardListener::OnMatchResult);
}

void MatchGameRewardListener::OnMatchResult(const MatchResultData& data) {
    // Removed before the outcome is looked at, so a loss ends the listening too and a second
    // result can't pay again.
    m_matchGameManagerService.OnMatchResultEvent.Remove(this, &MatchGameRewardListener::OnMatchResult);
    if (data.outcome != MatchOutcome::Won) return;
    // Worked out at the moment of the win and not when the listener was built, so mutations active
    // by now count.
    m_rewardHandler.HandleRewards(m_matchRewardsProvider.ValidRewards(), account::RewardHandlingContext::MatchCompleteContext);
}

}  // namespace match_scene
