#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

#include "engine/data/fields.h"
#include "log_lines.h"
#include "rules/account/player_device.h"
#include "rules/config/game_configuration_service.h"

namespace account {
namespace {

using enum match_scene::MatchOutcome;
using engine::TimeSpan;
using testing::Contains;
using testing::HasSubstr;

struct Holdings {
    int level, lives, coins, tier, attempts;
    bool operator==(const Holdings&) const = default;
};
void PrintTo(const Holdings& h, std::ostream* out) {
    *out << "level " << h.level << ", lives " << h.lives << ", coins " << h.coins << ", tier " << h.tier << ", attempts " << h.attempts;
}

class Player : public testing::Test {
protected:
    // The app ends here and now, and is started again.
    void Restart() {
        game.reset();
        game.emplace(device);
        game->lives.Update();
    }
    void Play(match_scene::MatchOutcome outcome) {
        game->EnterLevel();
        game->EndLevel(outcome);
    }
    Holdings Now() {
        return {game->Account().MatchGameProgress().GetLevelIndex(), game->lives.GetNumLives(), game->Count(InventoryTypeEnum::Money),
                game->winStreak.GetTier(),
                game->Account().CurrentMatchLevelStatsCounter().GetStat(CurrentMatchGameLevelStatsEnum::NumLevelAttempts)};
    }

    const LogLines log;
    PlayerDevice device;
    std::optional<GameRun> game;
};

TEST_F(Player, HoldsAfterTenLevelsWhatTheRulesSay) {
    Restart();
    game->Account().OnConfigurationRefreshed(config::GameConfigurationService());
    game->lives.Update();
    EXPECT_EQ(Now(), (Holdings{1, 5, 0, 0, 0}));

    Play(Won);
    Play(Won);
    EXPECT_EQ(Now(), (Holdings{3, 5, 200, 0, 0}));  // the streak counts from level 3
    Restart();
    Play(Won);
    Play(Won);
    Play(Won);
    EXPECT_EQ(Now(), (Holdings{6, 5, 500, 2, 0}));  // the highest tier is 2
    Restart();
    EXPECT_EQ(Now(), (Holdings{6, 5, 500, 2, 0}));

    Play(Lost);
    EXPECT_EQ(Now(), (Holdings{6, 4, 500, 0, 1}));
    Play(Won);
    EXPECT_EQ(Now(), (Holdings{7, 4, 600, 1, 0}));
    Play(Quit);
    EXPECT_EQ(Now(), (Holdings{7, 3, 600, 0, 1}));
    Restart();
    Play(Won);
    EXPECT_EQ(Now(), (Holdings{8, 3, 700, 1, 0}));

    game->EnterLevel();
    Restart();  // an end in mid-level costs a life and the streak, but only once
    EXPECT_EQ(Now(), (Holdings{8, 2, 700, 0, 0}));
    EXPECT_TRUE(game->winStreak.TierReset());
    Restart();
    EXPECT_EQ(Now(), (Holdings{8, 2, 700, 0, 0}));
}

TEST_F(Player, IsNotTakenForStuckAtALevelThatHeHasNeverSeen) {
    Restart();
    const auto tries = [this](const char* level) {
        game->nextLevel.level.levelID = level;
        Play(Lost);
        return Now().attempts;
    };
    EXPECT_EQ(tries("LeagueStage"), 1);
    EXPECT_EQ(tries("LeagueStage"), 2);
    Restart();
    EXPECT_EQ(tries("LeagueStage"), 3);
    EXPECT_EQ(tries("AfterTheLeague"), 1);
    EXPECT_EQ(tries("AfterTheLeague"), 2);

    game->Account().Strings().TryRemove("Curr_NLA_Level");  // as in a save from before the game noted which level was tried
    EXPECT_EQ(tries("AfterTheLeague"), 3);
}

TEST_F(Player, IsNotToldOfAStreakThatTheFormerOneHasLost) {
    Restart();
    for (int level = 1; level <= 3; ++level) Play(Won);
    game->EnterLevel();
    Restart();
    ASSERT_TRUE(game->winStreak.TierReset());
    game->accounts.CreateNewAccount();
    EXPECT_FALSE(game->winStreak.TierReset());
    EXPECT_EQ(game->winStreak.PreviousTier(), 0);
}

TEST_F(Player, KeepsAWinThatWasSavedJustBeforeTheAppEnds) {
    Restart();
    Play(Won);
    Play(Won);
    Play(Won);
    Restart();
    EXPECT_EQ(Now(), (Holdings{4, 5, 300, 1, 0}));
}

TEST_F(Player, GetsLivesBackWithTimeAloneWhateverTheDevicesClockSays) {
    Restart();
    Play(Lost);
    Play(Lost);
    ASSERT_EQ(game->lives.GetNumLives(), 3);

    for (const int days : {1, -2, 1}) {
        device.clock.Advance(TimeSpan::Days(days));
        game->lives.Update();
        EXPECT_EQ(game->lives.GetNumLives(), 3) << days;
        Restart();
        EXPECT_EQ(game->lives.GetNumLives(), 3) << days;
    }

    device.clock.Pass(TimeSpan::Minutes(14));
    game->lives.Update();
    EXPECT_EQ(game->lives.GetNumLives(), 4);
    EXPECT_EQ(game->lives.GetTimeUntilLivesFull(), TimeSpan::Minutes(6));  // four minutes have passed already towards the next life
    EXPECT_EQ(game->lives.GetTimeString(), "06:00");
    game.reset();
    device.clock.Pass(TimeSpan::Minutes(6));
    Restart();
    EXPECT_EQ(game->lives.GetNumLives(), 5);
    EXPECT_EQ(game->lives.GetTimeString(), "Full");
}

TEST_F(Player, WaitsNoLongerThanALifeTakesWhenTheTrustedTimeIsPutRight) {
    Restart();
    Play(Lost);
    game->time.SetSyncTime(game->time.UtcNow() - TimeSpan::Days(1), settings::TimeType::Remote);
    game->lives.Update();
    EXPECT_EQ(game->lives.GetNumLives(), 4);
    device.clock.Pass(TimeSpan::Minutes(10));
    game->lives.Update();
    EXPECT_EQ(game->lives.GetNumLives(), 5);
}

TEST_F(Player, LosesNothingByAClockThatIsSlowUntilTheServerTellsTheTime) {
    Restart();
    Play(Lost);
    game->rewards.TryHandleReward(std::make_shared<TimedInventoryItem>(InventoryTypeEnum::Lives, 7200),
                                  RewardHandlingContext::DebugContext);
    const engine::DateTime start = game->time.UtcNow();
    game->time.SetSyncTime(start - TimeSpan::Hours(5), settings::TimeType::Local);
    EXPECT_TRUE(game->lives.IsInfiniteLivesActive());
    game->lives.Update();
    game->time.SetSyncTime(start + TimeSpan::Minutes(10), settings::TimeType::Remote);
    EXPECT_EQ(game->Account().Inventory().TryGetTimer(InventoryTypeEnum::Lives)->TimeRemaining(), TimeSpan::Minutes(110));
}

TEST_F(Player, LosesNoLifeWhileTheyAreWithoutEnd) {
    Restart();
    game->rewards.TryHandleReward(std::make_shared<TimedInventoryItem>(InventoryTypeEnum::Lives, 3600),
                                  RewardHandlingContext::DebugContext);
    Play(Lost);
    EXPECT_EQ(game->lives.GetNumLives(), 5);
    Restart();
    EXPECT_TRUE(game->lives.IsInfiniteLivesActive());
    device.clock.Pass(TimeSpan::Hours(1));
    Play(Lost);
    EXPECT_EQ(game->lives.GetNumLives(), 4);
}

TEST_F(Player, LosesNoLifeInALevelThatWasCutOffWhileTheyWereWithoutEnd) {
    for (const auto& [minutesAway, lives] : {std::pair(5, 4), {11, 5}}) {
        Restart();
        game->lives.RefillLives();
        Play(Lost);
        game->rewards.TryHandleReward(std::make_shared<TimedInventoryItem>(InventoryTypeEnum::Lives, 600),
                                      RewardHandlingContext::DebugContext);
        game->EnterLevel();
        game.reset();
        device.clock.Pass(TimeSpan::Minutes(minutesAway));
        Restart();
        game->lives.Update();
        EXPECT_EQ(game->lives.GetNumLives(), lives) << minutesAway;
        device.clock.Pass(TimeSpan::Hours(1));
    }
}

TEST_F(Player, GetsBackTheLivesOfATimeWithoutEndThoughALevelIsCutOffInIt) {
    Restart();
    for (int life = 0; life < 5; ++life) Play(Lost);
    game->rewards.TryHandleReward(std::make_shared<TimedInventoryItem>(InventoryTypeEnum::Lives, 3600),
                                  RewardHandlingContext::DebugContext);
    device.clock.Pass(TimeSpan::Minutes(34));
    game->EnterLevel();
    Restart();
    EXPECT_EQ(game->lives.GetNumLives(), 3);
    device.clock.Pass(TimeSpan::Minutes(27));
    game->lives.Update();
    EXPECT_EQ(game->lives.GetNumLives(), 5);
}

// The files of the player's account in the folder, without those of other records.
std::vector<std::string> AccountFiles(const std::string& folder) {
    std::vector<std::string> found;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.path().filename().string().find("PlayerState") != std::string::npos) found.push_back(file.path().string());
    }
    return found;
}

