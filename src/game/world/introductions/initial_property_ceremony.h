#pragma once

#include "game/framework/world_flow_bases.h"

namespace world {

// Gives a new player the first deeds: the camera rises over the whole board, they are tucked under their tiles, which
// glow, and it comes down again.
class FSInitialPropertyCeremony : public framework::Screen<FSWorldBase, framework::NewFlowViewProvider<class FVInitialPropertyCeremony>> {
public:
    static constexpr const char* k_gameAccountSeenTag = "Seen_InitialPropertyCeremony";

    explicit FSInitialPropertyCeremony(WorldSceneServices& services);

protected:
    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateExit_Detaching() override;

private:
    // Gives the deeds. A key that the board doesn't know is logged and left out.
    void AwardInitialProperties();

    engine::List<int> m_glowingTiles;  // they glow until the camera is down: from high up the cards are too small to be seen
    float m_timer = 1.5f;              // seconds in which the player can look at the deeds
};

}  // namespace world
