/*
 * Plays whole boards with HeadlessPlayer to see that the game can be completed at about the pace
 * its settings aim for. The first test lets seeded players go through all six boards and compares
 * the median of their rolls with each board's target. The others look at the end of content, here
 * called the funfair: its dice, its place after the last city, and what becomes of a city while
 * the player is away. Tests that start elsewhere set a board index in the account and then call
 * LoadScene, because the scene follows the account.
 */
#include "rules/account/rewards/match_game_rewards.h"
#include "rules/board/board_fixture.h"

namespace {

struct Spread {
    std::vector<int> values;

    int Median() {
        std::ranges::sort(values);
        // For an even number of values this is the upper of the two in the middle: of 4 values the
        // one at index 2. Sorting loses the order in which the players came.
        return values[values.size() / 2];
    }
    std::string Text() { return fmt::format("{:3} {:3} {:3}", std::ranges::min(values), Median(), std::ranges::max(values)); }
};

// With BOARD_SEEDS=200 this test plays so many players, which helps to tune a board.
TEST_F(BoardRules, PlayersCompleteAllBoardsAtAboutTheirPace) {
    const char* const asked = std::getenv("BOARD_SEEDS");
    const int seeds = asked ? std::atoi(asked) : 3;
    auto& boards = AppService<board::BoardInfoService>();
    ASSERT_EQ(boards.BoardCount(), 6);
    const int levelsOfTheGame = AppService<account::EndOfContentService>().EndOfContentBarrierLevel();

    std::array<Spread, 6> rolls, levels;
    std::array<int, 6> crates{}, sameCardAgain{};
    Spread allLevels;
    for (int seed = 1; seed <= seeds; ++seed) {
        SCOPED_TRACE(seed);
        game->NewPlayer(seed);
        for (int index = 0; index < 6; ++index) {
            // Compares addresses, so it is the very board that the service loads for this index.
            // It also shows that PlayBoard has moved the account on from the board before.
            ASSERT_EQ(&game->Info(), boards.LoadBoardInfo(index).Get());
            HeadlessPlayer player(*game);
            const HeadlessPlayer::Tally tally = player.PlayBoard();
            // Counts pairs of neighbours, not crates: cards A, A, B, A make three pairs, one of
            // them alike. Beginning at 1 also lets a player without crates pass.
            for (std::size_t i = 1; i < player.Crates().size(); ++i) {
                ++crates[index];
                sameCardAgain[index] += player.Crates()[i] == player.Crates()[i - 1];
            }
            rolls[index].values.push_back(tally.rolls);
            levels[index].values.push_back(tally.levels);
        }
        EXPECT_TRUE(game->Info().IsContextEndOfContent());
        allLevels.values.push_back(game->Account().MatchGameProgress().GetLevelIndex() - 1);
        EXPECT_LE(allLevels.values.back(), levelsOfTheGame) << "there would be no way left to earn dice";
        ASSERT_THAT(log.errors, testing::IsEmpty());
    }

    fmt::print("{:22} rolls: least, median, most (target)   levels: the same   crates, with the last one's card\n",
               fmt::format("{} players", seeds));
    for (int index = 0; index < 6; ++index) {
        const board::IBoardInfo& info = *boards.LoadBoardInfo(index);
        const board::BoardGameBiasingSettings& targets = info.BoardGameBiasingSettings();
        fmt::print("{:22} {} ({})   {} ({})   {} {}\n", info.ID(), rolls[index].Text(), targets.RollsUntilBoardComplete,
                   levels[index].Text(), targets.TargetNumLevelsForBoard, crates[index], sameCardAgain[index]);
        // With 9 pairs, 9 / 2 is 4, so at most 3 may be alike. Fewer than 2 pairs fail as well,
        // because 0 isn't less than 0.
        EXPECT_LT(sameCardAgain[index], crates[index] / 2) << "the crates of " << info.ID() << " are all alike";
        // A target of 80 rolls accepts a median from 60 to 100.
        EXPECT_NEAR(rolls[index].Median(), targets.RollsUntilBoardComplete, targets.RollsUntilBoardComplete / 4) << info.ID();
    }
    fmt::print("Levels for all boards: {} (of {})\n", allLevels.Text(), levelsOfTheGame);
}

TEST_F(BoardRules, TheStagesOfTheEndOfContentPayTheDiceThatTheirPlayersRoll) {
    const auto& variants = AppService<account::EndOfContentService>().MatchGameRewards().Variants;
    ASSERT_FALSE(variants.empty());
    for (const auto& variant : variants) {
        EXPECT_GT(account::InventoryUtils::Count(variant.Rewards, board::DiceContextProvider::EndOfContentDiceContext.Currency), 0);
    }
}

TEST_F(BoardRules, AfterTheLastBoardTheFunfairGoesOnUntilMoreBoardsArrive) {
    game->Account().Board().SetBoardIndex(5);
    game->LoadScene();
    HeadlessPlayer(*game).PlayBoard();
    ASSERT_TRUE(game->Info().IsContextEndOfContent());
    EXPECT_TRUE(game->Service().IsBoardContentCompleted());

    EXPECT_GT(HeadlessPlayer(*game).PlayBoard().levels, 0) << "the levels that are left pay for its rolls";
    EXPECT_EQ(game->Count(account::InventoryTypeEnum::EndOfContentDice), 1) << "the gold die that it greets with waits for the event";

    // Now the account is that of a player for whom there were only five boards until now.
    Restart();
    game->Account().Board().SetBoardIndex(4);
    game->LoadScene();
    // Index 4 was set, but loading the scene has moved this player on to the new board, with none
    // of its deeds yet.
    EXPECT_EQ(&game->Info(), AppService<board::BoardInfoService>().LoadBoardInfo(5).Get());
    EXPECT_FALSE(game->Account().Board().GetBoardsCompleted());
    EXPECT_EQ(game->Account().PropertyPortfolio().GetTotalNumberOfPropertiesOwnedAtCurrentLevel(game->Info()), 0);
}

TEST_F(BoardRules, ASeasonAtTheFunfairLeavesThePaceOfTheCityThatWaitsForHim) {
    constexpr int k_city = 2;
    const int target = AppService<board::BoardInfoService>().LoadBoardInfo(k_city)->BoardGameBiasingSettings().RollsUntilBoardComplete;
    for (const bool completesFunfair : {true, false}) {
        SCOPED_TRACE(completesFunfair);
        game->NewPlayer(1);
        HeadlessPlayer player(*game);
        const auto goTo = [&](int city, bool isSeason) {
            game->Account().Board().SetBoardIndex(city);
            game->Account().Board().SetEndOfContentBoardActive(isSeason);
            game->LoadScene();
        };
        const auto roll = [&](int times) {
            while (times > 0) player.TryPlayTurn() ? void(--times) : world::BoardAutoBot::MockPlayLevel();
        };
        goTo(k_city, false);
        roll(target / 2);
        goTo(k_city, true);
        completesFunfair ? void(player.PlayBoard()) : roll(20);
        goTo(k_city, false);
        // For a target of 90, 45 rolls were made before the funfair, so 45 more are expected, give
        // or take 9. Rolls at the funfair must not shift this.
        EXPECT_NEAR(player.PlayBoard().rolls, target - target / 2, target / 10);
    }
}

// The player has reached that city on another phone with a newer game, or the studio has withdrawn it.
TEST_F(BoardRules, WhoseCityIsNotThereHasTheFunfairUntilItIs) {
    GiveDeedsButOne();
    // Six boards have the indices 0 to 5, so 6 is the first that isn't there. It must stay in the
    // account, so that the player comes to that city once it exists.
    game->Account().Board().SetBoardIndex(6);
    game->LoadScene();
    EXPECT_TRUE(game->Info().IsContextEndOfContent());
    game->Set(account::InventoryTypeEnum::Dice, 1);
    EXPECT_TRUE(HeadlessPlayer(*game).TryPlayTurn());
    EXPECT_EQ(game->Account().Board().GetBoardIndex(), 6);
}

}  // namespace
