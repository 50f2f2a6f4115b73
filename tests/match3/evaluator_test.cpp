// Shapes, and what counts as a match.
#include <gmock/gmock.h>

#include "engine/assets/assets.h"
#include "match3/dynamics/matching/match_evaluator.h"

namespace match3 {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Comparison = GridPatternComparisonResultEnum;
using Mask = FixedLongGridPatternMask;

// Makes a mask from a drawing, with the top row first.
Mask Draw(const std::vector<std::string>& rows, GridCoordinates corner = {}) {
    // The mask starts as the single cell at the corner and makes room as cells are set. Dots are
    // not written, so empty rows or columns at the edge of a drawing do not widen it.
    Mask mask(GridBounds{corner, corner});
    for (int y = 0; y < static_cast<int>(rows.size()); ++y) {
        // Drawings run from top to bottom, but y grows upwards, so the last string is y = 0.
        const std::string& row = rows[rows.size() - 1 - y];
        for (int x = 0; x < static_cast<int>(row.size()); ++x) {
            if (row[x] != '.') mask.TrySetBitForRelativeCoordinates({x, y}, true);
        }
    }
    return mask;
}

TEST(PatternMask, CellsKeepTheirPlaceOnTheBoardWhenTheMaskMakesRoom) {
    Mask mask = Draw({"####"}, {10, 5});
    // A cell to the left of and below the corner moves the offset to (10 - 2, 5 - 3) = (8, 2). The
    // cells set before must still answer to their old places on the board.
    EXPECT_TRUE(mask.TrySetBitForRelativeCoordinates({-2, -3}, true));
    EXPECT_EQ(mask.GridOffset(), (GridCoordinates{8, 2}));
    EXPECT_TRUE(mask.GetBitForGridCoordinates({8, 2}));
    EXPECT_TRUE(mask.GetBitForGridCoordinates({10, 5}));
    EXPECT_TRUE(mask.GetBitForGridCoordinates({13, 5}));
    EXPECT_FALSE(mask.GetBitForGridCoordinates({9, 5}));
    EXPECT_EQ(mask.CalculateUnitCount(), 5);

    // Columns 8 to 71 are exactly 64, the most that fit. A refused cell leaves the count as it
    // was.
    EXPECT_TRUE(mask.TrySetBitForGridCoordinates({8 + 63, 2}, true));
    EXPECT_FALSE(mask.TrySetBitForGridCoordinates({8 + 64, 2}, true));  // refused, because the mask would have 65 columns
    EXPECT_EQ(mask.CalculateUnitCount(), 6);
    // Asking outside the mask is allowed and gives false.
    EXPECT_FALSE(mask.GetBitForRelativeCoordinates({0, 40}));
}

TEST(PatternMask, ClearingAnEdgeShrinksTheBounds) {
    Mask mask = Draw({"###", "###", "###"});
    // A hole in the middle leaves the bounds alone. They shrink once the whole bottom row has been
    // cleared.
    mask.TrySetBitForRelativeCoordinates({1, 1}, false);
    EXPECT_EQ(mask.DetailBounds(), (GridBounds{{0, 0}, {2, 2}}));
    for (int x = 0; x < 3; ++x) mask.TrySetBitForRelativeCoordinates({x, 0}, false);
    EXPECT_EQ(mask.DetailBounds(), (GridBounds{{0, 1}, {2, 2}}));
}

TEST(PatternMask, ShapesAreJoinedWhereTheyLieOnTheBoard) {
    Mask mask = Draw({"#"}, {5, 5});
    EXPECT_TRUE(mask.TryOverlayMask(Draw({"##", "#."}, {2, 3})));
    // The shift is added to the mask's own place: (8, 8) + (-1, -1) = (7, 7).
    EXPECT_TRUE(mask.TryOverlayMask(Draw({"#"}, {8, 8}), {-1, -1}));
    mask.ShiftDetailToOrigin();
    // The lowest set cell on both axes is (2, 3), which becomes the offset. Counted from there,
    // the cell at (7, 7) is (5, 4), the upper corner of the bounds.
    EXPECT_EQ(mask.GridOffset(), (GridCoordinates{2, 3}));
    EXPECT_EQ(mask.DetailBounds(), (GridBounds{{0, 0}, {5, 4}}));
    // The text starts with the lowest row, and the upper corner is exclusive: x runs from 2 to 7
    // and y from 3 to 7.
    EXPECT_EQ(GridPatternMaskUtils::CreateMaskString(mask, {{2, 3}, {8, 8}}), "100000\n110000\n000100\n000000\n000001\n");
}

TEST(PatternMask, APatternIsFoundAtItsFirstPlace) {
    struct Case {
        std::vector<std::string> shape, pattern;
        Comparison result;
        GridCoordinates offset;
    };
    // An offset of (-1, -1) stands for no match. Five in a row hold the line of three at x = 0, 1
    // and 2, and the first is reported. In the third case the bottom row is too short, so the line
    // is found at y = 1.
    const Case cases[] = {
        {{"###"}, {"###"}, Comparison::Matches, {0, 0}},
        {{"#####"}, {"###"}, Comparison::Contains, {0, 0}},
        {{"###", "##."}, {"###"}, Comparison::Contains, {0, 1}},
        {{".##", "##."}, {"##", "##"}, Comparison::DoesNotMatch, {-1, -1}},
        {{"##"}, {"###"}, Comparison::DoesNotMatch, {-1, -1}},
        {{"###"}, {"#", "#"}, Comparison::DoesNotMatch, {-1, -1}},
        {{"..#", "..#", "###"}, {"#", "#", "#"}, Comparison::Contains, {2, 0}},
    };
    for (const Case& c : cases) {
        const auto found =
            GridPatternUtils::SearchForPattern(GridPatternSpecification(Draw(c.shape)), GridPatternSpecification(Draw(c.pattern)));
        EXPECT_EQ(found.result, c.result) << testing::PrintToString(c.shape);
        EXPECT_EQ(found.offset, c.offset) << testing::PrintToString(c.shape);
    }
}

// The game's own patterns.
class EvaluatorTest : public testing::Test {
protected:
    // The path is relative, so the test has to run in the folder that contains "assets".
    static EntityMatchEvaluatorConfig ReadPatterns() {
        return JsonEntityMatchEvaluatorConfigProvider::Parse(*engine::FolderSource("assets").Read("EntityMatchEvaluatorConfig.json"));
    }
    static EntitySpecialSpawnData Specials() {
        EntitySpecialSpawnData specials;
        specials.TryAddEntitySpecialIDsForPattern("Line4H", {"LineBomb"});
        return specials;
    }
    EntityMatchResult Evaluate(const std::vector<std::string>& shape, GridCoordinates corner = {}) {
        const GridPatternSpecification pattern(Draw(shape, corner));
        // The upper corner is inclusive here, hence the minus one: a shape of 3 by 3 at (0, 0)
        // gets the bounds (0, 0) to (2, 2).
        return evaluator.EvaluatePattern(pattern, {corner, corner + pattern.Size() - GridCoordinates{1, 1}});
    }

