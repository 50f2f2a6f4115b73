#pragma once

#include <functional>
#include <memory>

#include "game/rewards/ceremonies/reward_ceremony_options.h"
#include "game/rewards/ceremonies/reward_services_package.h"
#include "game/world_ui/hud/bottom_bar_screen.h"
#include "kit/framework/scenes/serviced_states.h"

namespace rewards {

class FVReward;

using RewardViewProviderFactory = std::function<std::unique_ptr<framework::IFlowViewProvider>()>;

// Credits the items, for a ceremony that is to follow; what no strategy takes is logged.
void GrantRewards(IRewardServicesPackage& services, const RewardItems& rewards, const account::RewardContextProvider& context);

// The flow state of every reward ceremony; a RewardFlowStateBuilder makes it. However it ends, nothing stays held back under
// its context's name. While an earlier ceremony still plays on the same popup, it waits.
class FSRewardBase : public framework::FSServicedBase<IRewardServicesPackage>, public world_ui::IBottomBarScreen {
public:
    static constexpr const char* k_continueTapDetected = "ContinueTapDetected";

    FSRewardBase(IRewardServicesPackage& services, account::RewardContextProvider context,
                 const RewardViewProviderFactory& viewProviderFactory, RewardItems rewards);

    // None for a view of another kind.
    engine::Maybe<FVReward> View() const;

    // Before it is pushed.
    RewardCeremonyOptions Options;
    // It has credited the items, having been asked to.
    engine::Listeners<> RewardsHandledEvent;

    // Shards are claimed in their own tab.
    std::string TabToFocus(std::string_view focusedTabId) const override;

protected:
    void StateEntry_Attaching() override;
    void StateUpdate_Attaching() override;
    void StateUpdate_Active() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

    // The ceremony is over: a pouch among the rewards is opened next, or the state leaves.
    virtual void OnCloseMessageReceived();

    const RewardItems m_rewards;
    const account::RewardContextProvider m_rewardingContext;

private:
    void TryPresent();
    bool TrySwapToPouchCeremony();
    bool TrySwapToNotificationPermissionPopup();

    bool m_isWaitingForPopup = false;
    engine::Ref<FVReward> m_handedOverFrom;  // keeps the board dark until this ceremony does
};

}  // namespace rewards
