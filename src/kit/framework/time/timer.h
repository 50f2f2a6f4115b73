#pragma once

#include <string>

#include "kit/framework/time/time_provider.h"

namespace framework {

// A start and a duration, read against the trusted time whenever somebody asks; nothing ticks. Cool-downs and boosts keep
// their four values in the player's account and so go on while the app is closed.
class ITimer {
public:
    virtual ~ITimer() = default;

    virtual std::string Name() const = 0;
    // When the timer was started; year 1 while it has not.
    virtual engine::DateTime StartTime() const = 0;
    virtual engine::TimeSpan Duration() const = 0;
    // When the pause began; year 1 unless the timer is paused.
    virtual engine::DateTime PausedSince() const = 0;
    // The length of all pauses that have ended.
    virtual engine::TimeSpan TimePaused() const = 0;

    virtual engine::TimeSpan TimeElapsed() const = 0;
    // The time that is left; below zero once the timer has expired.
    virtual engine::TimeSpan TimeRemaining() const = 0;
    // When the timer expires; year 1 while it has not started or is paused.
    virtual engine::DateTime ExpiryTime() const = 0;
    virtual engine::DateTime Now() const = 0;
    virtual bool Started() const = 0;
    virtual bool Running() const = 0;
    virtual bool Paused() const = 0;
    virtual bool Expired() const = 0;

    // Sets the duration; false when nothing changes.
    virtual bool SetDuration(engine::TimeSpan duration) = 0;
    // Starts the timer from now on. An old pause goes on; Reset ends it.
    virtual bool Start() = 0;
    virtual bool Pause() = 0;
    virtual bool Resume() = 0;
    // Takes the timer back to not started; the duration stays.
    virtual void Reset() = 0;
    // Resets the timer and deletes its stored values.
    virtual void Destroy() = 0;

    virtual std::string DebugString() const = 0;
};

// A timer without its storage: a derived class keeps the four values.
class TimerBase : public ITimer {
public:
    TimerBase(std::string name, const ITimeProvider& timeProvider) : m_name(std::move(name)), m_timeProvider(timeProvider) {}

    std::string Name() const override { return m_name; }
    engine::TimeSpan TimeElapsed() const override;
    engine::TimeSpan TimeRemaining() const override { return Duration() - TimeElapsed(); }
    engine::DateTime ExpiryTime() const override;
    engine::DateTime Now() const override { return m_timeProvider.UtcNow(); }
    bool Started() const override { return StartTime().ticks != 0; }
    bool Running() const override { return Started() && !Paused() && !Expired(); }
    bool Paused() const override { return PausedSince().ticks != 0; }
    bool Expired() const override { return Started() && TimeElapsed() >= Duration(); }

    bool SetDuration(engine::TimeSpan duration) override;
    bool Start() override;
    bool Pause() override;
    bool Resume() override;
    void Reset() override;
    void Destroy() override {}
    std::string DebugString() const override;

protected:
    const ITimeProvider& TimeProvider() const { return m_timeProvider; }
    virtual void StoreStartTime(engine::DateTime time) = 0;
    virtual void StoreDuration(engine::TimeSpan duration) = 0;
    virtual void StorePausedSince(engine::DateTime time) = 0;
    virtual void StoreTimePaused(engine::TimeSpan paused) = 0;

private:
    const std::string m_name;
    const ITimeProvider& m_timeProvider;
};

class TimerUtils {
public:
    // Makes a timer that is running or paused longer; starts any other with the duration.
    static void InitializeOrExtendTimer(ITimer& timer, engine::TimeSpan duration);
};

}  // namespace framework
