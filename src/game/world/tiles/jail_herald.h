#pragma once

#include "game/framework/world_flow_bases.h"

namespace world {

// The news that the token goes to jail. All times are in seconds.
class FMGoToJailTileHerald : public FMWorldBase {
public:
    float ConsumeDelay = 2;         // for which the news is shown
    float TeleportDelay = 1;        // from then until the token vanishes
    float PlayerFocusDuration = 2;  // of the camera's flight after the token

    void Describe(engine::Fields& f) override;

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Tells the player that the token goes to jail, and takes it there while it leaves. The game for getting out follows, if the player's
// variation has it.
class FSGoToJailTileHerald : public framework::Screen<FSWorldBase, FMGoToJailTileHerald, class FVGoToJailTileHerald> {
public:
    using Screen::Screen;

protected:
    void StateEntry_Attaching() override;
    void StateUpdate_Active() override;
    void StateExit_Detaching() override;

private:
    float m_countdownTimer = 0;
};

}  // namespace world
