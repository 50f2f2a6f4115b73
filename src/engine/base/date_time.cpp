#include "engine/base/date_time.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cstdio>
#include <limits>

#include "engine/base/numbers.h"

namespace engine {

namespace {

constexpr std::int64_t k_unixEpochDay = DateTime::k_unixEpochTicks / TimeSpan::k_ticksPerDay;

// Reads a text piece by piece; one failed piece fails the whole.
class Scanner {
public:
    explicit Scanner(std::string_view text) : m_rest(text) {}

    bool IsDone() const { return m_rest.empty(); }
    bool HasFailed() const { return m_failed; }

    bool Accept(char wanted) {
        if (m_rest.empty() || m_rest.front() != wanted) return false;
        m_rest.remove_prefix(1);
        return true;
    }
    void Expect(char wanted) { m_failed |= !Accept(wanted); }

    std::int64_t Number(std::size_t fewest, std::size_t most) {
        std::size_t digits = 0;
        std::int64_t value = 0;
        while (digits < most && digits < m_rest.size() && m_rest[digits] >= '0' && m_rest[digits] <= '9') {
            value = value * 10 + (m_rest[digits++] - '0');
        }
        m_rest.remove_prefix(digits);
        m_failed |= digits < fewest;
        return value;
    }

    std::int64_t Limited(std::int64_t most) {
        const std::int64_t value = Number(1, 2);
        m_failed |= value > most;
        return value;
    }

    // Digits behind a point, as ticks; further digits than ticks can hold are dropped.
    std::int64_t Fraction() {
        std::int64_t ticks = 0;
        std::int64_t unit = TimeSpan::k_ticksPerSecond;
        bool any = false;
        while (!m_rest.empty() && m_rest.front() >= '0' && m_rest.front() <= '9') {
            unit /= 10;
            ticks += unit * (m_rest.front() - '0');
            m_rest.remove_prefix(1);
            any = true;
        }
        m_failed |= !any;
        return ticks;
    }

private:
    std::string_view m_rest;
    bool m_failed = false;
};

template <class... Args>
std::string Format(const char* format, Args... args) {
    char text[64];
    const int length = std::snprintf(text, sizeof text, format, args...);
    return std::string(text, static_cast<std::size_t>(length));
}

std::string FractionText(std::int64_t ticks) { return ticks == 0 ? "" : Format(".%07lld", static_cast<long long>(ticks)); }

}  // namespace

TimeSpan TimeSpan::Seconds(double seconds) { return {ToInt<std::int64_t>(RoundHalfEven(seconds * k_ticksPerSecond))}; }

TimeSpan operator+(TimeSpan a, TimeSpan b) {
    std::int64_t sum = 0;
    if (!__builtin_add_overflow(a.ticks, b.ticks, &sum)) return {sum};
    return {b.ticks > 0 ? std::numeric_limits<std::int64_t>::max() : std::numeric_limits<std::int64_t>::min()};
}

TimeSpan operator-(TimeSpan a) {
    return {a.ticks == std::numeric_limits<std::int64_t>::min() ? std::numeric_limits<std::int64_t>::max() : -a.ticks};
}

std::string TimeSpan::ToText() const {
    // Works with the negative value: the longest negative time span has no positive counterpart.
    const std::int64_t all = ticks > 0 ? -ticks : ticks;
    const std::int64_t seconds = -(all / k_ticksPerSecond);
    std::string text = ticks < 0 ? "-" : "";
    if (seconds >= 86'400) text += std::to_string(seconds / 86'400) + ".";
    text += Format("%02d:%02d:%02d", static_cast<int>(seconds / 3600 % 24), static_cast<int>(seconds / 60 % 60),
                   static_cast<int>(seconds % 60));
    return text + FractionText(-(all % k_ticksPerSecond));
}

std::optional<TimeSpan> TimeSpan::Parse(std::string_view text) {
    Scanner scan(text);
    const bool negative = scan.Accept('-');
    std::int64_t days = scan.Number(1, 8);
    std::int64_t hours = 0;
    std::int64_t rest = 0;
    if (!scan.IsDone()) {
        if (scan.Accept('.')) {
            hours = scan.Limited(23);
        } else {
            hours = std::exchange(days, 0);
            if (hours > 23) return std::nullopt;
        }
        scan.Expect(':');
        rest = scan.Limited(59) * 60;
        if (scan.Accept(':')) rest += scan.Limited(59);
        rest *= k_ticksPerSecond;
        if (scan.Accept('.')) rest += scan.Fraction();
    }
    if (scan.HasFailed() || !scan.IsDone() || days > 10'675'199) return std::nullopt;
    // The parts are summed up as a negative number, which can hold the longest negative time span.
    std::int64_t all = 0;
    if (__builtin_sub_overflow(-days * k_ticksPerDay, hours * 3600 * k_ticksPerSecond + rest, &all)) return std::nullopt;
    if (!negative && all == std::numeric_limits<std::int64_t>::min()) return std::nullopt;
    return TimeSpan{negative ? all : -all};
}

DateTime DateTime::Utc(int year, int month, int day, int hour, int minute, int second) {
    const std::chrono::sys_days date{std::chrono::year(year) / month / day};
    const std::int64_t days = date.time_since_epoch().count() + k_unixEpochDay;
    return {days * TimeSpan::k_ticksPerDay + (hour * 3600 + minute * 60 + second) * TimeSpan::k_ticksPerSecond, DateTimeKind::Utc};
}

DateTime DateTime::FromUnixSeconds(std::int64_t seconds) {
    return DateTime{k_unixEpochTicks, DateTimeKind::Utc} + TimeSpan::Seconds(static_cast<double>(seconds));
}

CalendarDate DateTime::Calendar() const {
    const std::chrono::sys_days day{std::chrono::days(ticks / TimeSpan::k_ticksPerDay - k_unixEpochDay)};
    const std::chrono::year_month_day date(day);
    const auto seconds = static_cast<int>(ticks % TimeSpan::k_ticksPerDay / TimeSpan::k_ticksPerSecond);
    return {static_cast<int>(date.year()),
            static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day())),
            seconds / 3600,
            seconds / 60 % 60,
            seconds % 60};
}

