#include "game/rewards/ceremonies/reward_flow_state_builder.h"

#include "game/rewards/ceremonies/reward_popup_provider.h"
#include "rules/events/shard.h"

namespace rewards {

RewardFlowStateBuilder::RewardFlowStateBuilder(IRewardServicesPackage& services, account::RewardContextProvider context,
                                               RewardItems rewards)
    : Rewards(std::move(rewards)),
      m_rewardServicesPackage(services),
      m_rewardContext(std::move(context)),
      m_viewProviderFactory(RewardPopupOfType(*services.stage, RewardPopupType::Default)) {}

FSRewardBase& RewardFlowStateBuilder::Build() const {
    RewardItems rewards = Rewards;
    std::erase_if(rewards, [](const inventory::ItemPtr& item) {
        const auto* const shard = dynamic_cast<const events::Shard*>(item.get());
        return shard && shard->Count() == 0;  // its figure was complete
    });
    const auto noView = [] { return nullptr; };  // nobody is congratulated on nothing
    auto& state = m_rewardServicesPackage.life->New<FSRewardBase>(m_rewardServicesPackage, m_rewardContext,
                                                                  rewards.empty() ? noView : m_viewProviderFactory, rewards);
    state.Options = m_options;
    return state;
}

}  // namespace rewards
