#pragma once

#include <functional>

#include "engine/base/list.h"
#include "engine/base/living.h"
#include "kit/foundation/service_manager.h"

namespace engine {
class Engine;
class Fields;
}  // namespace engine

namespace settings {
class IRemoteSettingsService;
}

namespace profiling {

struct TrackedValue {
    float timeInSeconds = 0;  // when the value was taken, since the start of the app
    std::int64_t value = 0;
    std::string eventID;  // the event at which the value was taken; empty when it was taken by the clock

    void Describe(engine::Fields& f);
};

// All values of one measure, in the form in which testers mail them.
struct TrackerLog {
    engine::List<TrackedValue> trackedValues;
    std::string description;

    void Describe(engine::Fields& f);
};

// Follows one measure.
class Tracker {
public:
    using Reader = std::function<std::int64_t()>;

    Tracker(Reader updateFunction, std::string description, std::string measurementDenominator)
        : m_updateFunction(std::move(updateFunction)),
          m_log{{}, std::move(description)},
          m_measurementDenominator(std::move(measurementDenominator)) {}

    // A tracker of all the memory that the game takes of the device.
    static Tracker OfProcessMemory();

    // Reads the measure, and keeps its value if it differs from the last one kept.
    void CaptureValue(float time);
    // Reads the measure and always keeps its value.
    void CaptureValueWithEventID(std::string eventID, float time);

    const std::string& Description() const { return m_log.description; }
    // The unit, such as "MB".
    const std::string& MeasurementDenominator() const { return m_measurementDenominator; }
    const engine::List<TrackedValue>& TrackedValues() const { return m_log.trackedValues; }
    std::int64_t MinValue() const { return m_minValue; }
    std::int64_t MaxValue() const { return m_maxValue; }
    const TrackerLog& Log() const { return m_log; }

private:
    void Add(std::int64_t value, std::string eventID, float time);

    Reader m_updateFunction;
    TrackerLog m_log;
    std::string m_measurementDenominator;
    std::int64_t m_minValue = std::numeric_limits<std::int64_t>::max();
    std::int64_t m_maxValue = std::numeric_limits<std::int64_t>::min();
};

// Follows for testers how much memory the game takes and what it has loaded. The remote settings tell when it looks.
class MemoryGraphingService : public foundation::IService, public engine::Living {
public:
    // The service's own measures come after the extra ones.
    MemoryGraphingService(engine::Engine& engine, settings::IRemoteSettingsService& remoteSettingsService,
                          engine::List<Tracker> extraTrackers = {});

    const engine::List<Tracker>& Trackers() const { return m_trackers; }

    void HandleUpdate(float dt) override;
    // Notes every measure under the name of what has just happened, if the settings want that.
    void CaptureEvent(const std::string& eventID);

    // Mails all measures, or a single one.
    void SendMemoryReport() const;
    void SendTrackerLogsAsJson(const Tracker& tracker) const;

private:
    void AddOwnTrackers();
    void ReadSettings();
    float Now() const;
    void SendTrackedLogs(const std::string& json) const;

    engine::Engine& m_engine;
    const settings::IRemoteSettingsService& m_remoteSettingsService;
    engine::List<Tracker> m_trackers;
    float m_currentInterval = 0;  // the seconds since the measures were last taken by the clock
    float m_captureIntervalSeconds = 0;
    bool m_intervalCapturingEnabled = false;
    bool m_eventCapturingEnabled = false;
};

}  // namespace profiling
