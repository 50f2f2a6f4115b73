// The bot that plays levels for testers.
#include <gmock/gmock.h>

#include "app/qa/autobot/autobot_service.h"
#include "app/qa/autobot/autobot_settings.h"
#include "app/qa/autobot/move_option_forecaster.h"
#include "engine/platform/files.h"
#include "log_lines.h"
#include "match3/core/levels/level_file.h"
#include "match3/dynamics/moves/move_options.h"
#include "match3/match_game.h"
#include "match3/small_level.h"

namespace qa {
namespace {

using testing::ElementsAre;

// A game whose levels take one step to reach and one to win.
class PretendGame {
public:
    // The callbacks capture this object, so it has to stay where it was built for as long as the
    // bot uses them.
    PretendGame() {
        // An index below 1 becomes level 1. Setting a level does not start it:
        // tryProgressToGameplay has to follow before inGameplay answers true.
        ClientActionMap map{.setLevel = [this](int index) { level = std::max(1, index); },
                            .tryProgressToGameplay = [this] { m_isPlaying = true; },
                            .getCurrentLevel = [this] { return level; },
                            .inGameplay = [this] { return m_isPlaying; },
                            .inBootflow = [] { return false; },
                            .captureLevelAttempt = [this] { return AutobotLevelAttempt{.levelID = level}; },
                            .canUpdateLevels = true};
        // Both modes win in the same way, so any difference in the order of levels between them
        // comes from the service and not from this game.
        for (const auto mode : {AutobotGameplayMode::Skip, AutobotGameplayMode::Balancing}) {
            map.modeToActionMap.Set(mode, [this] { Win(); });
        }
        bot.AddClientActionMap(std::make_shared<ClientActionMap>(std::move(map)));
    }

    // The settings belong to the bot and outlast a run. All four are written each time, so a
    // second call on the same game takes over nothing from the first, except that played keeps
    // growing until the test clears it.
    void Play(AutobotGameplayMode mode, int first, int last, int iterations) {
        AutoBotSettings& settings = bot.Settings();
        settings.mode = mode;
        settings.iterationStartLevel = first;
        settings.iterationEndLevel = last;
        settings.setIterations = iterations;
        bot.Start();
        // At most 100 frames of 0.1 seconds are run, so a bot that does not stop fails the test's
        // expectations instead of hanging it.
        for (int frames = 0; frames < 100 && bot.Enabled(); ++frames) bot.HandleUpdate(0.1f);
    }

    AutobotService bot{[] { return 60; }};
    std::vector<int> played;
    // Starts outside the ranges that the tests play, so a run that begins at 2 shows that the bot
    // has set the level itself.
    int level = 7;

private:
    // Winning level 2 records 2 and leaves the game at 3. Play is marked as over before the bot is
    // told, so that a bot that asks inGameplay during the call already gets false.
    void Win() {
        played.push_back(level++);
        m_isPlaying = false;
        bot.OnGameplayEnded(true);
    }

    bool m_isPlaying = false;
};

TEST(Autobot, GoesThroughTheLevelsOnceMoreThanItRepeatsThem) {
    const LogLines log;
    PretendGame game;
    // In this mode the setting counts repeats: 1 plays the range 2 to 4 twice, and 0 below still
    // plays level 5 once.
    game.Play(AutobotGameplayMode::Skip, 2, 4, 1);
    EXPECT_THAT(game.played, ElementsAre(2, 3, 4, 2, 3, 4));
    EXPECT_FALSE(game.bot.Enabled());

    game.played.clear();
    game.Play(AutobotGameplayMode::Skip, 5, 5, 0);
    EXPECT_THAT(game.played, ElementsAre(5));
}

TEST(Autobot, RepeatsEachLevelToBalanceItAndReports) {
    const LogLines log;
    PretendGame game;
    int completed = 0;
    game.bot.AddOnBalancingCompleteAction([&] { ++completed; });
    // Here the same setting counts attempts at one level: 2 plays level 2 twice and then level 3
    // twice, without an extra round.
    game.Play(AutobotGameplayMode::Balancing, 2, 3, 2);
    EXPECT_THAT(game.played, ElementsAre(2, 2, 3, 3));
    // The action is called once for the whole run, not once for each level or attempt.
    EXPECT_EQ(completed, 1);
    // Win moves on to the next level before it tells the bot, so an attempt captured after winning
    // level 3 carries the number 4.
    EXPECT_THAT(log.infos, testing::Contains(testing::HasSubstr(R"("levelID": 4)")));
}

TEST(Autobot, WaitsBetweenTwoActions) {
    const LogLines log;
    PretendGame game;
    game.bot.Settings().mode = AutobotGameplayMode::Skip;
    // The range is long enough that the bot cannot run out of levels within the twelve frames.
    game.bot.Settings().iterationEndLevel = 60;
    game.bot.Settings().delayInSecondsBetweenActions = 0.5f;
    game.bot.Start();
    std::vector<std::size_t> playedByFrame;
    for (int frame = 0; frame < 12; ++frame) {
        game.bot.HandleUpdate(0.2f);
        playedByFrame.push_back(game.played.size());
    }
    // With frames of 0.2 seconds, a delay of 0.5 is over after the third frame, at 0.6. A level
    // takes two actions, reaching it and winning it, so the first win comes in the sixth frame and
    // the second in the twelfth.
    EXPECT_THAT(playedByFrame, ElementsAre(0, 0, 0, 0, 0, 1, 1, 1, 1, 1, 1, 2));
}

class MoveForecast : public testing::Test {
protected:
    // The move that the bot would make now.
    std::string Choose(match3::HeadlessMatch& match) {
        MoveOptionForecaster forecaster(*m_settings);
        match3::test::Play(match, {});
        match3::MatchGameSession& session = match.Session();
        const auto options = session.Grid().MoveOptions()->ListValidMoveOptions();
        // The choice is read back from the forecaster afterwards. When it has selected nothing,
        // the description is empty and the comparison fails with a readable message.
        forecaster.GetMoveOptionWithHighestScoringForecast(session, session.Grid(), options);
        return forecaster.LastSelectedForecast() ? forecaster.LastSelectedForecast()->GetDescription() : "";
    }

