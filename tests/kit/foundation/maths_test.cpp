/*
 * Checks splines, Bezier curves and small arithmetic helpers against values worked out by hand.
 * The spline cases build paths through a few way points and look points up by index, so they pin
 * down how many points a piece adds as well as where it runs. The other cases feed in edge values,
 * such as an empty range, a zero divisor or a point at a circle's centre.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "kit/foundation/maths/math_extensions.h"
#include "kit/foundation/maths/spline_utils.h"

namespace foundation {
namespace {

void ExpectNear(const glm::vec3& actual, const glm::vec3& expected) {
    EXPECT_LT(glm::distance(actual, expected), 1e-4f) << actual.x << " " << actual.y << " " << actual.z;
}

TEST(SplineUtilsTest, PathsPassTheirWayPoints) {
    const std::vector<glm::vec3> corner{{0, 0, 0}, {4, 0, 0}, {4, 0, 4}};
    for (const auto& path :
         {SplineUtils::BuildPathC1Continuity(corner, {1, 0, 0}, 4, 0.5f), SplineUtils::BuildPathC2Continuity(corner, 4, 0.5f)}) {
        // Two pieces of 4 points make 8. The start is left out and a piece ends on its way point,
        // hence index 3 and 7.
        ASSERT_EQ(path.size(), 8u);
        ExpectNear(path[3], corner[1]);
        ExpectNear(path[7], corner[2]);
        EXPECT_GT(path[4].x, 4) << "it swings out behind the corner";
    }
    EXPECT_TRUE(SplineUtils::BuildPathC2Continuity({}, 4, 0.5f).empty());
}

TEST(SplineUtilsTest, PathsKeepStraightLines) {
    // The doubled way point makes a piece without length. A NaN from it would fail below, as NaN
    // equals nothing.
    const std::vector<glm::vec3> line{{0, 0, 0}, {1, 0, 0}, {1, 0, 0}, {2, 0, 0}};
    for (const glm::vec3& point : SplineUtils::BuildPathC2Continuity(line, 5, 0.3f)) EXPECT_EQ(point.z, 0);
}

TEST(SplineUtilsTest, PathsGrowPieceByPiece) {
    const std::vector<glm::vec3> points{{0, 0, 0}, {4, 0, 0}, {4, 0, 4}, {8, 0, 4}};
    SplineUtils::Path whole, grown;
    SplineUtils::CombinePathC1Continuity(0, points, {}, 4, 0.5f, whole);
    // The first piece adds 3 points and the later two 4 each: 3 + 4 + 4 = 11, with ends at index
    // 2, 6 and 10.
    ASSERT_EQ(whole.size(), 11u);
    ExpectNear(whole[6], points[2]);
    ExpectNear(whole[10], points[3]);
    EXPECT_GT(whole[4].x, 4) << "it swings out behind the corner";

    SplineUtils::CombinePathC1Continuity(0, std::span(points).first(2), {}, 4, 0.5f, grown);
    ExpectNear(grown.back(), points[1]);
    // The given direction is that of the first piece, so the join comes out as in the path built
    // at once.
    SplineUtils::CombinePathC1Continuity(1, std::span(points).subspan(1), {1, 0, 0}, 4, 0.5f, grown);
    ASSERT_EQ(grown.size(), whole.size());
    for (std::size_t i = 0; i < whole.size(); ++i) ExpectNear(grown[i], whole[i]);
    EXPECT_THROW(SplineUtils::CombinePathC1Continuity(0, points, {}, 2, 0.5f, whole), engine::Error);
}

TEST(BezierCurvesTest, OnlyFlatCurvesGoOnBeyondTheirEnds) {
    // In 3D the share 1.5 is held at the end point. In 2D it runs on: evenly spaced points make x
    // = 3t, so 4.5.
    ExpectNear(BezierCurves::GetPointOnCurve(glm::vec3(0), {3, 0, 0}, {1, 0, 0}, {2, 0, 0}, 1.5f), {3, 0, 0});
    EXPECT_FLOAT_EQ(BezierCurves::GetPointOnCurve(glm::vec2(0), {3, 0}, {1, 0}, {2, 0}, 1.5f).x, 4.5f);
}

TEST(MathExtensionsTest, FollowsItsRules) {
    EXPECT_EQ(MathExtensions::Reciprocal(0.f), 0);
    EXPECT_EQ(MathExtensions::Reciprocal(4.0), 0.25);
    for (const auto& [x, y] : {std::pair{5.f, 150.f}, {-3.f, 100.f}, {20.f, 200.f}})
        EXPECT_EQ(MathExtensions::ReMap(x, 0, 10, 100, 200), y);
    // A source range without width gives the lower target instead of dividing by zero.
    EXPECT_EQ(MathExtensions::ReMap(3, 2, 2, 100, 200), 100);
    EXPECT_FLOAT_EQ(MathExtensions::YawRelativeToDirection(10, {-2, 0, 0}), -80);
    EXPECT_EQ(MathExtensions::ConvertToSignedAngleDegrees(180), 180);
    EXPECT_EQ(MathExtensions::ConvertToSignedAngleDegrees(270), -90);
    EXPECT_EQ(MathExtensions::NearestPointOnCircle({0, 3}, {0, 0}, 2), glm::vec2(0, 2));
    EXPECT_EQ(MathExtensions::NearestPointOnCircle({1, 1}, {1, 1}, 2), glm::vec2(1, 1));
    EXPECT_EQ(MathExtensions::Wrap(-1.f, 0.f, 10.f), -1);
    // The % operator would give -1 here.
    EXPECT_EQ(MathExtensions::BetterModulo(-1, 5), 4);
    EXPECT_THROW(MathExtensions::BetterModulo(1, 0), engine::Error);
    const auto [increment, last] = MathExtensions::SplitIntoIncrements(3, 10);
    EXPECT_EQ(increment, 3);
    EXPECT_EQ(last, 1);
    // 3 / 5 is 0 in whole numbers, but an increment is at least 1.
    EXPECT_EQ(MathExtensions::SplitIntoIncrements(5, 3).increment, 1);
}

}  // namespace
}  // namespace foundation
