// The rules of races, of the multiplier and of the stages after the last level, without a game round them.
#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "game/events/end_of_content/end_of_content_league.h"
#include "game/events/multiplier/multiplier_progress_module.h"
#include "game/events/race/race_module.h"
#include "kit/framework/time/time_provider.h"

namespace events {
namespace {

using engine::DateTime;
using engine::TimeSpan;

class RaceModuleTest : public testing::Test, public IRaceHost {
protected:
    struct Time : framework::ITimeProvider {
        DateTime now = DateTime::Utc(2026, 3, 16, 9);
        DateTime UtcNow() const override { return now; }
    };

    Settings RaceSettings() const override { return {120, TimeSpan::Seconds(30), 2}; }
    DateTime RacesBeginAt() const override { return DateTime::Utc(2026, 3, 16, 8); }
    CompetitiveBurstEventSaveData& GetEventSaveData() const override { return saved; }
    void OnRaceFinished() override { races->FreezeLocalUserInLeaderboardSnapshot(total); }

    // A leaderboard of the player with his total, and of rivals "a", "b", … with these scores.
    LeaderboardScores Board(std::vector<int> rivals) const {
        LeaderboardScores scores{{{.currentPlayer = true, .player = "me", .rankedScore = total}}};
        for (char name = 'a'; const int score : rivals) scores.Add({{.player = std::string(1, name++), .rankedScore = score}});
        return scores;
    }
    void Look(std::vector<int> rivals) { races->UpdateLocalLeaderboardWithMainLeaderboard(Board(std::move(rivals)), time.now); }
    std::string Standings() const {
        std::string text;
        for (const auto& [entry, value] : races->RaceLeaderboard())
            text += fmt::format("{}.{}:{} ", entry.rank, entry.player, entry.rankedScore);
        return text;
    }
    void Pass(double seconds) {
        time.now = time.now + TimeSpan::Seconds(seconds);
        races->Update();
    }
    void Restart() { races.emplace(time, *this, random); }

