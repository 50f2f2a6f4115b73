#pragma once

#include "game/events/reward_track/reward_track_event.h"
#include "game/events/ui/popup_with_timer.h"

namespace analytics {
enum class EventInteractionContext;
}

namespace events {

// What the two popups of a reward track have in common.
class FSRewardTrackPopup : public framework::Closable<FSEventPopup<RewardTrackEvent>> {
protected:
    FSRewardTrackPopup(world::WorldSceneServices& services, RewardTrackEvent& event, analytics::EventInteractionContext context)
        : Closable(services, event), m_context(context) {}

    void StateEntry_Attaching() override;
    void StateEntry_Active() override;

private:
    const analytics::EventInteractionContext m_context;
};

// Tells what to collect, and shows the next reward and the grand prize.
class FSRewardTrackIntroPopup : public FSRewardTrackPopup {
public:
    FSRewardTrackIntroPopup(world::WorldSceneServices& services, RewardTrackEvent& event, bool shouldReturnToTierPopup);

protected:
    void StateEntry_Attaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    const bool m_shouldReturnToTierPopup;
};

// Lists all rewards of the track.
class FSRewardTrackTierPopup : public FSRewardTrackPopup {
public:
    FSRewardTrackTierPopup(world::WorldSceneServices& services, RewardTrackEvent& event);

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

}  // namespace events
