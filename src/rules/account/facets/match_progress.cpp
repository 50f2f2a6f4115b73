#include "rules/account/facets/match_progress.h"

#include <fmt/core.h>

#include "engine/base/text.h"
#include "kit/foundation/account/base_data.h"
#include "kit/foundation/log_utils.h"
#include "kit/framework/time/time_provider.h"

namespace account {

namespace {

constexpr const char* k_fullLevelIndexKey = "MGP_LevelIndex";
constexpr const char* k_reachedLevelKey = "MGP_ReachedLevel";
constexpr const char* k_fullWinDatesKey = "MGL_WinDates";
constexpr int k_winDatesExpiryDays = 3;
constexpr int k_winDatesMaxEntries = 5;

constexpr char k_dateSeparator = ';';

engine::List<engine::DateTime> CreateDateListFromString(const std::string& text) {
    engine::List<engine::DateTime> dates;
    if (text.empty()) return dates;
    for (const std::string& piece : engine::Split(text, k_dateSeparator)) {
        const auto date = engine::DateTime::Parse(piece);
        if (!date) foundation::LogUtils::WarningLog("Couldn't parse date " + piece);
        dates.Add(date.value_or(engine::DateTime{}));  // a date that can't be read becomes one so old that the next trim removes it
    }
    return dates;
}

std::string CreateStringFromDateList(const engine::List<engine::DateTime>& dates) {
    std::vector<std::string> texts;
    for (const engine::DateTime date : dates) {
        const engine::CalendarDate at = date.Calendar();
        texts.push_back(fmt::format("{:04}-{:02}-{:02} {:02}:{:02}", at.year, at.month, at.day, at.hour, at.minute));
    }
    return engine::Join(texts, std::string_view(&k_dateSeparator, 1));
}

}  // namespace

MatchGameProgress::MatchGameProgress(foundation::IBufferedDataProvider& account) : m_gameAccount(account) {
    m_gameAccount.Ints().ValueChangedEvent.Add(this, &MatchGameProgress::OnValueChanged);
    m_levelIndex = m_gameAccount.Ints().TryGetValue(k_fullLevelIndexKey).value_or(k_startingLevelIndex);
}

void MatchGameProgress::SetLevelIndex(int levelIndex) {
    m_gameAccount.Ints().TryRemove(k_reachedLevelKey);
    WriteLevelIndex(levelIndex);
}

void MatchGameProgress::KeepWithin(int furthestLevelIndex) {
    const int reached = std::max(m_levelIndex, m_gameAccount.Ints().GetValueOrDefault(k_reachedLevelKey));
    if (reached > furthestLevelIndex) {
        m_gameAccount.Ints().Set(k_reachedLevelKey, reached);
    } else {
        m_gameAccount.Ints().TryRemove(k_reachedLevelKey);
    }
    if (const int next = std::min(reached, furthestLevelIndex); next != m_levelIndex) WriteLevelIndex(next);
}

void MatchGameProgress::WriteLevelIndex(int levelIndex) {
    m_gameAccount.Ints().Set(k_fullLevelIndexKey, std::max(levelIndex, k_startingLevelIndex));
}

// Follows every change of the level index, whoever writes it: the backend's data may replace the account's.
void MatchGameProgress::OnValueChanged(const std::string& key, const int& value) {
    if (key != k_fullLevelIndexKey) return;
    m_levelIndex = value;
    LevelIndexChangedEvent(value);
}

GameAccountSequentialDateString::GameAccountSequentialDateString(foundation::IBufferedDataProvider& account,
                                                                 const framework::ITimeProvider& timeProvider, std::string key,
                                                                 engine::TimeSpan timeWindow, int maxDateCount)
    : m_gameAccount(account), m_timeProvider(timeProvider), m_key(std::move(key)), m_timeWindow(timeWindow), m_maxDateCount(maxDateCount) {
    m_cachedDates = CreateDateListFromString(m_gameAccount.Strings().GetValueOrDefault(m_key));
}

bool GameAccountSequentialDateString::TryAddDate(engine::DateTime date) {
    // Dates in the future were noted while the device's clock was ahead, and are dropped.
    while (m_timeProvider.IsCertain() && !m_cachedDates.empty() && m_cachedDates.back() > m_timeProvider.UtcNow()) m_cachedDates.pop_back();
    if (!m_cachedDates.empty() && date < m_cachedDates.back()) {
        foundation::LogUtils::WarningLog("Trying to add date " + date.ToText() + " which is earlier than last date " +
                                         m_cachedDates.back().ToText());
        return false;
    }
    m_cachedDates.Add(date);
    TrimDates();
    Write();
    return true;
}

void GameAccountSequentialDateString::TrimDates() {
    const engine::DateTime cutoff = m_timeProvider.UtcNow() - m_timeWindow;
    auto firstKept = m_cachedDates.begin() + std::max(0, m_cachedDates.Count() - m_maxDateCount);
    while (firstKept != m_cachedDates.end() && *firstKept < cutoff) ++firstKept;
    if (firstKept == m_cachedDates.begin()) return;
    m_cachedDates.erase(m_cachedDates.begin(), firstKept);
    Write();
}

void GameAccountSequentialDateString::Write() { m_gameAccount.Strings().Set(m_key, CreateStringFromDateList(m_cachedDates)); }

int GameAccountSequentialDateString::CountDatesWithinTimeSpanFromNow(engine::TimeSpan span) const {
    const engine::DateTime now = m_timeProvider.UtcNow();
    return CountDatesInRange(now - span, now);
}

int GameAccountSequentialDateString::CountDatesInRange(engine::DateTime from, engine::DateTime to) const {
    return static_cast<int>(
        std::count_if(m_cachedDates.begin(), m_cachedDates.end(), [&](engine::DateTime date) { return date >= from && date <= to; }));
}

MatchGameLog::MatchGameLog(foundation::IBufferedDataProvider& account, const framework::ITimeProvider& timeProvider)
    : WinDates(account, timeProvider, k_fullWinDatesKey, engine::TimeSpan::Days(k_winDatesExpiryDays), k_winDatesMaxEntries) {}

}  // namespace account
