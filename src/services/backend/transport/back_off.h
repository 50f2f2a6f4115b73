#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"

namespace engine {
class Random;
}

namespace backend {

// When to try again after the n-th failure in a row. All lengths are seconds.
class BackOffFunctions {
public:
    static engine::DateTime LinearBackOff(engine::DateTime lastAttempt, std::uint32_t attemptNumber, std::int64_t minTime,
                                          std::int64_t maxTime, std::int64_t stepTime);
    // Doubles the delay each time; the first is twice the minimum.
    static engine::DateTime ExponentialBackOff(engine::DateTime lastAttempt, std::uint32_t attemptNumber, std::int64_t minTime,
                                               std::int64_t maxTime);
    // Picks any whole second below the exponential delay, so that devices that failed together don't come back together.
    static engine::DateTime FullJitterBackOff(engine::DateTime lastAttempt, std::uint32_t attemptNumber, std::int64_t baseDelay,
                                              std::int64_t maxTime, engine::Random& random);
};

using BackOffFunction = std::function<engine::DateTime(engine::DateTime failure, std::uint32_t attemptNumber)>;

// Spaces out the attempts at whatever keeps failing, each thing under its own key.
class BackOffTracker {
public:
    explicit BackOffTracker(BackOffFunction backOffFunction) : m_backOffFunction(std::move(backOffFunction)) {}
    static BackOffTracker CreateBackOffTrackerLinear(std::int64_t minTime, std::int64_t maxTime, std::int64_t stepTime);
    static BackOffTracker CreateBackOffTrackerExponential(std::int64_t minTime, std::int64_t maxTime);
    static BackOffTracker CreateBackOffTrackerFullJitter(std::int64_t minTime, std::int64_t maxTime, engine::Random& random);

    void TrackAttemptFailed(std::string_view key, engine::DateTime time);
    void TrackAttemptSuccessful(std::string_view key) { RemoveTracker(key); }
    void RemoveTracker(std::string_view key) { m_failedAttempts.Remove(key); }

    bool HasAttempted(std::string_view key) const { return m_failedAttempts.Contains(key); }
    bool CanMakeAttempt(std::string_view key, engine::DateTime now) const { return !HasAttempted(key) || GetTimeToNextAttempt(key) < now; }
    std::uint32_t GetAttemptsCount(std::string_view key) const { return InfoOf(key).attemptNumber; }
    // When the next attempt may be made: a moment, not a length.
    engine::DateTime GetTimeToNextAttempt(std::string_view key) const { return InfoOf(key).nextAttemptTime; }

private:
    struct AttemptInfo {
        engine::DateTime nextAttemptTime;
        std::uint32_t attemptNumber = 0;
    };

    AttemptInfo InfoOf(std::string_view key) const { return HasAttempted(key) ? m_failedAttempts.At(key) : AttemptInfo{}; }

    engine::OrderedMap<std::string, AttemptInfo> m_failedAttempts;
    BackOffFunction m_backOffFunction;
};

}  // namespace backend
