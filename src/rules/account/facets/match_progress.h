#pragma once

#include <string>

#include "engine/base/date_time.h"
#include "engine/base/list.h"
#include "engine/base/listeners.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace framework {
class ITimeProvider;
}

namespace account {

// The level that the player comes to next; the first is 1.
class MatchGameProgress : public engine::Living {
public:
    static constexpr int k_startingLevelIndex = 1;

    explicit MatchGameProgress(foundation::IBufferedDataProvider& account);

    engine::Listeners<int> LevelIndexChangedEvent;

    int GetLevelIndex() const { return m_levelIndex; }
    void IncreaseLevelIndex() { WriteLevelIndex(m_levelIndex + 1); }
    // Puts the player at any level; he goes on from there.
    void SetLevelIndex(int levelIndex);
    // Nobody can be further than the levels go. But the studio may have taken some back for a while, or he has played on a device whose
    // game has more of them: so what he had reached is kept for him until they are there.
    void KeepWithin(int furthestLevelIndex);

private:
    void WriteLevelIndex(int levelIndex);
    void OnValueChanged(const std::string& key, const int& value);

    foundation::IBufferedDataProvider& m_gameAccount;
    int m_levelIndex = k_startingLevelIndex;
};

// The last dates of something, in ascending order; old ones are forgotten. In the account they are one text.
class GameAccountSequentialDateString {
public:
    GameAccountSequentialDateString(foundation::IBufferedDataProvider& account, const framework::ITimeProvider& timeProvider,
                                    std::string key, engine::TimeSpan timeWindow, int maxDateCount);

    // Dates must ascend; false for one before the last.
    bool TryAddDate(engine::DateTime date);
    void TrimDates();

    int CountDatesWithinTimeSpanFromNow(engine::TimeSpan span) const;
    // How many of the dates lie in the range, its ends included.
    int CountDatesInRange(engine::DateTime from, engine::DateTime to) const;

private:
    void Write();

    foundation::IBufferedDataProvider& m_gameAccount;
    const framework::ITimeProvider& m_timeProvider;
    const std::string m_key;
    const engine::TimeSpan m_timeWindow;
    const int m_maxDateCount;
    engine::List<engine::DateTime> m_cachedDates;
};

// The dates of the player's latest wins.
class MatchGameLog {
public:
    MatchGameLog(foundation::IBufferedDataProvider& account, const framework::ITimeProvider& timeProvider);

    GameAccountSequentialDateString WinDates;
};

}  // namespace account
