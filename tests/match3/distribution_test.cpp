// Which piece comes next, and how difficulty has its say in it.
#include <gtest/gtest.h>
#include <limits>

#include "match3/dynamics/matching/match_reduction.h"
#include "match3/dynamics/spawning/entity_spawner.h"
#include "match3/dynamics/spawning/regulator.h"
#include "match3/token_board.h"

namespace match3 {
namespace {

// The seed is fixed, so the counts are the same in every run. With four colours 4000 draws should
// give about 1000 each. A negative number of colours leaves nothing to draw, and 7 is cut to the
// five that exist.
TEST(Match3Distribution, DrawsTheFirstColoursAlike) {
    engine::Random random(3);
    const EntityDistributionRandomSelector selector(random);
    EXPECT_EQ(selector.SelectEntry(EntityTestDistribution(-1)), nullptr);
    EXPECT_EQ(EntityTestDistribution(7).TotalWeight(), 5);
    const EntityTestDistribution four(4);
    std::map<std::string, int> drawn;
    for (int i = 0; i < 4000; ++i) ++drawn[selector.SelectEntry(four)->entityType];
    ASSERT_EQ(drawn.size(), 4u);
    for (const auto& [type, count] : drawn) EXPECT_NEAR(count, 1000, 150) << type;
    EXPECT_FALSE(drawn.contains("TokenPurple"));
}

// Tests with a piece that falls between a red and a blue one.
class MatchReduction : public testing::Test {
protected:
    // The spawner sits above the gap in the middle column. The prototype has gravity, so its
    // predicted resting place is (1, 0), between the red and the blue token.
    MatchReduction() {
        prototype.dynamics = std::make_shared<GravityDynamicsSpecification>();
        spawner.SetPrimaryEntryLocation(board.At(1, 2));
    }

    // Counts the dispensed types and, under the extra key "predicted", the draws in which the
    // reduction worked out a resting place. That key is absent when this never happened.
    std::map<std::string, int> Draw(EDSAMatchReduction& reduction, int count) {
        AdjustableDistributionEntityTypeDispenser dispenser(distribution, selector);
        dispenser.AddAdjuster(reduction);
        std::map<std::string, int> drawn;
        for (int i = 0; i < count; ++i) {
            const auto dispensed = dispenser.TryDispenseEntityType({board.grid, spawner});
            if (dispensed->metadata.predictedRestingLocation) {
                EXPECT_EQ(dispensed->metadata.predictedRestingLocation->Coordinates(), (GridCoordinates{1, 0}));
                ++drawn["predicted"];
            }
            ++drawn[dispensed->entityType];
        }
        return drawn;
    }