    Time time;
    engine::Random random{1};
    mutable CompetitiveBurstEventSaveData saved;
    int total = 10;
    std::optional<RaceModule> races{std::in_place, time, *this, random};
};

TEST_F(RaceModuleTest, TheLastRacesRivalsOnlyFillWhatNewOnesCant) {
    for (const auto& [rivals, racers, repeats] : {std::tuple{11, 5, 0}, {8, 5, 0}, {5, 5, 3}, {4, 5, 4}, {2, 3, 2}}) {
        for (int shuffle = 0; shuffle < 30; ++shuffle) {
            saved.PreviousRaceUsers = {"me", "a", "b", "c", "d"};
            races->StartRaceAndCreateRaceLeaderboard(Board(std::vector(rivals, 50)));
            ASSERT_EQ(races->RaceLeaderboard().Count(), racers) << rivals;
            ASSERT_EQ(races->RepeatUsersInCurrentRaceLeaderboard(), repeats) << rivals;
            ASSERT_EQ(races->GetLocalUserRank(), racers) << "all start at 0, and he loses a tie";
        }
    }
}

TEST_F(RaceModuleTest, ScoresCountFromTheStartAndAreFrozenAtTheEnd) {
    races->StartRaceAndCreateRaceLeaderboard(Board({500, 20}));
    total = 15;
    Look({503, 25});
    EXPECT_EQ(Standings(), "1.b:5 2.me:5 3.a:3 ");
    Look({504});
    EXPECT_EQ(Standings(), "1.b:5 2.me:5 3.a:4 ") << "one who is missing keeps his score";

    Pass(120);
    EXPECT_EQ(saved.FreezeState, LeaderboardFreezeState::ShouldFreeze);
    total = 99;
    Look({510, 26});
    Look({900, 900});
    EXPECT_EQ(Standings(), "1.a:10 2.b:6 3.me:5 ");
    Restart();
    Look({900});
    EXPECT_EQ(Standings(), "1.a:10 2.b:6 3.me:5 ");
}

TEST_F(RaceModuleTest, WinsAfterARaceThatRanOutWhileTheGameWasClosedDontCount) {
    for (const char* registeredAs : {"me", "somebody else"}) {
        total = 10;
        saved.GmIdFirstRegisteredWith = registeredAs;
        races->StartRaceAndCreateRaceLeaderboard(Board({0}));
        total = 12;
        Restart();
        Pass(500);
        // These wins come before the ranks are fetched, and a restart follows; they must not count either.
        if (saved.GmIdFirstRegisteredWith == "me") {
            total = 40;
            Restart();
            Pass(1);
        }
        Look({30});
        total = 80;
        Look({30});
        EXPECT_EQ(Standings(), "1.a:7 2.me:2 ") << registeredAs;
    }
}

TEST_F(RaceModuleTest, WhoComesBackLateFindsWhatHisRivalsHadAtTheEnd) {
    struct Case {
        double secondsAfterEnd;
        std::vector<int> rivals;
        const char* standings;
    };
    saved.GmIdFirstRegisteredWith = "me";
    for (const Case& c : {Case{0, {500, 90, 7}, "1.a:500 2.b:90 3.me:60 4.c:7 "},
                          {60, {500, 90, 7}, "1.a:500 2.b:90 3.me:60 4.c:7 "},
                          {1080, {500, 90, 7}, "1.b:80 2.me:60 3.a:50 4.c:5 "},
                          {1080, {600, 90}, "1.b:80 2.a:60 3.me:60 4.c:5 "}}) {
        for (const bool isRestarted : {false, true}) {
            SCOPED_TRACE(fmt::format("{} {}", c.secondsAfterEnd, isRestarted));
            total = 10;
            races->StartRaceAndCreateRaceLeaderboard(Board({0, 0, 0}));
            total = 70;
            Pass(60);
            Look({40, 80, 5});
            Pass(60 + c.secondsAfterEnd);
            if (isRestarted) {
                Restart();
                Pass(0);
            }
            Look(c.rivals);
            EXPECT_EQ(Standings(), c.standings);
        }
    }
}

TEST_F(RaceModuleTest, APauseFollowsEachRaceAndADayHasOnlySoMany) {
    for (int race = 0; race < 2; ++race) {
        EXPECT_FALSE(races->OnCooldown());
        races->StartRaceAndCreateRaceLeaderboard(Board({0}));
        Pass(149);
        races->EndCurrentRace();
        EXPECT_TRUE(races->IsRaceModuleOnCooldown());
        Pass(1);
        EXPECT_FALSE(races->IsRaceModuleOnCooldown());
    }
    const double untilNextDay = 23 * 3600 - 300;
    EXPECT_EQ(races->GetTimeUntilCooldownEnds(), TimeSpan::Seconds(-untilNextDay));
    Pass(untilNextDay - 1);
    EXPECT_TRUE(races->OnCooldown());
    Pass(1);
    EXPECT_FALSE(races->OnCooldown());
}

TEST_F(RaceModuleTest, AClockThatWasAheadMakesNoRaceAndNoPauseLonger) {
    constexpr double k_error = 3 * 86400;
    Pass(k_error);
    races->StartRaceAndCreateRaceLeaderboard(Board({0}));
    Pass(-k_error);
    EXPECT_TRUE(races->InActiveRace());
    Pass(120);
    EXPECT_TRUE(races->InFinishedRace());
    races->EndCurrentRace();
    Pass(30);
    EXPECT_FALSE(races->OnCooldown());
}

TEST(MultiplierTiers, ClimbWithWinsAndDropWithAnythingElse) {
    MultiplierLeaderboardEventSaveData saved;
    int factor = 1;
    MultiplierLeaderboardProgressModule tiers([&]() -> auto& { return saved; }, {1, 2, 5}, [&] { return factor; });
    for (const int points : {1, 2, 5, 5}) {
        tiers.OnLevelEntered();
        EXPECT_EQ(tiers.AmountToCollectOnLevelWin(), points);
        tiers.OnLevelWon();
        tiers.Initialise();
    }
    factor = 2;
    saved.MultiplierTier = 7;  // a tier that was saved when the table had more tiers
    EXPECT_EQ(tiers.AmountToCollectOnLevelWin(), 10);

    tiers.OnLevelEntered();
    tiers.Initialise();  // the game starts again after it was closed in that level
    EXPECT_EQ(std::pair(saved.MultiplierTier, saved.MultiplierTierLastSeenInPopup), std::pair(0, 2));
    tiers.OnLevelWon();
    EXPECT_EQ(std::pair(saved.MultiplierTier, saved.MultiplierTierLastSeenInPopup), std::pair(1, 0));
}

TEST(EndOfContentStages, RepeatTheirDifficultiesAndAlwaysPay) {
    using enum match_scene::LevelDifficultyEnum;
    const auto payload = foundation::Json::Deserialize<EndOfContentEventPayload>(
        R"({"difficultysequence": ["Relief", 2, "SuperHard"], "LevelCurrencyOnWinHard": 3, "LevelCurrencyOnWinSuperHard": 5})");
    for (const auto& [stage, trophies] : {std::pair{1, 1}, {2, 3}, {3, 5}, {4, 1}})
        EXPECT_EQ(payload.TrophiesFor(payload.GetLevelDifficulty(stage)), trophies);
    EXPECT_EQ(EndOfContentEventPayload().GetLevelDifficulty(5), Regular);
    EXPECT_EQ(EndOfContentEvent::SeedOf({0x0000'0003'8000'0001}), static_cast<int>(0x8000'0002));
}

}  // namespace
}  // namespace events
