/*
 * Fills quadtrees with small squares and checks where they end up, how many nodes are taken from
 * the shared pool and which neighbour is found. The tree tells a place its leaf through SetParent,
 * which lets the tests look at the leaf from outside. The search is compared with a plain loop
 * over the places.
 */
#include "kit/foundation/utils/quadtree.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"

namespace foundation {
namespace {

struct Place : IQuadtreeContent {
    explicit Place(glm::vec2 corner) : bounds{corner, corner + 0.1f} {}
    void SetParent(Quadtree* parent) override { leaf = parent; }
    engine::Rect Bounds() const override { return bounds; }

    engine::Rect bounds;
    Quadtree* leaf = nullptr;
};

constexpr engine::Rect k_map{{0, 0}, {16, 16}};

TEST(QuadtreeTest, ACrowdSplitsTheTreeDownToItsDeepestLevel) {
    Quadtree::Pool pool(100);
    Quadtree tree;
    tree.Initialise(pool, 4, 3, 0, k_map);
    std::vector<Place> crowd(5, Place({1, 1}));
    for (Place& place : crowd) tree.Insert(place);
    // Five places exceed the limit of 4, and lying together they force three splits of 4 nodes
    // each. The side shrinks from 16 to 8, 4 and 2, where the depth limit lets the leaf hold all
    // five.
    EXPECT_EQ(pool.NumberFreeItems(), 100 - 3 * 4);
    EXPECT_EQ(crowd[0].leaf->GetBounds(), (engine::Rect{{0, 0}, {2, 2}}));
    EXPECT_EQ(crowd[0].leaf->Content().Count(), 5);

    Place outside({20, 20});
    tree.Insert(outside);
    EXPECT_EQ(outside.leaf, nullptr);
    tree.Clear();
    EXPECT_EQ(pool.NumberFreeItems(), 100);
}

TEST(QuadtreeTest, FindsTheNearest) {
    Quadtree::Pool pool(20);  // a pool so small that it runs out; then leaves grow instead of being split
    Quadtree tree;
    // Sixty places at 2 to a leaf need 30 leaves, but 20 nodes allow five splits and so 16 leaves
    // at most.
    tree.Initialise(pool, 2, 5, 0, k_map);
    engine::Random random(7);
    std::vector<Place> places;
    for (int i = 0; i < 60; ++i) places.emplace_back(glm::vec2(random.Float(0, 15), random.Float(0, 15)));
    // Inserted only once the vector is full, because its growth moves the places and the tree
    // refers to them where they are.
    for (Place& place : places) tree.Insert(place);

    for (const Place& searcher : places) {
        const glm::vec2 centre = searcher.bounds.Centre();
        const auto distance = [&](const IQuadtreeContent& place) { return glm::distance(place.Bounds().Centre(), centre); };
        float nearest = 100;
        for (const Place& place : places) {
            if (&place != &searcher) nearest = std::min(nearest, distance(place));
        }
        const auto found = tree.FindNearestNeighbour({centre - 20.f, centre + 20.f}, searcher.bounds);
        EXPECT_FLOAT_EQ(distance(*found), nearest);
    }
    // Places reach 15.1 at most, so this corner is empty and nothing is found.
    EXPECT_FALSE(tree.FindNearestNeighbour({{15.5f, 15.5f}, {16, 16}}, {}));
}

}  // namespace
}  // namespace foundation
