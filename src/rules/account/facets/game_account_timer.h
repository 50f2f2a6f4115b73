#pragma once

#include <memory>
#include <string>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "kit/framework/time/monitored_timer.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace account {

// A timer that travels with the player: lives without end, cool-downs. It keeps its values in the account and so goes on
// while the app is closed.
class GameAccountTimer : public framework::TimerBase {
public:
    // A stored timer of that name goes on, if there is one.
    GameAccountTimer(std::string name, foundation::IBufferedDataProvider& account, const framework::ITimeProvider& timeProvider,
                     bool isUtcTime);
    // Goes on with a stored timer; none when no timer of that name was ever started or reset.
    static std::unique_ptr<GameAccountTimer> TryLoad(const std::string& name, foundation::IBufferedDataProvider& account,
                                                     const framework::ITimeProvider& timeProvider);

    // Whether the timer was made with `isUtcTime`. That makes no difference, as all timers run on UTC.
    bool IsUtcTime() const { return m_isUtcTime; }

    // Corrects a timer that seems to have started in the future, because the time was put right since. The correction makes no
    // timer longer.
    void FollowTime();

    engine::DateTime StartTime() const override;
    engine::TimeSpan Duration() const override;
    engine::DateTime PausedSince() const override;
    engine::TimeSpan TimePaused() const override;
    void Destroy() override;

protected:
    void StoreStartTime(engine::DateTime time) override;
    void StoreDuration(engine::TimeSpan duration) override;
    void StorePausedSince(engine::DateTime time) override;
    void StoreTimePaused(engine::TimeSpan paused) override;

private:
    foundation::IBufferedDataProvider& m_gameAccount;
    const bool m_isUtcTime;
    const std::string m_startTimeKey;
    const std::string m_pausedSinceKey;
    const std::string m_timePausedKey;
    const std::string m_durationKey;
    const std::string m_isUTCKey;
};

// Hands out the account's timers, always the same one for a name.
class GameAccountTimerManager {
public:
    GameAccountTimerManager(foundation::IBufferedDataProvider& account, const framework::ITimeProvider& timeProvider)
        : m_gameAccount(account), m_timeProvider(timeProvider) {}

    framework::MonitoredTimer& GetOrCreateTimer(const std::string& name, bool isUtcTime = true);
    // Makes no new timer: none when no timer of that name was ever started or reset.
    engine::Maybe<framework::MonitoredTimer> TryGetTimer(const std::string& name);

private:
    struct Timer {
        explicit Timer(std::unique_ptr<GameAccountTimer> loaded) : stored(std::move(loaded)) {}
        std::unique_ptr<GameAccountTimer> stored;
        framework::MonitoredTimer monitored{*stored};
    };

    engine::Maybe<framework::MonitoredTimer> FindKept(const std::string& name);
    framework::MonitoredTimer& Keep(const std::string& name, std::unique_ptr<GameAccountTimer> timer);

    foundation::IBufferedDataProvider& m_gameAccount;
    const framework::ITimeProvider& m_timeProvider;
    engine::OrderedMap<std::string, std::unique_ptr<Timer>> m_timers;
};

}  // namespace account
