#pragma once

#include "engine/base/date_time.h"

namespace foundation {

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

class DateTimeUtils {
public:
    static DayOfWeek GetDayOfWeek(engine::DateTime date) {
        // Year 1 began on a Monday.
        return static_cast<DayOfWeek>((date.ticks / engine::TimeSpan::k_ticksPerDay + 1) % 7);
    }

    // Midnight of the next day with that name, which may be the date's own, and so many weeks later.
    static engine::DateTime GetDayOfWeekOnOrAfterWithWeekOffset(engine::DateTime date, DayOfWeek day, int weeks) {
        const int ahead = (static_cast<int>(day) - static_cast<int>(GetDayOfWeek(date)) + 7) % 7;
        return date.Date() + engine::TimeSpan::Days(ahead + 7 * weeks);
    }
};

}  // namespace foundation