    // The order of these members matters: the selector uses the board's random numbers, and the
    // dispenser and spawner refer to what stands above them.
    test::TokenBoard board{{"...", "...", "R.B"}};
    EntityTestDistribution distribution{4};
    EntityDistributionRandomSelector selector{board.random};
    EntitySpecification prototype;
    // The spawner can't be built without a dispenser, but Draw brings its own.
    AdjustableDistributionEntityTypeDispenser unused{distribution, selector};
    EntityInitialGravitySpawner spawner{*board.factory.TryCreateEntity("Piece"), Direction::Down, unused, nullptr};
    RegularProbabilityIterator iterator{EDSAMatchReduction::k_defaultStrength, 0};
};

TEST_F(MatchReduction, AvoidsOrFavoursTheColoursWhereThePieceWillLie) {
    // A positive output avoids matches and a negative one seeks them; at full strength it acts on
    // every draw.
    MGRAdditive harder(1, -1, 1);
    EDSAMatchReduction avoiding(distribution, selector, &prototype, harder, iterator);
    const auto avoided = Draw(avoiding, 1000);
    EXPECT_NEAR(avoided.at("TokenYellow"), 500, 30);  // each colour takes half of the turns, because none comes twice in a row
    EXPECT_NEAR(avoided.at("TokenGreen"), 500, 30);

    MGRAdditive easier(-1, -1, 1);
    EDSAMatchReduction favouring(distribution, selector, &prototype, easier, iterator);
    const auto favoured = Draw(favouring, 1000);
    EXPECT_GT(favoured.at("TokenRed") + favoured.at("TokenBlue"), 950);
}

// The size of the output is the share of draws in which the reduction acts. The iterator spreads
// them evenly, so a quarter of 100 is exactly 25, without a tolerance. At 0, or without a
// prototype whose fall could be predicted, it does nothing.
TEST_F(MatchReduction, ActsAsOftenAsTheRegulatorSays) {
    MGRAdditive quarter(-0.25f, -1, 1);
    EDSAMatchReduction reduction(distribution, selector, &prototype, quarter, iterator);
    EXPECT_EQ(Draw(reduction, 100).at("predicted"), 25);
    MGRAdditive never(0, -1, 1);
    EDSAMatchReduction idle(distribution, selector, &prototype, never, iterator);
    EXPECT_FALSE(Draw(idle, 100).contains("predicted"));
    EDSAMatchReduction withoutPrototype(distribution, selector, nullptr, quarter, iterator);
    EXPECT_FALSE(Draw(withoutPrototype, 100).contains("predicted"));
}

class Breaker : public MGRIDifficultyBreakerBase {
public:
    explicit Breaker(int index) : MGRIDifficultyBreakerBase("Breaker", 0, -1, 0.3f, 0.1f, 3), m_index(index) {}

private:
    // The value is worked out anew at every call.
    bool ShouldRecalculate() const override { return true; }
    int SequenceIndex() const override { return m_index; }
    int m_index;
};

TEST(Match3Regulator, AddsUpItsInputsWithinLimits) {
    MGRIConstant level("Level", 0.25f), size("Size", 0.3f), low("Low", -0.9f);
    // The limits apply to the whole sum: 0.2 + 0.25 + 0.3 = 0.75 is cut to 0.5. With -0.9 added
    // the result is -0.15, and not the -0.4 that would come from the value already cut.
    MGRAdditive regulator(0.2f, -0.5f, 0.5f, {&level, &size});
    EXPECT_FLOAT_EQ(regulator.Output(), 0.5f);
    regulator.AddInput(low);
    EXPECT_FLOAT_EQ(regulator.Output(), -0.15f);

    // The value grows by 0.1 for each step beyond 3 and stops at 0.3: index 2 gives 0, index 5
    // gives 0.2, and index 10 would give 0.7.
    for (const auto& [index, value] : {std::pair{2, 0.0f}, {5, 0.2f}, {10, 0.3f}}) EXPECT_FLOAT_EQ(Breaker(index).GetValue(), value);
    // Without inputs the minimum is the largest number there is, so it can't pull down a
    // comparison with others.
    EXPECT_EQ(MGRIMin("None", {}, false).GetValue(), std::numeric_limits<Number>::max());
    EXPECT_EQ(MGRIMin("Lowest", {&size, &low, &level}, false).GetValue(), -0.9f);

    // Until a known key is chosen the output is 0. An unknown key is refused with false, while
    // adding a key twice throws.
    MGRSwitchable modes;
    EXPECT_EQ(modes.Output(), 0);
    EXPECT_EQ(modes.ToText(), "MGRSwitchable: Active Key:  null ");
    modes.AddRegulator("OpenPlay", regulator);
    EXPECT_FALSE(modes.TrySetRegulatorWithKey("HeroMode"));
    EXPECT_TRUE(modes.TrySetRegulatorWithKey("OpenPlay"));
    EXPECT_FLOAT_EQ(modes.Output(), -0.15f);
    EXPECT_THROW(modes.AddRegulator("OpenPlay", regulator), engine::Error);
}

}  // namespace
}  // namespace match3
