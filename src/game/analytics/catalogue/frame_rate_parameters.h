#pragma once

#include "kit/profiling/performance_tracker.h"
#include "services/analytics/property_value.h"

namespace analytics {

// Adds how long the player waited and how smoothly the game ran, all as texts.
inline void AddLoadTimeAndFrameRates(Properties& parameters, double loadSeconds, const profiling::PerformanceTracker& tracker) {
    parameters.Set("load_time", PropertyValue(loadSeconds).ToText());
    parameters.Set("framerate_mean", PropertyValue(tracker.CalculateFrameRateMean()).ToText());
    for (const int percentile : {1, 5, 50}) {
        parameters.Set("framerate_p" + std::to_string(percentile),
                       PropertyValue(tracker.CalculateFrameRatePercentile(percentile)).ToText());
    }
}

}  // namespace analytics