std::string DateTime::ToText() const {
    const CalendarDate at = Calendar();
    return Format("%04d-%02d-%02dT%02d:%02d:%02d", at.year, at.month, at.day, at.hour, at.minute, at.second) +
           FractionText(ticks % TimeSpan::k_ticksPerSecond) + (kind == DateTimeKind::Utc ? "Z" : "");
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    Scanner scan(text);
    const auto year = static_cast<int>(scan.Number(4, 4));
    scan.Expect('-');
    const auto month = static_cast<int>(scan.Number(2, 2));
    scan.Expect('-');
    const auto day = static_cast<int>(scan.Number(2, 2));
    const auto date = std::chrono::year(year) / month / day;
    if (scan.HasFailed() || year < 1 || !date.ok()) return std::nullopt;
    DateTime moment = Utc(year, month, day);
    moment.kind = DateTimeKind::Unspecified;
    if (scan.IsDone()) return moment;

    if (!scan.Accept(' ')) scan.Expect('T');
    std::int64_t seconds = scan.Limited(23) * 3600;
    scan.Expect(':');
    seconds += scan.Limited(59) * 60;
    if (scan.Accept(':')) seconds += scan.Limited(59);
    moment.ticks += seconds * TimeSpan::k_ticksPerSecond;
    if (scan.Accept('.')) moment.ticks += scan.Fraction();
    const bool east = scan.Accept('+');
    if (scan.Accept('Z')) {
        moment.kind = DateTimeKind::Utc;
    } else if (east || scan.Accept('-')) {
        std::int64_t offset = scan.Limited(14) * 3600;
        scan.Accept(':');
        offset += scan.Limited(59) * 60;
        moment.kind = DateTimeKind::Utc;
        moment = moment + TimeSpan{(east ? -offset : offset) * TimeSpan::k_ticksPerSecond};
    }
    return scan.HasFailed() || !scan.IsDone() ? std::nullopt : std::optional(moment);
}

DateTime operator+(DateTime a, TimeSpan b) {
    std::int64_t sum = 0;
    if (__builtin_add_overflow(a.ticks, b.ticks, &sum)) sum = b.ticks > 0 ? DateTime::k_lastTicks : 0;
    return {std::clamp<std::int64_t>(sum, 0, DateTime::k_lastTicks), a.kind};
}

}  // namespace engine
