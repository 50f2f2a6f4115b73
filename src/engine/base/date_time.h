#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A signed length of time in ticks of 100 ns.
struct TimeSpan {
    static constexpr std::int64_t k_ticksPerMillisecond = 10'000;
    static constexpr std::int64_t k_ticksPerSecond = 10'000'000;
    static constexpr std::int64_t k_ticksPerDay = 86'400 * k_ticksPerSecond;

    std::int64_t ticks = 0;

    // Some seconds as a length of time. One that does not fit becomes the longest possible.
    static TimeSpan Seconds(double seconds);
    static TimeSpan Milliseconds(double milliseconds) { return Seconds(milliseconds / 1000); }
    static TimeSpan Minutes(double minutes) { return Seconds(minutes * 60); }
    static TimeSpan Hours(double hours) { return Seconds(hours * 3600); }
    static TimeSpan Days(double days) { return Seconds(days * 86'400); }

    double TotalSeconds() const { return static_cast<double>(ticks) / k_ticksPerSecond; }
    double TotalMilliseconds() const { return static_cast<double>(ticks) / k_ticksPerMillisecond; }

    // The length as text: "[-][d.]hh:mm:ss[.fffffff]".
    std::string ToText() const;
    static std::optional<TimeSpan> Parse(std::string_view text);

    friend auto operator<=>(TimeSpan, TimeSpan) = default;
    // A result that doesn't fit becomes the longest possible time span.
    friend TimeSpan operator+(TimeSpan a, TimeSpan b);
    friend TimeSpan operator-(TimeSpan a, TimeSpan b) { return a + -b; }
    friend TimeSpan operator-(TimeSpan a);
};

enum class DateTimeKind { Unspecified, Utc, Local };

struct CalendarDate {
    int year, month, day;
    int hour, minute, second;
};

// A moment in ticks of 100 ns since the start of year 1, which also means "never set". Comparing looks at the ticks only.
struct DateTime {
    std::int64_t ticks = 0;
    DateTimeKind kind = DateTimeKind::Unspecified;

    static constexpr std::int64_t k_unixEpochTicks = 621'355'968'000'000'000;
    static constexpr std::int64_t k_lastTicks = 3'155'378'975'999'999'999;  // the end of year 9999

    static DateTime Utc(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime FromUnixSeconds(std::int64_t seconds);
    std::int64_t ToUnixSeconds() const { return (ticks - k_unixEpochTicks) / TimeSpan::k_ticksPerSecond; }

    CalendarDate Calendar() const;
    DateTime Date() const { return {ticks - ticks % TimeSpan::k_ticksPerDay, kind}; }

    // The moment as text in ISO 8601, ending in "Z" for UTC; a text with another zone is read as that moment in UTC.
    std::string ToText() const;
    static std::optional<DateTime> Parse(std::string_view text);

    friend auto operator<=>(DateTime a, DateTime b) { return a.ticks <=> b.ticks; }
    friend bool operator==(DateTime a, DateTime b) { return a.ticks == b.ticks; }
    // Adding stays within year 1 to 9999.
    friend DateTime operator+(DateTime a, TimeSpan b);
    friend DateTime operator-(DateTime a, TimeSpan b) { return a + -b; }
    friend TimeSpan operator-(DateTime a, DateTime b) { return {a.ticks - b.ticks}; }
};

}  // namespace engine
