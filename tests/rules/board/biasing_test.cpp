#include <deque>
#include <gmock/gmock.h>

#include "rules/board/biasing/card_biasing.h"
#include "rules/board/biasing/dice_roll_biasing.h"

namespace board {
namespace {

using Goal = BiasingScoreCategory;
using testing::ElementsAre;

// A random provider that gives the test's numbers in turn, and then always the lowest one.
class ScriptedChance : public IRandomProvider {
public:
    std::deque<int> numbers;
    float value = 0;

    int Range(int low, int) override {
        if (numbers.empty()) return low;
        const int number = numbers.front();
        numbers.pop_front();
        return number;
    }
    float Value() override { return value; }
};

CardCandidate Gift(std::string id, CardRewardType type, int amount, float weight = 1) {
    return {.CardId = std::move(id), .RewardData = CardRewardData{type, amount}, .SelectionWeight = weight};
}

// A token that stands before Go. 7 deeds are due and 5 held, 375 coins and 100 gained, 3 line bombs and none gained. Go brings (1/4
// * 0.5 + 1) / 2 = 0.5625 deeds.
DiceRollBoardSnapshot BeforeGo() {
    DiceRollBoardSnapshot s{.CurrentTileIndex = 35, .BoardTileCount = 40};
    s.ScoringParameters = {.CurrentPropertyCount = 5,
                           .CurrentMoney = 100,
                           .DuplicatesRequiredForDeed = 4,
                           .PropertyGroupNewCardChances = {0.5f, 1.f},
                           .PropertyGroupsOwned = {true, false},
                           .NumLevelsPlayed = 3,
                           .TargetNumLevelsForBoard = 8,
                           .DiceRolledSinceStartOfBoard = 9,
                           .TotalPropertiesOnBoard = 28,
                           .RollsUntilBoardComplete = 40,
                           .TargetInventoryAcquisitions = {{1, 1000}, {2, 8}}};
    for (int index = 0; index < 40; ++index) s.Tiles.Add({.TileIndex = index});
    s.Tiles[38].IsOwned = true;
    s.Tiles[39] = {.TileIndex = 39, .TileType = TileTypeEnum::Utility, .SocialTileRewardValue = 75.9f};
    s.Tiles[0].TileType = TileTypeEnum::Go;
    s.Tiles[2].IsLandable = false;
    s.Tiles[3].TileType = TileTypeEnum::TreasureCrate;
    s.Tiles[3].CardCandidates = {Gift("Coins", CardRewardType::Money, 200), Gift("Bomb", CardRewardType::PreGameBoostLineBomb, 1)};
    s.Tiles[4].TileType = TileTypeEnum::Jail;
    s.Tiles[5].TileType = s.Tiles[7].TileType = TileTypeEnum::Chance;
    s.Tiles[5].CardCandidates = {{.CardId = "Back", .Conveyance = ConveyanceType::DeltaTiles, .DeltaTiles = -7}};
    s.Tiles[6].TileType = TileTypeEnum::JustVisiting;
    s.Tiles[7].CardCandidates = {{.CardId = "Circle", .Conveyance = ConveyanceType::TileIndex, .TargetTileIndex = 7}};
    return s;
}

class BoardRulesOfBiasing : public testing::Test {
protected:
    DiceRollScores Score(const DiceRollBoardSnapshot& snapshot) {
        return DiceRollScoring(snapshot, chance, selector).GetScoresForDiceRolls({});
    }

