#pragma once

#include "game/framework/world_flow_bases.h"
#include "kit/framework/features/flow_feature.h"
#include "kit/presentation/flow/feature_schedule.h"

namespace world {

// A feature junction that bids for the HUD itself. Otherwise, while one of its screens has gone and the next one hasn't come, the
// board's whole HUD would appear.
class FSWorldFeatureJunction : public framework::FSFeatureJunction {
public:
    FSWorldFeatureJunction(WorldSceneServices& services, framework::FlowFeatureServiceBase& featureService, WorldHUDBids bids)
        : FSFeatureJunction(featureService), m_bids(*services.sharedUIService, std::move(bids)) {}

protected:
    void StateEntry_Attaching() override {
        m_bids.PresentBids();
        FSFeatureJunction::StateEntry_Attaching();
    }
    void StateEntry_Detaching() override {
        m_bids.RetractBids();
        FSFeatureJunction::StateEntry_Detaching();
    }

    WorldHUDPortableContestant m_bids;
};

// Shows ceremonies one after another, and keeps the board dark between them. A single ceremony needs no junction, and the board
// lights up as its rewards fly.
inline engine::Maybe<framework::FlowState> ShowInARow(WorldSceneServices& services,
                                                      presentation::GenericFeatureJunction::Schedule screens) {
    using enum framework::WorldHUDTypes;
    if (screens.Count() == 1) return screens.front()->TryCreateFlowState();
    auto& junction = services.life->New<presentation::GenericFeatureJunction>(std::move(screens));
    return services.life->New<FSWorldFeatureJunction>(services, junction,
                                                      WorldHUDBids{{BackgroundFade, 2, true}, {EventMedallions, 1, false}});
}

}  // namespace world
