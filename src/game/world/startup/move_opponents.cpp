#include "game/world/startup/move_opponents.h"

#include "engine/data/type_registry.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace world {
static const engine::Registered<FMMischiefSocialFeatureMoveOpponents> s_moveOpponents;

class FVMischiefSocialFeatureMoveOpponents : public FVWorldBase {
public:
    using FVWorldBase::FVWorldBase;

    void Init(engine::Listener<> onMoveCompleted, bool waitForOpponentsToMove) {
        m_onMoveCompletedDelegate = onMoveCompleted;
        m_waitForOpponentsToMove = waitForOpponentsToMove;
    }

protected:
    void StateEntry_Interactive() override {
        FVWorldBase::StateEntry_Interactive();
        IMovingOpponents& opponents = *m_services->movingOpponents;
        const bool isTheirTurn = opponents.IsActive() && opponents.LastMatchOutcome() == match_scene::MatchOutcome::Won;
        if (isTheirTurn) opponents.BeginMoveOpponents(*m_onMoveCompletedDelegate);
        if (!isTheirTurn || !m_waitForOpponentsToMove) (*m_onMoveCompletedDelegate)();
    }

private:
    std::optional<engine::Listener<>> m_onMoveCompletedDelegate;
    bool m_waitForOpponentsToMove = false;
};

std::unique_ptr<framework::FlowView> FMMischiefSocialFeatureMoveOpponents::CreateFlowView() {
    return std::make_unique<FVMischiefSocialFeatureMoveOpponents>(*this);
}

void FSMischiefSocialFeatureMoveOpponents::OnViewProvided() {
    FSWorldBase::OnViewProvided();
    View()->Init({this, &FSMischiefSocialFeatureMoveOpponents::OnMoveCompleted}, m_waitForOpponentsToMove);
}

void FSMischiefSocialFeatureMoveOpponents::StateUpdate_Active() {
    if (std::exchange(m_requestExit, false)) Stack()->Pop();
}

}  // namespace world
