#pragma once

#include "game/rewards/ceremonies/reward_popup.h"
#include "game/rewards/ceremonies/reward_view.h"
#include "kit/framework/flow/flow_state.h"
#include "kit/framework/flow/scene_view_providers.h"

namespace framework {
class FlowViewMonoProviderService;
}

namespace world {
struct WorldSceneServices;
}

namespace events {

class RewardTrackEvent;

class FMRewardTrackReward : public rewards::FMRewardBase {
public:
    // the popup of all other rewards: the track's ceremony waits while it is shown
    engine::Ref<engine::SceneObject> GeneralRewardFlowViewMono;

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// A reward ceremony that waits for all others, and at its end gives what the track has made claimable. It is cut short when the
// player goes on from the idle board.
class FVRewardTrackReward : public rewards::FVReward {
public:
    // A ceremony without an event only shows, and gives nothing.
    FVRewardTrackReward(FMRewardTrackReward& mono, engine::Maybe<RewardTrackEvent> event);

protected:
    std::unique_ptr<Sequence> GetRewardSequence() override;
    std::unique_ptr<Sequence> BuildNoChestSequence() override;
    void StateUpdate_Dismissing() override;

private:
    world::WorldSceneServices& World() const;
    void OnFlowStateChanged(framework::FlowState& state, framework::FlowStateFSMStateEnum fsmState);
    bool CeremonyDelaying() const;
    bool IsMedallionAnimating() const;
    engine::Routine WaitForCeremonyDelayFlag();
    engine::Routine Present(std::unique_ptr<Sequence> steps);
    engine::Routine DelayInConsumingRewards();
    engine::Routine WaitOnMedallionCeremony();
    void ConsumeRewards();

    const engine::Ref<FMRewardTrackReward> m_fmRewardTrackReward;
    const engine::Ref<RewardTrackEvent> m_rewardTrackEvent;
    bool m_ceremonyBlocked = false;
};

class RewardTrackFlowViewProvider : public framework::BaseFlowViewProvider {
public:
    RewardTrackFlowViewProvider(const framework::FlowViewMonoProviderService& providerService, RewardTrackEvent& event);

protected:
    void StartRequest() override;

private:
    const framework::FlowViewMonoProviderService& m_providerService;
    const engine::Ref<RewardTrackEvent> m_rewardTrackEvent;
    std::optional<FVRewardTrackReward> m_view;
};

}  // namespace events
