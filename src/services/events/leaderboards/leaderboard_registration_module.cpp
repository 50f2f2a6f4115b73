#include "services/events/leaderboards/leaderboard_registration_module.h"

#include "kit/framework/time/pause.h"
#include "services/events/event.h"

namespace events {

void LeaderboardRegistrationModule::AttemptLeaderboardRegistration() {
    if (!m_eligibleToRegisterMethod()) return;
    if (IsRegisteredToLeaderboard()) {
        m_registrationComplete = true;
    } else if (!m_registerTask || m_registerTask->IsCompleted()) {
        ReplaceRegisterTask();
    }
}

// A task that is run again would go on telling of its last run, so each try has its own.
void LeaderboardRegistrationModule::ReplaceRegisterTask() {
    m_registerTask = CreateRegisterTask();
    m_registrationTimer.reset();
}

void LeaderboardRegistrationModule::UpdateLeaderboardRegistration() {
    if (!m_registerTask) return;
    const engine::DateTime now = m_gameEvent.UtcNow();
    const auto pause = engine::TimeSpan::Seconds(k_registrationAttemptCooldown);
    if (!m_registrationTimer) {
        m_registrationTimer = now + pause;
        m_gameEvent.Tasks().EnqueueTask(m_registerTask);
    } else if (m_registerTask->IsCompleted() && m_registerTask->Output().Result != TaskWrapperResult::Succeeded &&
               framework::IsPauseOver(now, *m_registrationTimer, pause)) {
        ReplaceRegisterTask();
    }
    if (IsRegisteredToLeaderboard()) m_registrationComplete = true;
}

}  // namespace events
