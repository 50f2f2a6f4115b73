#pragma once

#include "game/framework/world_flow_bases.h"

namespace world {

class CityMarker;

// Shows a city that the player hasn't seen yet: it unfolds, and the camera comes down to the token's corner while its first buildings rise.
class FSCityIntro : public framework::Screen<FSWorldBase, framework::NewFlowViewProvider<class FVCityIntro>, class FVCityIntro> {
public:
    FSCityIntro(WorldSceneServices& services, CityMarker& cityMarker);

protected:
    void OnViewProvided() override;
    void StateUpdate_Active() override { Stack()->Pop(); }
    void StateEntry_Detaching() override;

private:
    CityMarker& m_cityMarker;
};

}  // namespace world
