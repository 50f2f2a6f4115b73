#include "rules/account/progress/cooldown_service.h"

namespace account {

framework::MonitoredTimer& CooldownService::RequestCooldown(const std::string& identifier, int durationSeconds) {
    framework::MonitoredTimer& timer = m_gameAccountService.Account().TimerManager().GetOrCreateTimer(identifier);
    timer.SetDuration(engine::TimeSpan::Seconds(durationSeconds));
    timer.Start();
    return timer;
}

engine::Maybe<framework::MonitoredTimer> CooldownService::TryGetCooldown(const std::string& identifier) {
    const auto timer = m_gameAccountService.Account().TimerManager().TryGetTimer(identifier);
    if (!timer) return {};
    timer->CheckForExpiry();
    return timer->Expired() ? nullptr : timer;
}

}  // namespace account
