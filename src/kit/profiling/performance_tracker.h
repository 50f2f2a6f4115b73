#pragma once

#include "kit/framework/services/service.h"

namespace profiling {

// Measures how smoothly the game runs.
class IPerformanceTracker {
public:
    virtual ~IPerformanceTracker() = default;
    // Switched off where hitches are expected, as during a change of scenes.
    virtual bool PerformanceTrackerEnabled() const = 0;
    virtual void SetPerformanceTrackerEnabled(bool enabled) = 0;
};

class PerformanceTracker : public framework::IService, public IPerformanceTracker {
public:
    bool PerformanceTrackerEnabled() const override { return m_enabled; }
    void SetPerformanceTrackerEnabled(bool enabled) override { m_enabled = enabled; }

private:
    bool m_enabled = true;
};

}  // namespace profiling
