#pragma once

namespace qa {

// Measures how smoothly the game runs.
class IPerformanceTracker {
public:
    virtual ~IPerformanceTracker() = default;
    // Switched off where hitches are expected, as during a change of scenes.
    virtual bool PerformanceTrackerEnabled() const = 0;
    virtual void SetPerformanceTrackerEnabled(bool enabled) = 0;
};

}  // namespace qa
