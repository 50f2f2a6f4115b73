#pragma once

#include <functional>

#include "services/events/event_module.h"
#include "services/events/ievent.h"
#include "services/events/leaderboards/leaderboard_task_runners.h"
#include "services/events/saved/saved_data_model.h"

namespace engine {
class Random;
}

namespace framework {
class ITimeProvider;
}

namespace events {

enum class RaceState { None, Active, Finished };

// When a race's time is up the player's score is fixed at once, and the others' with the next fetch.
enum class LeaderboardFreezeState { NotFrozen, ShouldFreeze, Frozen };

struct CompetitiveRaceUserEntry {
    static constexpr int k_unfrozenScore = -1;

    std::string gmId;
    int scoreOffset = 0;  // the racer's score on the main leaderboard when the race began
    int frozenScore = k_unfrozenScore;
    int lastScore = 0;  // the racer's score in the race, as the player saw it last

    bool IsFrozen() const { return frozenScore >= 0; }
    void Describe(engine::Fields& f);
};

struct CompetitiveBurstEventSaveData : SavedDataModel {
    int RaceIndex = 0;  // 1 during the first race
    int RacesToday = 0;
    int EventDay = 0;                     // counted from the event's start
    engine::DateTime CurrentRaceEndTime;  // the end of the present race, or of the last one while none runs
    engine::List<std::string> PreviousRaceUsers;
    engine::List<CompetitiveRaceUserEntry> CurrentRaceUsers;
    LeaderboardFreezeState FreezeState{};
    engine::DateTime OffsetsFrom;  // when the racers had their offsets, if that was long before the race; else empty
    std::string GmIdFirstRegisteredWith;

    // A racer's score on the main leaderboard when the race began. The debug page changes it to put him forward or back.
    int GetOffsetForUser(std::string_view gmId) const;
    void AdjustOffsetForUser(std::string_view gmId, int delta);

    std::string Name() const override { return "CompetitiveBurstEventSaveData"; }
    void Describe(engine::Fields& f) override;
};

// What the module needs of its event. It asks each time: a content update or another saved game may change the answers.
class IRaceHost {
public:
    struct Settings {
        int RaceDuration = 0;  // seconds
        engine::TimeSpan RaceCooldown;
        int RacesPerDay = 0;
    };

    virtual ~IRaceHost() = default;
    virtual Settings RaceSettings() const = 0;
    virtual engine::DateTime RacesBeginAt() const = 0;
    virtual CompetitiveBurstEventSaveData& GetEventSaveData() const = 0;
    // Called when a race's time is up. After a restart it is called again, until the scores are frozen.
    virtual void OnRaceFinished() = 0;
};

// The races of an event. A race is cut from the main leaderboard, and counts what each racer has gained there since.
class RaceModule : public EventModule, public IEndTimeProvider {
public:
    static constexpr int k_maxParticipantsInRace = 5;

    RaceModule(const framework::ITimeProvider& timeProvider, IRaceHost& host, engine::Random& random)
        : m_timeProvider(timeProvider), m_host(host), m_random(random) {}

    RaceState GetCurrentRaceState() const;
    bool InRace() const { return GetCurrentRaceState() != RaceState::None; }
    bool InActiveRace() const { return GetCurrentRaceState() == RaceState::Active; }
    bool InFinishedRace() const { return GetCurrentRaceState() == RaceState::Finished; }
    engine::DateTime EndTime() const override { return SaveData().CurrentRaceEndTime; }

    bool CanRaceAgainToday() const { return SaveData().RacesToday < m_host.RaceSettings().RacesPerDay; }
    // Whether the player has to wait. The pause counts from the last race's end, not from when the player closed it.
    bool IsRaceModuleOnCooldown() const;
    bool OnCooldown() const { return !CanRaceAgainToday() || IsRaceModuleOnCooldown(); }
    // The time since the wait's end; negative while the wait lasts.
    engine::TimeSpan GetTimeUntilCooldownEnds() const;

    // Starts a race. The player's entry in the main leaderboard must have his present total.
    void StartRaceAndCreateRaceLeaderboard(const LeaderboardScores& mainLeaderboard);
    // Corrects offsets that were too old: the rivals' scores at the race's start lie between those and the present ones.
    void EstimateOffsets(const LeaderboardScores& mainLeaderboard, engine::DateTime asked);
    void UpdateLocalLeaderboardWithMainLeaderboard(const LeaderboardScores& mainLeaderboard, engine::DateTime asked);
    // Fixes the player's score. Of several calls the last one counts.
    void FreezeLocalUserInLeaderboardSnapshot(int totalTokens);
    void EndCurrentRace();

    // The racers by rank, with the scores of the race. Empty after a restart, until the first update from the main leaderboard.
    const LeaderboardScores& RaceLeaderboard() const { return m_raceLeaderboard; }
    int LocalUserScore() const;
    // The player's rank; -1 without an entry.
    int GetLocalUserRank() const;
    // The scores of the race by rank.
    engine::OrderedMap<int, int> LeaderboardAnalytics() const;
    int RepeatUsersInCurrentRaceLeaderboard() const;
    CompetitiveBurstEventSaveData& SaveData() const { return m_host.GetEventSaveData(); }

    void Update() override;

private:
    engine::DateTime StartTime() const;
    LeaderboardScores PickRacers(LeaderboardScores candidates) const;
    void RebuildRaceLeaderboard(const LeaderboardScores& mainLeaderboard);
    int ScoreOfRacer(const LeaderboardScore& main, const CompetitiveRaceUserEntry& racer, engine::DateTime asked) const;
    void FreezeRacers(const LeaderboardScores& mainLeaderboard, engine::DateTime asked);
    void SortRaceLeaderboardAndReassignRanks();
    engine::Maybe<const LeaderboardScore> LocalEntry() const;
    engine::Maybe<CompetitiveRaceUserEntry> SavedRacer(std::string_view gmId) const;

    const framework::ITimeProvider& m_timeProvider;
    IRaceHost& m_host;
    engine::Random& m_random;
    LeaderboardScores m_raceLeaderboard;
    bool m_hasNotifiedRaceEnd = false;
};

}  // namespace events
