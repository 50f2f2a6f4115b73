#include "game/match_scene/match_game_reward_listener.h"

#include "rules/account/progress/hero_mode_service.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/rewards/match_game_rewards.h"
#include "rules/account/rewards/reward_mutator_service.h"

namespace match_scene {

MatchRewardsProvider::MatchRewardsProvider(const LevelParameters& levelParameters,
                                           const config::GameFeatureRegistryService& gameFeatureRegistryService,
                                           const account::RewardMutatorService& rewardMutatorService)
    : m_levelParameters(levelParameters),
      m_gameFeatureRegistryService(gameFeatureRegistryService),
      m_rewardMutatorService(rewardMutatorService),
      m_possibleRewards(GetRewards(&IMatchRewardInformationProvider::TryGetPossibleMatchRewards)) {}

MatchRewardsProvider::Items MatchRewardsProvider::GetRewards(
    Items (IMatchRewardInformationProvider::*ofFeature)(const LevelParameters&)) const {
    Items rewards;
    for (config::IGameFeature* feature : m_gameFeatureRegistryService.GameFeatures()) {
        auto* const provider = dynamic_cast<IMatchRewardInformationProvider*>(feature);
        if (!provider) continue;
        for (inventory::ItemPtr& reward : (provider->*ofFeature)(m_levelParameters)) rewards.Add(std::move(reward));
    }
    const auto settings = m_levelParameters.matchGameRewards;
    if (const auto ofLevel = settings ? settings->SelectActiveVariant(m_levelParameters) : nullptr) {
        for (const inventory::ItemPtr& reward : ofLevel->Rewards) rewards.Add(reward);
    }
    return m_rewardMutatorService.MutateRewards(account::RewardHandlingContext::k_matchLevelCompleteContext, std::move(rewards));
}

MatchGameRewardListener::MatchGameRewardListener(account::MatchGameManagerService& matchGameManagerService,
                                                 account::HeroModeService& heroModeService, account::RewardHandler& rewardHandler,
                                                 MatchRewardsProvider& matchRewardsProvider)
    : m_matchGameManagerService(matchGameManagerService),
      m_heroModeService(heroModeService),
      m_rewardHandler(rewardHandler),
      m_matchRewardsProvider(matchRewardsProvider) {
    m_matchGameManagerService.OnMatchResultEvent.Add(this, &MatchGameRewardListener::OnMatchResult);
    m_heroModeService.OnHeroModeCompleted.Add(this, &MatchGameRewardListener::OnHeroModeCompleted);
}

void MatchGameRewardListener::OnMatchResult(const MatchResultData& data) {
    m_matchGameManagerService.OnMatchResultEvent.Remove(this, &MatchGameRewardListener::OnMatchResult);
    if (data.outcome != MatchOutcome::Won) return;
    // The level's event was withdrawn meanwhile, and what it pays may be of no use without it. So the win pays what the main level
    // does.
    if (m_matchGameManagerService.IsLevelForsaken())
        m_matchRewardsProvider.PayLike(m_matchGameManagerService.MainLevelParameterProvider()->GetLevelParameters());
    m_rewardHandler.HandleRewards(m_matchRewardsProvider.ValidRewards(), account::RewardHandlingContext::MatchCompleteContext);
}

void MatchGameRewardListener::OnHeroModeCompleted() {
    m_heroModeService.OnHeroModeCompleted.Remove(this, &MatchGameRewardListener::OnHeroModeCompleted);
    const inventory::ItemPtr reward = m_heroModeService.HeroModeCompleteReward();
    const auto* const item = dynamic_cast<const account::IInventoryItem*>(reward.get());
    if (item && item->Amount() > 0) m_rewardHandler.TryHandleReward(reward, account::RewardHandlingContext::HeroModeContext);
}

}  // namespace match_scene
