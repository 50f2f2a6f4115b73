/*
 * Expands authored patterns into the distinct layouts that a search can try.
 * RefreshVariantsAndSurroundingPoints asks CreateVariant for eight mirrored and turned copies, and
 * each copy works out its own surrounding cells. A comparison with operator== then leaves out the
 * repeats that a symmetrical pattern yields. Patterns() shows what the last refresh left, so a
 * change to the authored list counts only after the next one.
 */
#include "match3/dynamics/moves/look_ahead_patterns.h"

#include <algorithm>

#include "engine/base/ordered.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace match3 {

namespace {

const engine::Registered<LookAheadPatternsSO> s_patterns;

constexpr int k_variantCount = 8;
constexpr GridCoordinates k_neighbours[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};

Direction Turn(Direction direction, int eighths) {
    constexpr int k_count = static_cast<int>(Direction::Count);
    return static_cast<Direction>((static_cast<int>(direction) + eighths + k_count) % k_count);
}

bool HaveEqualPoints(const std::vector<GridCoordinates>& a, const std::vector<GridCoordinates>& b) {
    return std::is_permutation(a.begin(), a.end(), b.begin(), b.end());
}

}  // namespace

void LookAheadPattern::Describe(engine::Fields& f) {
    f("Points", m_points)("SwapSource", m_swapSource)("SwapDirection", m_swapDirection, engine::FieldStyle::ByName);
}

bool operator==(const LookAheadPattern& a, const LookAheadPattern& b) {
    return HaveEqualPoints(a.m_points, b.m_points) && a.m_swapSource == b.m_swapSource && a.m_swapDirection == b.m_swapDirection;
}

void LookAheadPattern::RefreshSurroundingPoints() {
    engine::OrderedSet<GridCoordinates> surrounding;
    for (const GridCoordinates point : m_points) {
        for (const GridCoordinates neighbour : k_neighbours) surrounding.Add(point + neighbour);
    }
    // Has to wait for the whole loop above, because a point can be the neighbour of another: {0,
    // 0} and {1, 0} add eight cells, two of them the points themselves, and six remain.
    for (const GridCoordinates point : m_points) surrounding.Remove(point);
    m_surroundingPoints.assign(surrounding.begin(), surrounding.end());
}

// Bit 1 mirrors left and right, bit 2 top and bottom, bit 4 then gives a quarter turn clockwise.
LookAheadPattern LookAheadPattern::CreateVariant(int variant) const {
    GridCoordinates size;
    // Mirrors and turn work within this box, counted from 0. For variant 5 of a row of three,
    // size.x is 3, the mirror takes {0, 0} to {2, 0}, and the turn takes that to {0, 0}.
    for (const GridCoordinates point : m_points) size = {std::max(size.x, point.x + 1), std::max(size.y, point.y + 1)};
    const auto place = [&](GridCoordinates c) {
        if (variant & 1) c.x = size.x - 1 - c.x;
        if (variant & 2) c.y = size.y - 1 - c.y;
        return variant & 4 ? GridCoordinates{c.y, size.x - 1 - c.x} : c;
    };
    LookAheadPattern made = *this;
    for (GridCoordinates& point : made.m_points) point = place(point);
    made.m_swapSource = place(m_swapSource);
    const bool isHorizontal = m_swapDirection == Direction::Left || m_swapDirection == Direction::Right;
    // A mirror reverses only a swap along its own axis, by half a turn; bit 1 leaves a swap
    // upwards as it is.
    if (variant & (isHorizontal ? 1 : 2)) made.m_swapDirection = Turn(made.m_swapDirection, 4);
    if (variant & 4) made.m_swapDirection = Turn(made.m_swapDirection, 2);
    made.RefreshSurroundingPoints();
    return made;
}

void LookAheadPatternsSO::Describe(engine::Fields& f) { f("Patterns", m_patterns); }

void LookAheadPatternsSO::RefreshVariantsAndSurroundingPoints() {
    m_patternsWithVariants.clear();
    for (const LookAheadPattern& pattern : m_patterns) {
        for (int variant = 0; variant < k_variantCount; ++variant) {
            LookAheadPattern made = pattern.CreateVariant(variant);
            const auto& present = m_patternsWithVariants;
            // Keeps the authored order, which matters because ShuffleSolver takes the first
            // pattern that fits.
            if (std::find(present.begin(), present.end(), made) == present.end()) m_patternsWithVariants.push_back(std::move(made));
        }
    }
}

}  // namespace match3
