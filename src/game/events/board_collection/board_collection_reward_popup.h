#pragma once

#include "game/events/board_collection/board_collection_popups.h"
#include "game/rewards/ceremonies/reward_ceremony_options.h"
#include "kit/presentation/flow/feature_schedule.h"

namespace rewards {
struct IRewardServicesPackage;
}

namespace events {

struct BoardCollectionGrandPrizeClaimer {
    // Gives the grand prize, concludes the event and saves.
    static rewards::RewardItems ClaimGrandPrize(Reward& grandPrize, rewards::IRewardServicesPackage& rewardServices,
                                                BoardCollectionEvent& event);
    static framework::FlowState& CreateGrandPrizeFlowState(const rewards::RewardItems& items,
                                                           rewards::IRewardServicesPackage& rewardServices);
};

// Lists the rewards, and gives all that were reached as soon as it is active: closing it early loses nothing.
class FSBoardCollectionEventRewardPopup
    : public framework::Screen<FSBoardCollectionEventPopup, framework::LoadedWhenNeeded<class FMBoardCollectionEventRewardPopup>,
                               class FVBoardCollectionEventRewardPopup> {
public:
    FSBoardCollectionEventRewardPopup(world::WorldSceneServices& services, BoardCollectionEvent& event);

protected:
    void StateEntry_Attaching() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    // Gives all rewards that were reached but the grand prize. False when there were none.
    bool ClaimAndAwardAllClaimableRewards();
    void Award(const inventory::ItemPtr& item);
    void Schedule(framework::FlowState& ceremony, int priority);
    // Whether the popup closes, or makes way for ceremonies, once the bar has filled.
    bool GoesOnByItself() const { return m_closePending || !m_flowStateScheduler.empty(); }
    void GoOn();

    presentation::GenericFeatureJunction::Schedule m_flowStateScheduler;
    bool m_hasShownNewProgress = false;
    bool m_hasClaimableGrandPrize = false;
    bool m_closePending = false;
};

// For an event that has ended: goes straight to the grand prize when that is all there is to show, and else to the rewards.
class FSBoardCollectionEventConclusion : public world::FSWorldBase {
public:
    FSBoardCollectionEventConclusion(world::WorldSceneServices& services, BoardCollectionEvent& event)
        : FSWorldBase(services), m_boardCollectionEvent(event) {}

protected:
    void StateUpdate_Active() override;

private:
    const engine::Ref<BoardCollectionEvent> m_boardCollectionEvent;
};

}  // namespace events
