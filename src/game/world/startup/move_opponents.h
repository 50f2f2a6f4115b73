#pragma once

#include "game/framework/world_flow_bases.h"

namespace match_scene {
enum class MatchOutcome;
}

namespace world {

// What the scene's start asks of the feature that puts other players' tokens on the board.
class IMovingOpponents {
public:
    virtual ~IMovingOpponents() = default;

    virtual bool IsActive() const = 0;
    virtual match_scene::MatchOutcome LastMatchOutcome() const = 0;
    // Moves the opponents, and tells when all have arrived; at once when none moves.
    virtual void BeginMoveOpponents(engine::Listener<> onOpponentsMoved) = 0;
};

// The component of FSMischiefSocialFeatureMoveOpponents, which shows nothing of its own.
class FMMischiefSocialFeatureMoveOpponents : public FMWorldBase {
protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;
};

// Lets the opponents take their turn after a won level.
class FSMischiefSocialFeatureMoveOpponents
    : public framework::Screen<FSWorldBase, FMMischiefSocialFeatureMoveOpponents, class FVMischiefSocialFeatureMoveOpponents> {
public:
    FSMischiefSocialFeatureMoveOpponents(WorldSceneServices& services, bool waitForOpponentsToMove)
        : Screen(services), m_waitForOpponentsToMove(waitForOpponentsToMove) {}

protected:
    void OnViewProvided() override;
    void StateUpdate_Active() override;

private:
    void OnMoveCompleted() { m_requestExit = true; }

    const bool m_waitForOpponentsToMove;
    bool m_requestExit = false;
};

}  // namespace world
