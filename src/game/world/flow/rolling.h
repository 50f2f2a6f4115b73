#pragma once

#include "engine/base/task.h"
#include "game/framework/world_flow_bases.h"
#include "game/world/camera/camera_control_modules.h"

namespace world {

// The view before a move: the HUD makes way, and the camera flies back to the token from wherever the player left it.
class FVPlayerTokenFocus : public framework::FVSharedUI<WorldSceneServices, framework::WorldHUDTypes> {
protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(2); }

    void StateEntry_Presenting() override;
    void StateUpdate_Presenting() override;
    void StateExit_Dismissing() override;

private:
    WorldCameraTweenControlModule m_cameraTweenModule;
    const WorldCameraContestant m_cameraTweenContestant = BidForCamera(m_cameraTweenModule, 1);
};

// Throws the dice. When they have been seen, and their faces are decided, the roll is counted and the token sets off.
class FSRolling : public framework::Screen<FSWorldBase, framework::NewFlowViewProvider<FVPlayerTokenFocus>> {
public:
    explicit FSRolling(WorldSceneServices& services);

protected:
    void StateEntry_Active() override;
    void StateUpdate_Active() override;

private:
    void OnDiceRollComplete(bool doubleRolled);
    void CountRoll(const board::ITileInfo& destination, bool doubleRolled) const;

    float m_rollWaitDuration = 0;
    bool m_waitingForRoll = false;
};

// Lets testers walk the token forward to a tile, without dice.
class FSMoveTo : public framework::Screen<FSWorldBase, framework::NewFlowViewProvider<FVPlayerTokenFocus>> {
public:
    FSMoveTo(WorldSceneServices& services, int targetTile) : Screen(services), m_targetTile(targetTile) {}

    static int CalculateMovementRequired(int start, int target, int totalNumberTiles) {
        return target - start + (target < start ? totalNumberTiles : 0);
    }

protected:
    void StateUpdate_Active() override;

private:
    const int m_targetTile;
};

}  // namespace world
