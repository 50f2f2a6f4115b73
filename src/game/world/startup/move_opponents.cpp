#include "game/world/startup/move_opponents.h"

#include "game/account/progress/match_game_manager_service.h"

namespace world {

void FSMischiefSocialFeatureMoveOpponents::StateFirstEntry_Active() {
    const auto opponents = m_services.movingOpponents;
    if (!opponents || !opponents->IsActive() || opponents->LastMatchOutcome() != match_scene::MatchOutcome::Won) return;
    m_isWaiting = m_waitForOpponentsToMove;
    opponents->BeginMoveOpponents({this, &FSMischiefSocialFeatureMoveOpponents::OnMoveCompleted});
}

void FSMischiefSocialFeatureMoveOpponents::StateUpdate_Active() {
    if (!m_isWaiting) Stack()->Pop();
}

}  // namespace world
