#pragma once

#include <functional>
#include <string>

#include "engine/base/date_time.h"
#include "kit/foundation/texts/languages.h"
#include "kit/foundation/texts/text_template.h"

namespace foundation {

// Writes durations as texts, for timers and countdowns.
class TimeLocalisationManager {
public:
    enum class TimeFormatType {
        Default,               // the same as LongVariable
        CompactMinuteSecond,   // 123:04
        CompactVariable,       // 2:03:04 or 03:04
        LongHourMinuteSecond,  // 2:03:04
        LongMinuteSecond,      // 123m 04s
        LongVariable,          // 1d 2h 3m, 2h 03m, 3m 04s: without parts that are zero
        ShortVariable,         // 1d 2h, 2h 3m, 3m 4s: the two largest parts
        Custom                 // as CustomTimeSpanDel words it
    };
    using CustomTimeSpanLocalisationDel = std::function<std::string(engine::TimeSpan)>;

    static constexpr TimeFormatType DefaultTimeFormatType = TimeFormatType::LongVariable;

    // Words a duration in the format CustomTimeSpan. Set it just before a text in that format is asked for.
    CustomTimeSpanLocalisationDel CustomTimeSpanDel;

    // Writes a duration; throws when the language's time table lacks a text.
    std::string LocaliseTimeSpan(engine::TimeSpan duration, TimeFormatType format = TimeFormatType::Default) const;

    std::string LocaliseTimeSpanLongVariable(engine::TimeSpan duration, bool showDays) const;
    std::string LocaliseTimeSpanShortVariable(engine::TimeSpan duration) const;
    std::string LocaliseTimeSpanCompactMinuteSecond(engine::TimeSpan duration) const;
    std::string LocaliseTimeSpanCompactVariable(engine::TimeSpan duration) const;
    std::string LocaliseTimeSpanLongHMS(engine::TimeSpan duration) const;
    std::string LocaliseTimeSpanLongMinuteSecond(engine::TimeSpan duration) const;

    void LoadAssets(const LanguagePtr& language);

private:
    std::string FormatKey(std::string_view key, const TextParameters& values) const;

    LocalisationTable m_localisationStrings;
};

}  // namespace foundation
