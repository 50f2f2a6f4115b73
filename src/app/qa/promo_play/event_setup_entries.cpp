#include "app/qa/promo_play/event_setup_entries.h"

#include <fmt/core.h>

#include "app/qa/promo_play/event_config.h"
#include "engine/app/engine.h"
#include "engine/base/text.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/input/input.h"
#include "engine/ui/text_field.h"
#include "engine/ui/widget_events.h"

namespace qa {

namespace {

const engine::Registered<DateTimeEntry> s_dateTimeEntry;
const engine::Registered<DurationEntry> s_durationEntry;
const engine::Registered<TabNavigationHelper> s_tabNavigationHelper;

std::string EnsureTwoDigits(int part) { return fmt::format("{:02}", part); }

}  // namespace

void DateTimeEntry::Describe(engine::Fields& f) {
    f("YearInput", m_yearInput)("MonthInput", m_monthInput)("DayInput", m_dayInput);
    f("HourInput", m_hourInput)("MinuteInput", m_minuteInput)("SecondInput", m_secondInput);
}

void DateTimeEntry::SetDateTime(engine::DateTime dateTime) {
    const engine::CalendarDate date = dateTime.Calendar();
    m_yearInput->SetText(std::to_string(date.year));
    m_monthInput->SetText(EnsureTwoDigits(date.month));
    m_dayInput->SetText(EnsureTwoDigits(date.day));
    m_hourInput->SetText(EnsureTwoDigits(date.hour));
    m_minuteInput->SetText(EnsureTwoDigits(date.minute));
    m_secondInput->SetText(EnsureTwoDigits(date.second));
}

std::string DateTimeEntry::GetDateTime() const {
    return fmt::format("{}-{}-{}T{}:{}:{}.000Z", m_yearInput->Text(), m_monthInput->Text(), m_dayInput->Text(), m_hourInput->Text(),
                       m_minuteInput->Text(), m_secondInput->Text());
}

engine::DateTime DateTimeEntry::GetDateTimeAsDateTime() const {
    const std::string text = GetDateTime();
    const std::optional<engine::DateTime> time = engine::DateTime::Parse(text);
    if (!time) throw engine::Error(text + " is no date and time");
    return *time;
}

void DurationEntry::Describe(engine::Fields& f) { f("SecondsInput", m_secondsInput); }

void DurationEntry::SetDuration(int seconds) { m_secondsInput->SetText(std::to_string(seconds)); }

std::optional<std::string> DurationEntry::TryGetDurationAsDurationString() const {
    return qa::TryGetDurationAsDurationString(engine::ParseInt(engine::Trim(m_secondsInput->Text())).value_or(-1));
}

void TabNavigationHelper::RegisterInputFields(const engine::List<engine::TextField*>& inputs) {
    m_selectables.insert(m_selectables.end(), inputs.begin(), inputs.end());
}

std::optional<std::size_t> TabNavigationHelper::IsAnyFocused() const {
    for (std::size_t i = 0; i < m_selectables.size(); ++i) {
        if (m_selectables[i]->IsEditing()) return i;
    }
    return std::nullopt;
}

void TabNavigationHelper::OnUpdate() {
    for (const engine::InputEvent& event : GetEngine().GetInput().Events()) {
        if (event.kind != engine::InputKind::KeyDown || static_cast<engine::Key>(event.number) != engine::Key::Tab) continue;
        const std::optional<std::size_t> focused = IsAnyFocused();
        if (!focused) return;
        const std::size_t count = m_selectables.size();
        const std::size_t next = (*focused + (event.isShift ? count - 1 : 1)) % count;
        GetEngine().GetWidgetEvents().Select(m_selectables[next]->Object());
    }
}

}  // namespace qa
