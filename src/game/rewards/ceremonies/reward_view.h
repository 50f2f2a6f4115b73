#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "game/framework/reward_services_package.h"
#include "game/rewards/ceremonies/reward_popup.h"
#include "kit/foundation/sequences/routine_sequence.h"
#include "kit/framework/scenes/shared_ui_views.h"

namespace account {
class GameAccount;
class RewardCardsRewardItem;
}  // namespace account

namespace rewards {

class RewardUIElementView;

// The first pouch among the items, if there is any.
std::shared_ptr<const account::RewardCardsRewardItem> FirstRewardCardsItem(const RewardItems& items);

// Plays a reward ceremony on a popup: shows the rewards, out of a chest or by themselves, lets them fly to the HUD, whose
// counters follow, and sends "Close". Views of other ceremonies put their own sequence together from its steps.
class FVReward : public framework::FVAnimatedServicedBase<IRewardServicesPackage> {
public:
    explicit FVReward(FMRewardBase& mono);
    ~FVReward() override;

    // Whether an earlier ceremony still plays, though its state has left.
    bool IsPopupInUse() const { return m_mono && m_mono->IsPlayingByItself(); }
    // Says what to show. Call it before the view is presented.
    void SetCeremony(RewardItems rewards, account::RewardContextProvider context, RewardCeremonyOptions options);
    // Takes in a tap. One that comes early counts for the next step that waits for one.
    void ReceiveCeremonyNudge() { m_hasCeremonyNudge = true; }
    bool IsWaitingForTap() const { return m_isWaitingForTap; }
    virtual bool RewardSequenceActive() const { return !m_run.IsFinished() || IsPopupInUse(); }

    // Set when a pouch is opened next: the HUD and the darkening stay as they are until EndHandOver.
    bool TransitionsToNextRewardFlowState = false;
    void EndHandOver();

protected:
    using Sequence = foundation::routines::Sequence;

    std::string DismissAnimName() const override { return m_options.ChestType.empty() ? "Hide" : "Hide Chests"; }
    void StateEntry_Presenting() override;
    void StateUpdate_Interactive() override { m_run.Step(); }
    void StateEntry_Dismissing() override;
    void StateUpdate_Dismissing() override {
        if (!m_withdrawal.Step()) QueueTransition(Transition::CompleteDismissal);
    }
    void StateExit_Dismissing() override;

    virtual std::unique_ptr<Sequence> GetRewardSequence() {
        return m_options.ChestType.empty() ? BuildNoChestSequence() : BuildChestSequence();
    }
    virtual std::unique_ptr<Sequence> BuildChestSequence();
    virtual std::unique_ptr<Sequence> BuildNoChestSequence();

    virtual void RewardItemSpawned(RewardUIElementView&) {}
    // A sequence that runs beside the rewards' coming out of a chest.
    virtual engine::Routine RewardUIElementsReady() { co_return; }
    virtual void OnRewardFadeOutSequenceBegun() {}
    virtual void AddRewardInventoryStream(const inventory::ItemBase& reward, RewardUIElementMono& slot);

    // The steps of which ceremonies are made.
    engine::Routine PresentPopup();
    engine::Routine PlayToEnd(std::string stateName);
    engine::Routine ApplyMultipliers();
    engine::Routine WaitForTap(void (FMRewardBase::*setPromptVisibility)(bool));
    engine::Routine CollectRewards();
    engine::Routine FadeOutRewards();
    engine::Routine Close();

    // Takes back all that the ceremony wants of the HUD.
    void RestoreHUD();

    std::size_t ShownRewardCount() const { return std::min(m_rewards.size(), m_mono->RewardMonos.size()); }
    void OnRewardLanded(account::InventoryTypeEnum type, int amount);

    const engine::Ref<FMRewardBase> m_mono;
    RewardItems m_rewards;
    account::RewardContextProvider m_rewardingContext;
    RewardCeremonyOptions m_options;
    std::vector<std::unique_ptr<RewardUIElementView>> m_rewardUIElementViews;  // one for each reward that is shown

private:
    using Bids = framework::SharedUIBids<presentation::ISharedUIService, presentation::ArbitrationPreferencesList>;

    engine::Routine PlaySequence();
    void FillSlots();
    void CreateChest();
    void SetUpDarkening();
    void UncoverBoard();
    engine::Routine WithdrawFromHUD();
    bool CanFly() const;
    std::string ChestRewardsAnimName() const;
    void ReleaseAllHeldBack();
    void OnCutShort();
    void EndDetached();
    void FinishDismissal();

    std::shared_ptr<account::GameAccount> m_account;  // the player's account, while the ceremony may hold something back there
    engine::Ref<RewardChestMono> m_currentRewardChest;
    bool m_hasCeremonyNudge = false;
    bool m_isWaitingForTap = false;
    Bids m_popupBids, m_fadeBid, m_medallionBid, m_streamBids;
    std::unique_ptr<Sequence> m_activeSequence;
    engine::Routine m_run;  // of a ceremony that the flow waits for
    engine::Routine m_withdrawal;
};

}  // namespace rewards
