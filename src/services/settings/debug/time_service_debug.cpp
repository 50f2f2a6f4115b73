#include "services/settings/debug/time_service_debug.h"

#include <fmt/core.h>

#include "engine/app/device_clock.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/dropdown.h"
#include "services/settings/time_service.h"

namespace settings {

namespace {

const engine::Registered<TimeOffsetUnitPanel> s_timeOffsetUnitPanel;
const engine::Registered<TimeServiceDebug> s_timeServiceDebug;
const engine::Registered<TimeServicePage> s_timeServicePage;

constexpr int k_minuteInSeconds = 60, k_hourInSeconds = 3600, k_dayInSeconds = 86'400;

struct TimeStep {
    const char* label;
    int amount;
};

constexpr TimeStep k_offsetSteps[]{{"Seconds", 1},
                                   {"10 Seconds", 10},
                                   {"Minute", k_minuteInSeconds},
                                   {"10 Minutes", 10 * k_minuteInSeconds},
                                   {"Hour", k_hourInSeconds},
                                   {"Day", k_dayInSeconds},
                                   {"Week", 7 * k_dayInSeconds}};
constexpr TimeStep k_multiplierSteps[]{{"x1", 1}, {"x2", 2}, {"x10", 10}};

std::string ClockText(engine::DateTime time) {
    const engine::CalendarDate at = time.Calendar();
    return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", at.year, at.month, at.day, at.hour, at.minute, at.second);
}

}  // namespace

void TimeOffsetUnitPanel::Describe(engine::Fields& f) {
    f("Label", m_label)("Add", &TimeOffsetUnitPanel::Add)("Subtract", &TimeOffsetUnitPanel::Subtract);
}

void TimeOffsetUnitPanel::Init(std::string label, std::function<void()> addOffset, std::function<void()> subtractOffset) {
    m_label->SetText(std::move(label));
    m_addOffset = std::move(addOffset);
    m_subtractOffset = std::move(subtractOffset);
}

void TimeServiceDebug::Describe(engine::Fields& f) {
    f("RemoteUtcTimeText", m_remoteUtcTimeText)("SystemUtcTimeText", m_systemUtcTimeText)("SystemNowTimeText", m_systemNowTimeText);
    f("TimeAtLastSyncText", m_timeAtLastSyncText)("UptimeAtLastSyncText", m_uptimeAtLastSyncText)("TimeTypeText", m_timeTypeText);
    f("CurrentUptimeText", m_currentUptimeText)("CurrentOffset", m_currentOffset);
    f("TimeMultiplierFactorLabel", m_timeMultiplierFactorLabel)("TimeMultiplierFactorOffset", m_timeMultiplierFactorOffset);
    f("RowTemplate", m_rowTemplate)("TimeOffsetParent", m_timeOffsetParent)("TimeMultiplierParent", m_timeMultiplierParent);
    f("SaveModeDropdown", m_saveModeDropdown);
    f("ClearOffset", &TimeServiceDebug::ClearOffset)("ClearMultiplier", &TimeServiceDebug::ClearMultiplier);
}

void TimeServiceDebug::OnStarted() {
    m_timeService = *foundation::ServiceManager::Get<TimeService>();
    for (const auto& [label, amount] : k_offsetSteps) AddRow(*m_timeOffsetParent, label, amount, [this](int step) { AddOffset(step); });
    for (const auto& [label, amount] : k_multiplierSteps) {
        AddRow(*m_timeMultiplierParent, label, amount, [this](int step) { UpdateMultiplierFactor(step); });
    }
    m_saveModeDropdown->SetOptions({TimeOffsetHandler::k_saveModeNone, TimeOffsetHandler::k_saveModeDatastore});
    m_saveModeDropdown->SetValueSilently(m_saveModeDropdown->Options().IndexOf(m_timeService->OffsetHandler().GetSaveMode()));
    m_saveModeDropdown->Changed().Add(this, &TimeServiceDebug::SetSetSaveMode);
}

void TimeServiceDebug::AddRow(engine::SceneObject& parent, const char* label, int step, std::function<void(int)> apply) {
    engine::SceneObject& row = Object().GetStage().Create(*m_rowTemplate, &parent);
    row.SetName(label);
    row.Find<TimeOffsetUnitPanel>()->Init(label, [=] { apply(step); }, [=] { apply(-step); });
}

void TimeServiceDebug::AddOffset(std::int64_t seconds) { m_timeService->OffsetHandler().UptimeDebugOffset += seconds; }

void TimeServiceDebug::ClearOffset() { m_timeService->OffsetHandler().UptimeDebugOffset = 0; }

void TimeServiceDebug::UpdateMultiplierFactor(int amount) { m_timeService->OffsetHandler().TimeMultiplierFactor += amount; }

void TimeServiceDebug::ClearMultiplier() {
    m_timeService->OffsetHandler().TimeMultiplierFactor = 0;
    m_timeService->OffsetHandler().TimeMultiplierOffset = 0;
}

void TimeServiceDebug::SetSetSaveMode(int index) { m_timeService->OffsetHandler().SetSaveMode(m_saveModeDropdown->Options()[index]); }

std::string TimeServiceDebug::FormatOffsetAsHumanReadableString(std::int64_t seconds) {
    std::string text;
    for (const auto& [letter, length] : {TimeStep{"D", k_dayInSeconds}, {"H", k_hourInSeconds}, {"M", k_minuteInSeconds}, {"S", 1}}) {
        if (seconds / length != 0) text += fmt::format("{}{} ", seconds / length, letter);
        seconds %= length;
    }
    return text;
}

void TimeServiceDebug::OnUpdate() {
    if (!m_timeService) return;
    const engine::IDeviceClock& device = GetEngine().Clock();
    m_remoteUtcTimeText->SetText(ClockText(m_timeService->UtcNow()));
    m_systemUtcTimeText->SetText(ClockText(device.UtcNow()));
    m_systemNowTimeText->SetText(ClockText(device.UtcNow() + device.UtcOffset()));
    m_timeAtLastSyncText->SetText("Time At Last Sync: " + ClockText(m_timeService->TimeAtLastSync()));
    m_uptimeAtLastSyncText->SetText(fmt::format("Uptime At Last Sync: {}", m_timeService->UptimeAtLastSync()));
    m_timeTypeText->SetText("Time Type: " + engine::EnumName(m_timeService->TimeType()));
    m_currentUptimeText->SetText(fmt::format("Current Uptime: {}", m_timeService->CurrentUptime()));

    const TimeOffsetHandler& offsets = m_timeService->OffsetHandler();
    m_currentOffset->SetText(offsets.UptimeDebugOffset == 0 ? "No Offset" : FormatOffsetAsHumanReadableString(offsets.UptimeDebugOffset));
    m_timeMultiplierFactorLabel->SetText(fmt::format("Multiplier Factor: {}", offsets.TimeMultiplierFactor));
    m_timeMultiplierFactorOffset->SetText("Offset: " + FormatOffsetAsHumanReadableString(offsets.TimeMultiplierOffset));
}

}  // namespace settings
