#include "rules/account/facets/game_account_timer.h"

#include "kit/foundation/account/base_data.h"

namespace account {

namespace {

std::string BuildStartTimeKey(const std::string& name) { return "TimerStarted_" + name; }
std::string BuildIsUTCKey(const std::string& name) { return "TimerIsUTC_" + name; }

}  // namespace

GameAccountTimer::GameAccountTimer(std::string name, foundation::IBufferedDataProvider& account,
                                   const framework::ITimeProvider& timeProvider, bool isUtcTime)
    : TimerBase(name, timeProvider),
      m_gameAccount(account),
      m_isUtcTime(isUtcTime),
      m_startTimeKey(BuildStartTimeKey(name)),
      m_pausedSinceKey("TimerPaused_" + name),
      m_timePausedKey("TimerPauseDuration_" + name),
      m_durationKey("TimerDuration_" + name),
      m_isUTCKey(BuildIsUTCKey(name)) {
    if (!isUtcTime) m_gameAccount.Bools().Set(m_isUTCKey, false);
}

void GameAccountTimer::FollowTime() {
    if (TimeProvider().IsCertain() && !Paused() && StartTime() > Now()) StoreStartTime(Now());
}

std::unique_ptr<GameAccountTimer> GameAccountTimer::TryLoad(const std::string& name, foundation::IBufferedDataProvider& account,
                                                            const framework::ITimeProvider& timeProvider) {
    if (!account.Dates().TryGetValue(BuildStartTimeKey(name))) return nullptr;
    const bool isUtcTime = account.Bools().TryGetValue(BuildIsUTCKey(name)).value_or(true);
    return std::make_unique<GameAccountTimer>(name, account, timeProvider, isUtcTime);
}

engine::DateTime GameAccountTimer::StartTime() const { return m_gameAccount.Dates().GetValueOrDefault(m_startTimeKey); }
engine::TimeSpan GameAccountTimer::Duration() const { return m_gameAccount.Durations().GetValueOrDefault(m_durationKey); }
engine::DateTime GameAccountTimer::PausedSince() const { return m_gameAccount.Dates().GetValueOrDefault(m_pausedSinceKey); }
engine::TimeSpan GameAccountTimer::TimePaused() const { return m_gameAccount.Durations().GetValueOrDefault(m_timePausedKey); }

void GameAccountTimer::StoreStartTime(engine::DateTime time) { m_gameAccount.Dates().Set(m_startTimeKey, time); }
void GameAccountTimer::StoreDuration(engine::TimeSpan duration) { m_gameAccount.Durations().Set(m_durationKey, duration); }
void GameAccountTimer::StorePausedSince(engine::DateTime time) { m_gameAccount.Dates().Set(m_pausedSinceKey, time); }
void GameAccountTimer::StoreTimePaused(engine::TimeSpan paused) { m_gameAccount.Durations().Set(m_timePausedKey, paused); }

void GameAccountTimer::Destroy() {
    m_gameAccount.Dates().TryRemove(m_startTimeKey);
    m_gameAccount.Dates().TryRemove(m_pausedSinceKey);
    m_gameAccount.Durations().TryRemove(m_timePausedKey);
    m_gameAccount.Durations().TryRemove(m_durationKey);
    m_gameAccount.Bools().TryRemove(m_isUTCKey);
}

framework::MonitoredTimer& GameAccountTimerManager::GetOrCreateTimer(const std::string& name, bool isUtcTime) {
    if (const auto timer = FindKept(name)) return *timer;
    return Keep(name, std::make_unique<GameAccountTimer>(name, m_gameAccount, m_timeProvider, isUtcTime));
}

engine::Maybe<framework::MonitoredTimer> GameAccountTimerManager::TryGetTimer(const std::string& name) {
    if (const auto timer = FindKept(name)) return timer;
    auto loaded = GameAccountTimer::TryLoad(name, m_gameAccount, m_timeProvider);
    if (!loaded) return {};
    return Keep(name, std::move(loaded));
}

framework::MonitoredTimer& GameAccountTimerManager::Keep(const std::string& name, std::unique_ptr<GameAccountTimer> timer) {
    auto& kept = m_timers[name];
    kept = std::make_unique<Timer>(std::move(timer));
    return *FindKept(name);
}

engine::Maybe<framework::MonitoredTimer> GameAccountTimerManager::FindKept(const std::string& name) {
    const auto* const timer = m_timers.Find(name);
    if (!timer) return {};
    (*timer)->stored->FollowTime();
    return (*timer)->monitored;
}

}  // namespace account