    LogLines log;
    const match3::test::GameContent m_content;
    // Loaded through m_content, which therefore has to be declared first. These are the game's own
    // settings, so changing that asset can change the moves expected below.
    const std::shared_ptr<AutobotSettings> m_settings = (*m_content).Assets().Load<AutobotSettings>(AutobotSettings::k_path);
};

TEST_F(MoveForecast, TheBestMoveServesTheObjective) {
    struct Case {
        std::string objective;
        std::vector<std::string> board;
        std::string chosen;
    };
    // X counts from the left and Y from the bottom row up. In "RRGRBYBYY" the red at 3 moves left
    // to make three reds at 0 to 2, and the yellow at 5 moves right to make three at 6 to 8. The
    // letter above column 1 or 7 decides which of the two is better. In the last case the bomb is
    // swapped with a red, and the board holds four of them.
    const Case cases[] = {
        {"Letter", {".l.......", "RRGRBYBYY"}, "[X:3 Y:0] Left TokenRed Objectives: 1"},
        {"Letter", {".......l.", "RRGRBYBYY"}, "[X:5 Y:0] Right TokenYellow Objectives: 1"},
        {"Red", {"RRGRBYBYY"}, "[X:3 Y:0] Left TokenRed Objectives: 2"},
        {"Yellow", {"RRGRBYBYY"}, "[X:5 Y:0] Right TokenYellow Objectives: 2"},
        {"Letter", {".l...", "|GRBY"}, "[X:0 Y:0] Right EntitySpecialLineBombV Objectives: 1"},
        {"Letter", {"G-RB", "YBGl"}, "[X:1 Y:1] Down EntitySpecialLineBombH Objectives: 1"},
        {"Letter", {"RYGB*YGlR"}, "[X:4 Y:0] Right EntitySpecialAreaBomb Objectives: 1"},
        {"Red", {"RG@RYBRGR"}, "[X:2 Y:0] Right EntitySpecialColorBomb Objectives: 4"},
    };
    for (const Case& test : cases) {
        const match3::LevelData level = match3::test::MakeLevel({.board = test.board, .objective = test.objective});
        match3::HeadlessMatch match(*m_content, level, {.autoplay = false});
        EXPECT_EQ(Choose(match), test.chosen) << test.objective;
    }
}

// The bot's settings associate each objective with pieces. Without that it would play blindly for the objective.
TEST_F(MoveForecast, EveryObjectiveOfTheGamesLevelsIsSeenOnTheBoard) {
    // The number is padded to three digits, so level 7 is read from Level_007.json. A level that
    // cannot be read ends the test at value().
    for (int number = 1; number <= 60; ++number) {
        const std::string path = fmt::format("assets/DATA/MATCH/LEVELS/Level_{:03}.json", number);
        const match3::LevelData level = match3::ReadLevel(engine::ReadFile(path).value());
        match3::HeadlessMatch match(*m_content, level, {.autoplay = false});
        for (const auto& objective : level.objectives) {
            // An objective that begins at 0 has nothing on the board yet: it grows when another objective's piece is hit.
            if (objective->Quantity() == 0) continue;
            AutobotSettings settings = *m_settings;
            // Only this objective's own associations stay, in a copy of the settings. With all of
            // them left in, a piece that belongs to another objective could give a distance and
            // hide that this one has none.
            std::erase_if(settings.ObjectiveAssociations, [&](const auto& item) { return item.ObjectiveContext != objective->Context(); });
            ObjectiveCache cache(settings);
            cache.RefreshCache(match.Session().Grid(), match.Session());
            // What counts is that some distance is found, not how large it is.
            EXPECT_TRUE(cache.GetDistanceToNearestObjective({})) << path << " " << objective->Context();
        }
    }
}

}  // namespace
}  // namespace qa
