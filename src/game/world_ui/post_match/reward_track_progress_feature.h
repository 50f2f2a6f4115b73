#pragma once

#include "game/events/core/reward_track_progress.h"
#include "game/framework/world_flow_bases.h"
#include "kit/presentation/flow/feature_schedule.h"

namespace world_ui {

// Whether the last level has brought the grand prize, or a pouch: the player has to watch that.
bool RequiresNonSkippablePostMatchRewardCeremony(const events::IRewardTrackProgress& track);

// Whether a reward track's bar is filling, and its rewards fly off.
bool IsRewardTrackFilling(const world::WorldSceneServices& services);

// Grants the goals that the last level reached on a reward track, then gives way to the ceremonies of its pouches and of the
// grand prize.
class RewardTrackProgressFlowStateFeature : public world::FSWorldBase {
public:
    RewardTrackProgressFlowStateFeature(world::WorldSceneServices& services, events::IRewardTrackProgress& rewardTrackEvent)
        : FSWorldBase(services), m_rewardTrackEvent(rewardTrackEvent) {}

protected:
    void StateUpdate_Active() override;

private:
    void GrantGoal(int goalIndex, int priority);
    void ShowHeldBackRewards();
    void ScheduleGrandPrize();
    void Schedule(framework::FlowState& ceremony, int priority);

    const engine::Ref<events::IRewardTrackProgress> m_rewardTrackEvent;
    presentation::GenericFeatureJunction::Schedule m_ceremonies;
};

// Leaves when no reward track's bar is filling.
class FSRewardTrackMedallionCeremonyWait : public world::FSWorldBase {
public:
    using FSWorldBase::FSWorldBase;

protected:
    void StateUpdate_Active() override;
    void StateEntry_Attaching() override;
};

}  // namespace world_ui