    EntityMatchEvaluator evaluator{ReadPatterns(), Specials()};
};

TEST_F(EvaluatorTest, EachShapeEarnsItsPattern) {
    struct Case {
        std::vector<std::string> shape;
        std::string id;
    };
    // An empty id means no match. The number of cells is not enough: the last shape has five but
    // no three in a line. Six in a row still count as the line of five.
    const Case cases[] = {
        {{"##"}, ""},
        {{"#.", "##"}, ""},
        {{"###"}, "Line3H"},
        {{"#", "#", "#"}, "Line3V"},
        {{"####"}, "Line4H"},
        {{"##", "##"}, "Square"},
        {{"######"}, "Line5H"},
        {{".#.", "###", ".#."}, "Plus"},
        {{"###", ".#.", ".#."}, "T2"},
        {{".#.", ".#.", "###"}, "T1"},
        {{"..#", "..#", "###"}, "L1"},
        {{"#..", "#..", "###"}, "L2"},
        {{"##.", ".##", "..#"}, ""},
    };
    for (const Case& c : cases) {
        const EntityMatchResult result = Evaluate(c.shape);
        EXPECT_EQ(result.PrimarySpecification() ? result.PrimarySpecification()->id : "", c.id) << testing::PrintToString(c.shape);
        EXPECT_EQ(result.HasMatch(), !c.id.empty());
    }
}

TEST_F(EvaluatorTest, FurtherPatternsOfTheGroupMatchWithTheLargest) {
    // The L takes five of the seven cells and the line of four adds one more. The cell that hangs
    // below the line belongs to neither and stays out.
    const EntityMatchResult result = Evaluate({"#...", "#...", "####", "...#"}, {3, 2});
    EXPECT_EQ(result.PrimarySpecification()->id, "L2");
    EXPECT_EQ(result.Mask()->CalculateUnitCount(), 6);  // counts the line of four that crosses the shape, too
    const EntityMatchResult line = Evaluate({"#####", "....#"}, {3, 2});
    EXPECT_EQ(line.PrimarySpecification()->id, "Line5H");
    // The primary location is where the pattern itself lies, in the upper row at y = 3. Location
    // is the corner of the whole shape, and the mask is counted from there, so (4, 0) is the loose
    // cell under the line.
    EXPECT_EQ(line.PrimaryLocation(), (GridCoordinates{3, 3}));
    EXPECT_EQ(line.Location(), (GridCoordinates{3, 2}));
    EXPECT_FALSE(line.Mask()->GetBitForRelativeCoordinates({4, 0}));
    EXPECT_EQ(line.Mask()->CalculateUnitCount(), 5);
}

TEST_F(EvaluatorTest, SpecialsAreThoseOfTheChosenPattern) {
    EXPECT_THAT(Evaluate({"####"}).Specials(), ElementsAre("LineBomb"));
    EXPECT_THAT(Evaluate({"###"}).Specials(), IsEmpty());
    // The extra cell changes neither the pattern nor its special.
    EXPECT_THAT(Evaluate({"####", "#..."}).Specials(), ElementsAre("LineBomb"));
}

TEST_F(EvaluatorTest, EmptyRowsAroundAPatternDoNotMoveItsCells) {
    // Both patterns stand in the same group, so their cells are joined in one result. H carries an
    // empty row and column on purpose.
    const EntityMatchEvaluator padded(
        JsonEntityMatchEvaluatorConfigProvider::Parse(R"({"MinimumMatchCount": 3, "MatchSpecificationsByCount": [[
            {"ID": "H", "GridPattern": {"Mask": ["0000", "1110"]}}, {"ID": "V", "GridPattern": {"Mask": ["10", "10", "10"]}}]]})"),
        {});
    const EntityMatchResult result = padded.EvaluatePattern(GridPatternSpecification(Draw({"###", "#..", "#.."})), {{}, {2, 2}});
    // With the lowest row first, the column fills y = 0 to 2 and the line lies at y = 2, just as
    // drawn. Had the padding counted, the line would have moved.
    EXPECT_EQ(GridPatternMaskUtils::CreateMaskString(*result.Mask(), {{}, {4, 4}}), "1000\n1000\n1110\n0000\n");
    EXPECT_THROW(JsonEntityMatchEvaluatorConfigProvider::Parse(R"({"MatchSpecificationsByCount": [[{"ID": "Empty"}]]})"), engine::Error);
}

}  // namespace
}  // namespace match3
