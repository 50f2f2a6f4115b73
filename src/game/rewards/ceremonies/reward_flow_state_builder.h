#pragma once

#include <memory>
#include <string>
#include <utility>

#include "game/rewards/ceremonies/reward_ceremony.h"

namespace rewards {

// The one way from granted items to their ceremony:
//
//     Stack()->Push(RewardFlowStateBuilder::Create(m_services, context, items).UsesChestOfType("Basic").RequireTapToOpen(true).Build());
//
// RewardCeremonyOptions says what the options do. Without any, the items appear on the default popup and fly to the HUD while
// the flow waits.
class RewardFlowStateBuilder {
public:
    static RewardFlowStateBuilder Create(IRewardServicesPackage& services, account::RewardContextProvider context, RewardItems rewards) {
        return {services, std::move(context), std::move(rewards)};
    }

    RewardItems Rewards;

    RewardFlowStateBuilder& WithViewProvider(RewardViewProviderFactory factory) { return Set(m_viewProviderFactory, std::move(factory)); }
    RewardFlowStateBuilder& HandlesInventoryRewarding(bool handles) { return Set(m_options.HandleRewards, handles); }
    RewardFlowStateBuilder& FlowStateTransitionBlocked(bool blocks) { return Set(m_options.FlowStateTransitionBlocking, blocks); }
    RewardFlowStateBuilder& PromptNotificationPermissionWhenClosing(bool prompts) {
        return Set(m_options.PromptNotificationPermission, prompts);
    }

    RewardFlowStateBuilder& UsingRewardCeremonyStyle(RewardCeremonyStyles style) { return Set(m_options.CeremonyStyle, style); }
    RewardFlowStateBuilder& OverrideTitleText(std::string key) { return Set(m_options.TitleTextOverride, std::move(key)); }
    RewardFlowStateBuilder& UsesChestOfType(std::string type) { return Set(m_options.ChestType, std::move(type)); }
    RewardFlowStateBuilder& UsingChestSkin(std::string skin) { return Set(m_options.ChestSkin, std::move(skin)); }
    RewardFlowStateBuilder& WithRewardPresentAnimation(RewardFlowViewAnimationEnum animation) {
        return Set(m_options.PresentAnimation, animation);
    }
    RewardFlowStateBuilder& UseSpecialEvenOddRewardAnimation() { return WithRewardPresentAnimation(RewardFlowViewAnimationEnum::Odd_Even); }
    RewardFlowStateBuilder& RequireTapToOpen(bool isRequired) { return Set(m_options.RequireTapToOpen, isRequired); }
    RewardFlowStateBuilder& RequireTapToClaim(bool isRequired) { return Set(m_options.RequireTapToClaim, isRequired); }
    RewardFlowStateBuilder& WillSkipInventoryStreamCeremony(bool skips) { return Set(m_options.SkipInventoryStreamCeremony, skips); }
    RewardFlowStateBuilder& WithCustomClaimAnimationForEachReward() { return Set(m_options.UseCustomClaimAnimationForEachReward, true); }

    RewardFlowStateBuilder& WithoutDarkeningLayer() { return Set(m_options.DisableDarkeningLayer, true); }
    RewardFlowStateBuilder& WillOverrideRootCanvasSortOrder(int order) { return Set(m_options.RootCanvasSortOrderOverride, order); }
    RewardFlowStateBuilder& WithSharedUIContestant(std::shared_ptr<presentation::IArbitrationPreferences> contestant) {
        m_options.SharedUIPreferences.Add(std::move(contestant));
        return *this;
    }
    RewardFlowStateBuilder& PreserveArbitrationContestantsUponDismissal(bool preserves) {
        return Set(m_options.PreserveArbitrationContestantsUponDismissal, preserves);
    }

    // Makes a new state each time. It belongs to the scene's life.
    FSRewardBase& Build() const;

private:
    RewardFlowStateBuilder(IRewardServicesPackage& services, account::RewardContextProvider context, RewardItems rewards);

    template <class Option, class Value>
    RewardFlowStateBuilder& Set(Option& option, Value value) {
        option = std::move(value);
        return *this;
    }

    IRewardServicesPackage& m_rewardServicesPackage;
    account::RewardContextProvider m_rewardContext;
    RewardViewProviderFactory m_viewProviderFactory;
    RewardCeremonyOptions m_options;
};

}  // namespace rewards
