#include "game/world/startup/move_opponents.h"

#include "engine/data/type_registry.h"
#include "kit/framework/flow/scene_view_providers.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace world {
namespace {

const engine::Registered<FMMischiefSocialFeatureMoveOpponents> s_moveOpponents;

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

}  // namespace

std::unique_ptr<framework::FlowView> FMMischiefSocialFeatureMoveOpponents::CreateFlowView() {
    return std::make_unique<FVMischiefSocialFeatureMoveOpponents>(*this);
}

FSMischiefSocialFeatureMoveOpponents::FSMischiefSocialFeatureMoveOpponents(WorldSceneServices& services, bool waitForOpponentsToMove)
    : FSWorldBase(services), m_waitForOpponentsToMove(waitForOpponentsToMove) {
    m_viewProvider = std::make_unique<framework::FindMonoInSceneViewProvider<FMMischiefSocialFeatureMoveOpponents>>(*services.stage);
}

void FSMischiefSocialFeatureMoveOpponents::OnViewProvided() {
    FSWorldBase::OnViewProvided();
    dynamic_cast<FVMischiefSocialFeatureMoveOpponents&>(*m_view).Init({this, &FSMischiefSocialFeatureMoveOpponents::OnMoveCompleted},
                                                                      m_waitForOpponentsToMove);
}

void FSMischiefSocialFeatureMoveOpponents::StateUpdate_Active() {
    if (std::exchange(m_requestExit, false)) Stack()->Pop();
}

}  // namespace world
