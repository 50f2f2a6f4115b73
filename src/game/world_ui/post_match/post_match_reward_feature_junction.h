#pragma once

#include "game/world_ui/post_match/post_match_ceremony_input_blocked_levels.h"
#include "kit/presentation/flow/feature_schedule.h"

namespace world {
struct WorldSceneServices;
}

namespace world_ui {

// Shows what the player gets on coming back from a level: its rewards, then what it did for each reward track.
class PostMatchRewardFeatureJunction : public framework::FlowFeatureServiceBase {
public:
    // Makes the state that shows a level's rewards; none when there is nothing to show, nor before the player has seen his first deed:
    // until then the balances rise at once.
    static engine::Maybe<framework::FlowState> TryCreate(world::WorldSceneServices& services);

    explicit PostMatchRewardFeatureJunction(world::WorldSceneServices& services);

    void RebuildFeatures() override;
    bool FeaturesQueued() const { return m_featuresQueued; }

protected:
    void OnExit() override;

private:
    world::WorldSceneServices& m_services;
    const PostMatchCeremonyInputBlockedLevelsProvider m_postMatchCeremonyInputBlockedLevelsProvider;
    presentation::GenericFeatureJunction::Schedule m_schedule;
    bool m_featuresQueued = false;
};

}  // namespace world_ui
