#pragma once

#include <functional>
#include <memory>

#include "game/framework/reward_services_package.h"
#include "game/hud/bottom_bar_screen.h"
#include "game/rewards/ceremonies/reward_ceremony_options.h"
#include "kit/framework/scenes/serviced_states.h"

namespace rewards {

class FVReward;

using RewardViewProviderFactory = std::function<std::unique_ptr<framework::IFlowViewProvider>()>;

// Credits the items, for a ceremony that is to follow; what no strategy takes is logged.
void GrantRewards(IRewardServicesPackage& services, const RewardItems& rewards, const account::RewardContextProvider& context);
// Leaves out shards of which none was granted, because their figure was complete already.
RewardItems WorthShowing(RewardItems granted);

// The flow state of every reward ceremony; a RewardFlowStateBuilder makes it. However it ends, nothing stays held back under
// its context's name. While an earlier ceremony still plays on the same popup, it waits.
class FSRewardBase : public framework::FSServicedBase<IRewardServicesPackage>, public hud::IBottomBarScreen {
public:
    static constexpr const char* k_continueTapDetected = "ContinueTapDetected";

    FSRewardBase(IRewardServicesPackage& services, account::RewardContextProvider context,
                 const RewardViewProviderFactory& viewProviderFactory, RewardItems rewards);

    // The ceremony's view; none when that is of another kind.
    engine::Maybe<FVReward> View() const;

    // Set these before the state is pushed.
    RewardCeremonyOptions Options;
    // Raised when the state has credited the items. It does so only if `Options.HandleRewards` is set.
    engine::Listeners<> RewardsHandledEvent;

    // Leads to the shards' tab after a ceremony with shards, which are claimed there.
    std::string TabToFocus(std::string_view focusedTabId) const override;

protected:
    void StateEntry_Attaching() override;
    void StateUpdate_Attaching() override;
    void StateUpdate_Active() override;
    framework::IFlowMessage::ProcessResult ProcessMessage(const framework::IFlowMessage& message) override;

    // Called when the ceremony is over: a pouch among the rewards is opened next, or the state leaves.
    virtual void OnCloseMessageReceived();

    const RewardItems m_rewards;
    const account::RewardContextProvider m_rewardingContext;

private:
    void TryPresent();
    bool TrySwapToPouchCeremony();
    bool TrySwapToNotificationPermissionPopup();

    bool m_isWaitingForPopup = false;
    engine::Ref<FVReward> m_handedOverFrom;  // the ceremony before this one, which keeps the board dark until this one does
};

}  // namespace rewards
