#include "game/rewards/ceremonies/reward_flow_state_builder.h"

#include "game/rewards/ceremonies/reward_popup_provider.h"

namespace rewards {

RewardFlowStateBuilder::RewardFlowStateBuilder(IRewardServicesPackage& services, account::RewardContextProvider context,
                                               RewardItems rewards)
    : Rewards(std::move(rewards)),
      m_rewardServicesPackage(services),
      m_rewardContext(std::move(context)),
      m_viewProviderFactory(RewardPopupOfType(*services.stage, RewardPopupType::Default)) {}

FSRewardBase& RewardFlowStateBuilder::Build() const {
    const auto noView = [] { return nullptr; };  // without anything to show there is no popup
    auto& state = m_rewardServicesPackage.life->New<FSRewardBase>(m_rewardServicesPackage, m_rewardContext,
                                                                  WorthShowing(Rewards).empty() ? noView : m_viewProviderFactory, Rewards);
    state.Options = m_options;
    return state;
}

}  // namespace rewards
