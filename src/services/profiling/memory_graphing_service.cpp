/*
 * Records memory figures and counts of loaded objects over time, and mails them as JSON. A Tracker
 * joins a function that reads one measure with the log of its values, and the service owns the
 * trackers. HandleUpdate feeds them at an interval and CaptureEvent at a named event; both do
 * nothing until the remote settings switch them on. The settings are read in the constructor and
 * again whenever they are updated.
 */
#include "services/profiling/memory_graphing_service.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/stage.h"
#include "engine/sound/sound_clip.h"
#include "kit/debug/mail_report.h"
#include "kit/foundation/json.h"
#include "kit/profiling/app_memory_usage.h"
#include "services/profiling/profiling_settings_models.h"
#include "services/settings/iremote_settings_service.h"

namespace profiling {

namespace {

// Gives the full report an outer object with a "trackers" list; the mail for a single tracker has
// the bare TrackerLog instead.
struct MemoryReportFormat {
    engine::List<TrackerLog> trackers;

    void Describe(engine::Fields& f) { f("trackers", trackers); }
};

// Whole megabytes, with the rest cut off: 1,572,864 bytes give 1. Smaller changes may thus leave
// the value equal, and CaptureValue then keeps no entry.
constexpr std::int64_t InMegabytes(std::int64_t bytes) { return bytes / 1'048'576; }

std::int64_t CountObjects(const engine::List<engine::SceneObject*>& objects) {
    std::int64_t count = 0;
    // Counts each object and everything below it: a root with two children, one of which has a
    // child itself, gives 4. An empty list ends the recursion.
    for (const engine::SceneObject* object : objects) count += 1 + CountObjects(object->Children());
    return count;
}

}  // namespace

Tracker Tracker::OfProcessMemory() {
    // PSS charges memory shared between processes to each of them in part. AddOwnTrackers doesn't
    // include this measure, so whoever wants it passes it in with the extra trackers.
    return {[] { return InMegabytes(AppMemoryUsage::CaptureAppMemoryUsage().AndroidTotalPssBytes); }, "Memory of the process", "MB"};
}

void TrackedValue::Describe(engine::Fields& f) { f("timeInSeconds", timeInSeconds)("value", value)("eventID", eventID); }

void TrackerLog::Describe(engine::Fields& f) { f("trackedValues", trackedValues)("description", description); }

void Tracker::CaptureValue(float time) {
    const std::int64_t value = m_updateFunction();
    // The first value is kept without a comparison, as back() needs an entry. Readings of 50, 50
    // and 52 leave two entries, so neighbouring columns of a graph can be more than one interval
    // apart.
    if (TrackedValues().empty() || TrackedValues().back().value != value) Add(value, "", time);
}

void Tracker::CaptureValueWithEventID(std::string eventID, float time) { Add(m_updateFunction(), std::move(eventID), time); }

void Tracker::Add(std::int64_t value, std::string eventID, float time) {
    // The limits start at the opposite ends of the number range, so the first value sets both.
    // Every value enters the log here, which keeps the limits in step with it.
    m_minValue = std::min(m_minValue, value);
    m_maxValue = std::max(m_maxValue, value);
    m_log.trackedValues.push_back({time, value, std::move(eventID)});
}

MemoryGraphingService::MemoryGraphingService(engine::Engine& engine, settings::IRemoteSettingsService& remoteSettingsService,
                                             engine::List<Tracker> extraTrackers)
    : m_engine(engine), m_remoteSettingsService(remoteSettingsService), m_trackers(std::move(extraTrackers)) {
    AddOwnTrackers();
    ReadSettings();
    // Settings that are already there have been read above; this catches the later ones.
    remoteSettingsService.OnRemoteSettingsUpdated.Add(this, &MemoryGraphingService::ReadSettings);
}

void MemoryGraphingService::AddOwnTrackers() {
    const auto addCount = [&](std::string what, Tracker::Reader count) { m_trackers.Add({std::move(count), std::move(what), ""}); };
    // The readers for the counts hold this service, so a copy of such a tracker must not be read
    // once the service is gone.
    addCount("Scene objects", [this] { return CountObjects(m_engine.GetStage().Roots()); });
    addCount("Sounds", [this] { return std::ssize(m_engine.GetAssets().Held<engine::SoundClip>()); });
    addCount("Textures", [this] { return std::ssize(m_engine.GetAssets().Held<engine::Sprite>()); });

    const auto addMemory = [&](std::string what, std::int64_t (*bytes)(const AppMemoryUsage&)) {
        // The function pointer is captured by value, because the reader outlives this call.
        m_trackers.Add({[bytes] { return InMegabytes(bytes(AppMemoryUsage::CaptureHeap())); }, std::move(what), "MB"});
    };
    addMemory("Reserved memory", [](const AppMemoryUsage& heap) { return heap.ManagedAllocatedBytes; });
    addMemory("Allocated memory", [](const AppMemoryUsage& heap) { return heap.ManagedHeapUsedBytes; });
    // Subtracts in bytes and rounds afterwards, so the result can differ by one from the
    // difference of the two measures above: 10.6 less 5.7 gives 4, not 10 less 5.
    addMemory("Reserved but not allocated",
              [](const AppMemoryUsage& heap) { return heap.ManagedAllocatedBytes - heap.ManagedHeapUsedBytes; });
}

void MemoryGraphingService::ReadSettings() {
    const auto model = m_remoteSettingsService.GetDataModelCopy<MemoryGraphingServiceOTASettings>();
    // Without a model the present values stay, which at the start means that nothing is captured.
    if (!model) return;
    m_intervalCapturingEnabled = model->intervalCaptureEnabled;
    m_eventCapturingEnabled = model->eventCaptureEnabled;
    m_captureIntervalSeconds = model->captureIntervalSeconds;
}

float MemoryGraphingService::Now() const { return static_cast<float>(m_engine.Time().RealNow()); }

void MemoryGraphingService::HandleUpdate(float dt) {
    // Time also adds up while interval capturing is off, so the first capture can follow at once
    // when it is switched on.
    m_currentInterval += dt;
    if (!m_intervalCapturingEnabled || m_currentInterval < m_captureIntervalSeconds) return;
    // Starts again from 0 and drops the excess, so one very long frame leads to a single capture,
    // not to several in a row.
    m_currentInterval = 0;
    for (Tracker& tracker : m_trackers) tracker.CaptureValue(Now());
}

void MemoryGraphingService::CaptureEvent(const std::string& eventID) {
    if (!m_eventCapturingEnabled) return;
    for (Tracker& tracker : m_trackers) tracker.CaptureValueWithEventID(eventID, Now());
}

void MemoryGraphingService::SendMemoryReport() const {
    MemoryReportFormat report;
    for (const Tracker& tracker : m_trackers) report.trackers.Add(tracker.Log());
    SendTrackedLogs(foundation::Json::Serialize(report, /*formatted*/ true));
}

void MemoryGraphingService::SendTrackerLogsAsJson(const Tracker& tracker) const {
    SendTrackedLogs(foundation::Json::Serialize(tracker.Log(), /*formatted*/ true));
}

void MemoryGraphingService::SendTrackedLogs(const std::string& json) const {
    debug::OpenMailReport(m_engine.GetScreen(), "Tracker logs", json);
}

}  // namespace profiling
