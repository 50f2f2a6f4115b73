#pragma once

#include "game/framework/world_flow_bases.h"
#include "kit/framework/features/flow_feature.h"

namespace world {

// A junction with a say in the HUD. While one of its screens has gone and the next one hasn't come, the board beneath would show
// everything.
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

}  // namespace world
