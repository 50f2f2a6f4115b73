#include "services/events/leaderboards/leaderboard_registration_module.h"

#include "services/backend/game_manager_service.h"
#include "services/events/event_service.h"

namespace events {

void LeaderboardRegistrationModule::UpdateLeaderboardRegistration() {
    if (!m_isWanted || IsRegisteredToLeaderboard()) return;
    if (m_registerTask) {
        if (!m_registerTask->IsCompleted()) return;
        m_registerTask = nullptr;
        m_pauseAfterFailures.OnResult(/*isSuccess*/ false, m_gameEvent.UtcNow());
    }
    const bool isOnline = m_gameEvent.Service().Setup().gameManagerService.AuthenticatedAndOnline();
    if (!isOnline || !m_pauseAfterFailures.IsOver(m_gameEvent.UtcNow())) return;
    m_registerTask = CreateRegisterTask();
    m_gameEvent.Tasks().EnqueueTask(m_registerTask);
}

}  // namespace events
