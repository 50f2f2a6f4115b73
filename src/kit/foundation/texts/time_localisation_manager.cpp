#include "kit/foundation/texts/time_localisation_manager.h"

#include "engine/base/enum_names.h"
#include "engine/base/log.h"

namespace foundation {

namespace {

// A duration cut into its parts, each with the duration's sign, and the whole of it in single units.
struct Parts {
    explicit Parts(engine::TimeSpan duration)
        : totalMinutes(duration.ticks / (60 * engine::TimeSpan::k_ticksPerSecond)),
          totalHours(totalMinutes / 60),
          days(totalHours / 24),
          hours(totalHours % 24),
          minutes(totalMinutes % 60),
          seconds(duration.ticks / engine::TimeSpan::k_ticksPerSecond % 60) {}

    std::int64_t totalMinutes, totalHours;
    std::int64_t days, hours, minutes, seconds;
};

std::string TwoDigits(std::int64_t number) { return FillTemplate("{0:00}", {number}); }

}  // namespace

void TimeLocalisationManager::LoadAssets(const LanguagePtr& language) {
    m_localisationStrings = language ? language->GetTimeSpanFormatStrings().value_or(LocalisationTable()) : LocalisationTable();
}

std::string TimeLocalisationManager::FormatKey(std::string_view key, const TextParameters& values) const {
    const std::string* text = m_localisationStrings.Find(key);
    if (!text) throw engine::Error("The time table has no " + std::string(key));
    return FillTemplate(*text, values);
}

std::string TimeLocalisationManager::LocaliseTimeSpan(engine::TimeSpan duration, TimeFormatType format) const {
    switch (format) {
        case TimeFormatType::Default:
        case TimeFormatType::LongVariable: return LocaliseTimeSpanLongVariable(duration, true);
        case TimeFormatType::CompactMinuteSecond: return LocaliseTimeSpanCompactMinuteSecond(duration);
        case TimeFormatType::CompactVariable: return LocaliseTimeSpanCompactVariable(duration);
        case TimeFormatType::LongHourMinuteSecond: return LocaliseTimeSpanLongHMS(duration);
        case TimeFormatType::LongMinuteSecond: return LocaliseTimeSpanLongMinuteSecond(duration);
        case TimeFormatType::ShortVariable: return LocaliseTimeSpanShortVariable(duration);
        case TimeFormatType::Custom:
            if (!CustomTimeSpanDel) throw engine::Error("Custom template used but no custom localiser installed");
            return CustomTimeSpanDel(duration);
    }
    throw engine::Error("format is out of range: " + engine::EnumName(format));
}

std::string TimeLocalisationManager::LocaliseTimeSpanLongVariable(engine::TimeSpan duration, bool showDays) const {
    const Parts parts(duration);
    if (showDays && parts.days >= 1) return FormatKey("home.timer.d.h.m", {parts.days, parts.hours, parts.minutes});
    if (parts.totalHours >= 1) {
        if (parts.minutes == 0) return FormatKey("home.timer.h", {parts.totalHours});
        return FormatKey("home.timer.h.m", {parts.totalHours, TwoDigits(parts.minutes)});
    }
    if (parts.minutes < 1) return FormatKey("home.timer.s", {parts.seconds});
    if (parts.seconds == 0) return FormatKey("home.timer.m", {parts.minutes});
    return FormatKey("home.timer.m.s", {parts.minutes, TwoDigits(parts.seconds)});
}

std::string TimeLocalisationManager::LocaliseTimeSpanShortVariable(engine::TimeSpan duration) const {
    const Parts parts(duration);
    if (parts.days >= 1) return FormatKey("home.timer.d.h", {parts.days, parts.hours});
    if (parts.totalHours >= 1) return FormatKey("home.timer.h.m", {parts.hours, parts.minutes});
    if (parts.minutes < 1) return FormatKey("home.timer.s", {parts.seconds});
    return FormatKey("home.timer.m.s", {parts.minutes, parts.seconds});
}

std::string TimeLocalisationManager::LocaliseTimeSpanCompactMinuteSecond(engine::TimeSpan duration) const {
    const Parts parts(duration);
    return FormatKey("home.timer.simple.m.s", {parts.totalMinutes, parts.seconds});
}

std::string TimeLocalisationManager::LocaliseTimeSpanCompactVariable(engine::TimeSpan duration) const {
    return Parts(duration).totalHours >= 1 ? LocaliseTimeSpanLongHMS(duration) : LocaliseTimeSpanCompactMinuteSecond(duration);
}

std::string TimeLocalisationManager::LocaliseTimeSpanLongHMS(engine::TimeSpan duration) const {
    const Parts parts(duration);
    return FormatKey("home.timer.simple.h.m.s", {parts.totalHours, parts.minutes, parts.seconds});
}

std::string TimeLocalisationManager::LocaliseTimeSpanLongMinuteSecond(engine::TimeSpan duration) const {
    const Parts parts(duration);
    return FormatKey("home.timer.m.s", {parts.totalMinutes, TwoDigits(parts.seconds)});
}

}  // namespace foundation
