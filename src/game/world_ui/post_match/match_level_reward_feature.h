#pragma once

#include "game/framework/world_flow_bases.h"
#include "game/world_ui/post_match/post_match_ceremony_input_blocked_levels.h"
#include "game/world_ui/post_match/world_startup_match_reward_provider.h"
#include "kit/presentation/flow/feature_schedule.h"

namespace world_ui {

struct MatchLevelRewardFlowStateProvider {
    // The ceremony for what the last level brought; none when nothing is left for the popup.
    static engine::Maybe<framework::FlowState> TryGetRewardFlowState(world::WorldSceneServices& services,
                                                                     bool isFlowStateTransitionBlocked);
};

// Whether the ceremony for what the last level brought plays on by itself, though the flow has left it. It ends when the reward
// track's bar has filled.
bool IsPostMatchCeremonyPlaying(const world::WorldSceneServices& services);
// Ends the ceremony when the player has turned to something else. What hasn't flown to a medallion yet counts as seen.
void CutPostMatchCeremonyShort(const world::WorldSceneServices& services);

// Leaves when the ceremony has ended, so that a popup which nobody asked for doesn't open under flying coins. A touch cuts it short:
// the buttons are there, and the player wants to go on. The medallions are there, too, for his prizes come from them.
class FSAwaitPostMatchCeremony : public world::FSWorldBase {
public:
    explicit FSAwaitPostMatchCeremony(world::WorldSceneServices& services);

protected:
    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    void StateEntry_Detaching() override;

private:
    world::WorldHUDPortableContestant m_medallionBids;
};

// Makes the ceremony for what the last level brought. It lets the player go on at once, unless the settings name the level or a
// reward track has something to show that needs him.
class MatchLevelCompleteFlowStateFeatureSchedular : public presentation::FlowStateFeatureSchedular {
public:
    MatchLevelCompleteFlowStateFeatureSchedular(world::WorldSceneServices& services,
                                                const PostMatchCeremonyInputBlockedLevelsProvider& inputBlockedLevels, int priority)
        : FlowStateFeatureSchedular(priority), m_services(services), m_inputBlockedLevels(inputBlockedLevels) {}

    // The ceremony's state. Without a ceremony, what the level held back is shown at once, and what it did for events counts as seen.
    engine::Maybe<framework::FlowState> TryCreateFlowState() override;

private:
    bool BlocksFlow() const;

    world::WorldSceneServices& m_services;
    const PostMatchCeremonyInputBlockedLevelsProvider& m_inputBlockedLevels;
};

}  // namespace world_ui
