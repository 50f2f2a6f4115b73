#include "engine/base/spline.h"

#include <glm/geometric.hpp>
#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Spline, AnOpenOneIsWalkedEvenlyAndStaysAtItsEnds) {
    const Spline line({{0, 0, 0}, {3, 0, 0}, {10, 0, 0}}, false);
    EXPECT_NEAR(line.Length(), 10, 1e-3);
    for (const auto [share, x] : {std::pair{-1.f, 0.f}, {0.2f, 2.f}, {0.5f, 5.f}, {1.f, 10.f}, {2.f, 10.f}}) {
        EXPECT_NEAR(line.At(share).x, x, 0.01) << share;
    }
    EXPECT_EQ(Spline({{1, 2, 3}}, false).At(0.5f), glm::vec3(1, 2, 3));
}

TEST(Spline, AClosedOneGoesRoundThroughItsPoints) {
    const Spline ring({{1, 0, 0}, {0, 0, 1}, {-1, 0, 0}, {0, 0, -1}}, true);
    for (const auto [share, point] : {std::pair{0.25f, 1u}, {1.f, 0u}, {1.5f, 2u}, {-0.25f, 3u}}) {
        EXPECT_LT(glm::distance(ring.At(share), ring.Points()[point]), 1e-3) << share;
    }
    EXPECT_GT(glm::length(ring.At(0.875f)), 0.85f);  // a straight line would give 0.71
}

}  // namespace
}  // namespace engine