TEST_F(Player, IsToldOfADamagedSaveWhichIsKept) {
    Restart();
    EXPECT_FALSE(game->playerState.MustSyncBeforeSaving());  // on a new device a missing save is right
    Play(Won);
    game.reset();
    const auto files = AccountFiles(device.folder.Path());
    ASSERT_EQ(files.size(), 1u);
    std::ofstream(files[0]) << "not an account";

    Restart();
    EXPECT_EQ(game->Account().MatchGameProgress().GetLevelIndex(), 1);
    EXPECT_THAT(log.errors, Contains(HasSubstr("The saved account is damaged")));
    game->accountFiles.WaitForDevice();
    EXPECT_THAT(AccountFiles(device.folder.Path()), Contains(HasSubstr("unreadable")));

    // A new account replaces nothing at the backend until it was compared with what is there. A restart doesn't change that.
    Restart();
    const auto result = game->playerState.SaveRemoteV2(game->playerState.Capture(game->Account().PrepareForSave()), {});
    EXPECT_EQ(result.Result().AggregateResult(), RemoteOperationResultEnum::Error_Conflict);
}

// A saved game whose account data are the test's, valid or not.
class RawState : public backend::PlayerState {
public:
    engine::Value AccountData;
    void Describe(engine::Fields& f) override { f("AccountData", AccountData); }
};

TEST_F(Player, LosesOnlyWhatIsDamagedInASave) {
    Restart();
    RawState state;
    state.AccountData =
        engine::ParseJson(R"({"Ints": {"m_data": {"Inv_Money": 70, "Odd": "x", "MGP_LevelIndex": 9}}, "Dates": {"m_data": 5}})");
    game->gmPlayerState.SaveLocal(state);
    Restart();
    EXPECT_EQ(Now(), (Holdings{9, 5, 70, 0, 0}));
    EXPECT_THAT(log.errors, Contains(HasSubstr("damaged")));
    EXPECT_TRUE(game->playerState.MustSyncBeforeSaving());
}

}  // namespace
}  // namespace account
