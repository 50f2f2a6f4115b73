#pragma once

#include "engine/base/task.h"
#include "game/framework/world_flow_bases.h"
#include "game/world/camera/player_focus_flight.h"

namespace board {
class OpponentAvatarPresenter;
}

namespace world {

// Other players' tokens, as a token that moves meets them.
class IOpponentEncounters {
public:
    virtual ~IOpponentEncounters() = default;

    // The opponent on a tile; none where nobody stands.
    virtual engine::Maybe<board::OpponentAvatarPresenter> TryGetOpponentOnTile(int tileIndex) const = 0;
    // How many opponents are met in one roll. Further ones are passed side by side.
    virtual int MaxNumberOfOvertakeInteractionsPerRoll() const = 0;
    // Notes that the player overtakes somebody, and gives the flow that shows it.
    virtual framework::FlowState& Overtake(board::OpponentAvatarPresenter& opponent) = 0;
};

// Keeps the HUD away while the token moves. What passing a tile brings may show it for a moment, with "Roll" and "Level" grey: the
// token has yet to arrive.
class FVAvatarMove : public framework::FVSharedUI<WorldSceneServices, framework::WorldHUDTypes> {
protected:
    PreferencesList SharedUIPrefs() const override { return HideWorldHUD(2); }

    void StateExit_Presenting() override;
    void StateEntry_Dismissing() override;
};

// What a walk and a teleport have in common: the camera follows the token and goes on doing so afterwards, and what the tiles
// report is passed on as signals. A move that fails is logged, and the turn ends.
class FSAvatarTravel : public framework::Screen<FSWorldBase, framework::NewFlowViewProvider<FVAvatarMove>> {
protected:
    FSAvatarTravel(WorldSceneServices& services, int cameraBid);

    // Moves the token. Called once, when the state first becomes active.
    virtual engine::Task<> Travel() = 0;
    virtual void OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType);
    // Called in each frame from the token's arrival on.
    virtual void OnArrived() = 0;

    void StateEntry_Active() override;
    void StateUpdate_Active() override;
    void StateExit_Active() override;

    engine::Maybe<board::OpponentAvatarPresenter> OpponentOn(int tileIndex) const;

    engine::Maybe<const board::ITileInfo> m_stoppedOnTile;

private:
    WorldCameraFollowControlModule m_followModule;
    const WorldCameraContestant m_worldCameraFollowContestant;
    std::optional<engine::Task<>> m_travel;
};

// Walks the token so many tiles. The walk waits on the way while what passing a tile brings is shown, and at its end this state makes way
// for what the tile does.
class FSAvatarMove : public FSAvatarTravel {
public:
    FSAvatarMove(WorldSceneServices& services, int moveAmount) : FSAvatarTravel(services, 3), m_moveAmount(moveAmount) {}

protected:
    engine::Task<> Travel() override;
    void OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType) override;
    void OnArrived() override;

    void StateEntry_Active() override;
    void StateUpdate_Active() override;

private:
    // Shows something on the way; the walk waits until that has been shown.
    void Interrupt(FlowState& followUp);
    void MeetOpponents(int tileIndex, const std::string& behaviourType);
    void MakeWayForOpponents(int enteredTileIndex) const;
    bool MayOvertake() const;

    const int m_moveAmount;
    int m_playerAvatarSourceTile = 0;
    int m_numOvertakeInteractionsThisRoll = 0;
    bool m_hasWaitedAtTheEnd = false;
    engine::List<FlowState*> m_followUps;
};

// Lets the token vanish, and appear on a tile.
class FSAvatarTeleport : public FSAvatarTravel {
public:
    FSAvatarTeleport(WorldSceneServices& services, int targetTileIndex) : FSAvatarTravel(services, 2), m_targetTileIndex(targetTileIndex) {}

protected:
    engine::Task<> Travel() override;
    void OnTileInteracted(const board::ITileInfo& tile, const std::string& behaviourType) override;
    void OnArrived() override;
    void StateExit_Active() override;

private:
    const int m_targetTileIndex;
    PlayerFocusFlight m_cameraFlight;
};

// Waits while a feature has something to show first, but not for longer than a limit. Then it makes way for the given flow, if
// there is one.
class FSWaitForTileActionBlockers : public FSWorldBase {
public:
    static constexpr float k_longestWaitSeconds = 15;

    FSWaitForTileActionBlockers(WorldSceneServices& services, engine::Maybe<FlowState> nextFlowState)
        : FSWorldBase(services), m_nextFlowState(nextFlowState) {}

protected:
    void StateUpdate_Active() override;

private:
    const engine::Maybe<FlowState> m_nextFlowState;
    float m_secondsWaited = 0;
};

}  // namespace world