    ScriptedChance chance;
    const BiasingScoreSelector selector{chance};
};

TEST_F(BoardRulesOfBiasing, EveryTotalScoresAsWorkedByHand) {
    constexpr float k_go = (7 - 5.5625f) / 7;
    const std::map<int, BiasingScore> expected{{2, {Goal::Property, (7 - 6.f) / 7}},               // a new deed
                                               {3, {Goal::Property, (7 - 5.25f) / 7}},             // a duplicate
                                               {4, {Goal::Money, (375 - 75 - 100.f) / 375}},       // the gift, cut to whole coins
                                               {5, {Goal::Property, k_go}},                        // on Go, not past it
                                               {6, {Goal::Property, (7 - 6.5625f) / 7}},           // Go and a new deed
                                               {7, {Goal::Property, k_go}},                        // a tile to avoid, but past Go
                                               {8, {Goal::PreGameBoostLineBomb, 2.f / 3}},         // the crate's more urgent card
                                               {9, {Goal::Money, (375 - 20 - 100.f) / 375}},       // jail
                                               {10, {Goal::Property, (7 - 5.25f - 0.5625f) / 7}},  // Go, and a card back to the duplicate
                                               {11, {Goal::Property, k_go}},                       // past Go, to a worthless tile
                                               {12, {Goal::Property, k_go}}};                      // a card that leads to its own tile
    const DiceRollScores scores = Score(BeforeGo());
    ASSERT_EQ(scores.size(), expected.size());
    for (const auto& [total, score] : scores) {
        SCOPED_TRACE(total);
        EXPECT_EQ(score.NonDoubleScore.has_value(), total != 2 && total != 12);
        EXPECT_EQ(score.DoubleScore.has_value(), total % 2 == 0);
        const BiasingScore found = score.NonDoubleScore ? *score.NonDoubleScore : *score.DoubleScore;
        EXPECT_EQ(found.Category, expected.at(total).Category);
        EXPECT_NEAR(found.Value, expected.at(total).Value, 1e-5);
    }
}

TEST_F(BoardRulesOfBiasing, TheRollServesTheGoalThatLagsMostAndDoublesComeOnlyWhenDiceAreShort) {
    engine::Random random(1);
    DefaultRandomProvider fair(random);
    const BiasingScoreSelector fairSelector(fair);
    const auto facesOf = [&](const DiceRollBoardSnapshot& snapshot) {
        std::set<std::vector<int>> seen;
        for (int roll = 0; roll < 100; ++roll) seen.insert(DiceRollBiasingHandler(fair, fairSelector).ResolveDiceRoll(snapshot, {}).Roll);
        return seen;
    };
    using Faces = std::set<std::vector<int>>;
    DiceRollBoardSnapshot snapshot = BeforeGo();
    snapshot.ScoringParameters.CurrentDiceInventory = 16;  // 23 deeds are missing, and 22.5 dice round to 22
    EXPECT_EQ(facesOf(snapshot), (Faces{{2, 6}, {3, 5}, {4, 4}, {5, 3}, {6, 2}}));
    snapshot.ScoringParameters.CurrentDiceInventory = 17;
    EXPECT_EQ(facesOf(snapshot), (Faces{{2, 6}, {3, 5}, {5, 3}, {6, 2}}));

    snapshot.Configuration.CanPlayerOvertakeOpponent = false;
    snapshot.OpponentTileIndices = {39};
    EXPECT_EQ(facesOf(snapshot), (Faces{{1, 2}, {2, 1}}));
}

TEST_F(BoardRulesOfBiasing, TargetsRoundHalvesToEvenAndCutSeconds) {
    const auto targetsAfter = [](int levels, int of) {
        return BiasingTargetCalculator::CalculateAllTargets({.NumLevelsPlayed = levels,
                                                             .TargetNumLevelsForBoard = of,
                                                             .TargetInventoryAcquisitions = {{1, 1000}, {2, 5}},
                                                             .TargetTimedInventoryAcquisitions = {{9, 3601}}});
    };
    EXPECT_EQ(targetsAfter(1, 2).InventoryTargets.At(2), 2);
    EXPECT_EQ(targetsAfter(3, 2).InventoryTargets.At(2), 8);
    EXPECT_EQ(targetsAfter(3, 2).MoneyTarget, 1000);
    EXPECT_EQ(targetsAfter(2, 7).TimedInventoryTargets.At(9), 1028);
    EXPECT_EQ(targetsAfter(1, 0).InventoryTargets.At(2), std::numeric_limits<int>::min());
    EXPECT_EQ(targetsAfter(0, 0).InventoryTargets.At(2), 0);
}

TEST_F(BoardRulesOfBiasing, TheSelectorTakesWhatComesClosestWithinTheMostUrgentGoal) {
    struct Case {
        std::vector<BiasingScore> scores;
        std::deque<int> chance;
        std::optional<int> chosen;
    };
    const Case cases[] = {
        {{{Goal::Money, 0.3f}, {Goal::Money, 0.1f}, {Goal::Money, -0.05f}}, {}, 1},
        {{{Goal::Money, -0.5f}, {Goal::Money, -0.2f}}, {}, 1},
        {{{Goal::Money, 0.1f}, {Goal::Property, 0.4f}, {Goal::Money, 0.9f}}, {}, 1},
        {{{Goal::Money, 0.25f}, {Goal::Money, 0.25005f}}, {0}, 1},
        {{{Goal::Money, 0.25f}, {Goal::Money, 0.25005f}}, {1}, 0},
        {{{Goal::Money, 0.50005f}, {Goal::Dice, 0.5f}}, {1}, 1},
        {{{Goal::Money, BiasingScore::k_avoid}}, {}, 0},
        {{{Goal::Money, NAN}, {Goal::Dice, -INFINITY}}, {}, std::nullopt},
    };
    for (const Case& each : cases) {
        chance.numbers = each.chance;
        EXPECT_EQ(selector.SelectBestScore(each.scores), each.chosen) << "case " << &each - cases;
    }
}

TEST_F(BoardRulesOfBiasing, ChanceCardsTakeTurnsButCratesDoNot) {
    const CardBiasingBoardSnapshot board{BeforeGo()};
    const CardCandidates cards{Gift("Little", CardRewardType::Money, 10), Gift("Just", CardRewardType::Money, 275),
                               Gift("Much", CardRewardType::Money, 900)};
    const auto draws = [&](CardBiasingHandlerBase&& handler) {
        std::vector<std::string> ids;
        while (ids.size() < 4) ids.push_back(handler.ResolveCard(cards, 0, board)->SelectedCardId);
        return ids;
    };
    CardSelectionTracker ofChance, ofCrates;
    EXPECT_THAT(draws(ChanceCardBiasingHandler(ofChance, chance, selector)), ElementsAre("Just", "Little", "Much", "Just"));
    EXPECT_THAT(draws(TreasureCrateCardBiasingHandler(ofCrates, chance, selector)), testing::Each("Just"));
}

TEST_F(BoardRulesOfBiasing, WhatCannotBeScoredIsDrawnByWeight) {
    CardBiasingBoardSnapshot board{BeforeGo()};
    board.DiceRollSnapshot.ScoringParameters.RollsUntilBoardComplete = 0;  // every deed then scores minus infinity
    const auto toDeed = [](const char* id, float weight) {
        return CardCandidate{.CardId = id, .Conveyance = ConveyanceType::TileIndex, .TargetTileIndex = 1, .SelectionWeight = weight};
    };
    CardSelectionTracker tracker;
    RailwayCardBiasingHandler handler(tracker, chance, selector);
    for (const auto& [value, id] : {std::pair(0.2f, "Light"), {0.3f, "Heavy"}}) {
        chance.value = value;
        EXPECT_EQ(handler.ResolveCard({toDeed("Light", 1), toDeed("Heavy", 3)}, 0, board)->SelectedCardId, id);
        EXPECT_EQ(tracker.GetSelectionCount(id), 1);
    }
    EXPECT_FALSE(handler.ResolveCard({}, 0, board));
}

TEST_F(BoardRulesOfBiasing, AGroupOnTheSpinnerOffersANewDeedByItsChance) {
    const SpinnerBiasingHandler spinner(chance, selector);
    const SpinnerBiasingSnapshot progress{BeforeGo().ScoringParameters};
    const engine::List<SpinnerCandidate> groups{{30, {{"Held", true}, {"New", false}}}};
    chance.numbers = {29};
    EXPECT_EQ(spinner.ResolveSpinner(groups, progress)->PropertyId, "New");
    chance.numbers = {30};
    EXPECT_EQ(spinner.ResolveSpinner(groups, progress)->PropertyId, "Held");
    EXPECT_FALSE(spinner.ResolveSpinner({{100, {}}}, progress));
}

}  // namespace
}  // namespace board
