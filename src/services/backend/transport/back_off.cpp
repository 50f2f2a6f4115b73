#include "services/backend/transport/back_off.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/random.h"

namespace backend {

using engine::DateTime;
using engine::TimeSpan;

namespace {

// Clamps the value; when the limits contradict each other, the maximum holds.
double Clamp(double value, std::int64_t minimum, std::int64_t maximum) {
    return std::min(std::max(static_cast<double>(minimum), value), static_cast<double>(maximum));
}

double Doubled(std::int64_t seconds, std::uint32_t times) {
    return std::ldexp(static_cast<double>(seconds), static_cast<int>(std::min(times, 63u)));
}

}  // namespace

DateTime BackOffFunctions::LinearBackOff(DateTime lastAttempt, std::uint32_t attemptNumber, std::int64_t minTime, std::int64_t maxTime,
                                         std::int64_t stepTime) {
    return lastAttempt + TimeSpan::Seconds(Clamp(static_cast<double>(stepTime) * attemptNumber, minTime, maxTime));
}

DateTime BackOffFunctions::ExponentialBackOff(DateTime lastAttempt, std::uint32_t attemptNumber, std::int64_t minTime,
                                              std::int64_t maxTime) {
    return lastAttempt + TimeSpan::Seconds(Clamp(Doubled(minTime, attemptNumber), minTime, maxTime));
}

DateTime BackOffFunctions::FullJitterBackOff(DateTime lastAttempt, std::uint32_t attemptNumber, std::int64_t baseDelay,
                                             std::int64_t maxTime, engine::Random& random) {
    const double cap = Clamp(Doubled(baseDelay, attemptNumber), 0, std::clamp<std::int64_t>(maxTime, 0, std::numeric_limits<int>::max()));
    return lastAttempt + TimeSpan::Seconds(random.Int(static_cast<int>(cap)));
}

BackOffTracker BackOffTracker::CreateBackOffTrackerLinear(std::int64_t minTime, std::int64_t maxTime, std::int64_t stepTime) {
    return BackOffTracker(
        [=](DateTime time, std::uint32_t n) { return BackOffFunctions::LinearBackOff(time, n, minTime, maxTime, stepTime); });
}

BackOffTracker BackOffTracker::CreateBackOffTrackerExponential(std::int64_t minTime, std::int64_t maxTime) {
    return BackOffTracker([=](DateTime time, std::uint32_t n) { return BackOffFunctions::ExponentialBackOff(time, n, minTime, maxTime); });
}

BackOffTracker BackOffTracker::CreateBackOffTrackerFullJitter(std::int64_t minTime, std::int64_t maxTime, engine::Random& random) {
    return BackOffTracker(
        [=, &random](DateTime time, std::uint32_t n) { return BackOffFunctions::FullJitterBackOff(time, n, minTime, maxTime, random); });
}

void BackOffTracker::TrackAttemptFailed(std::string_view key, DateTime time) {
    AttemptInfo& info = m_failedAttempts[key];
    info.nextAttemptTime = m_backOffFunction(time, ++info.attemptNumber);
}

}  // namespace backend
