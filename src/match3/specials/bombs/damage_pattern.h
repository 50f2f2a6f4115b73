#pragma once

#include <deque>
#include <vector>

#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class ExtraProxySO;

// Offsets of cells that are hit at the same time.
using BlastRing = std::vector<GridCoordinates>;

// The shapes of all blasts. Each ring is worked out once and shared by all specials of the match.
class DamageOffsets {
public:
    DamageOffsets();

    void CacheBlastRingOffsets(int maxRadius);
    // The square around a cell from the inside to the outside, ring 0 being the cell itself.
    std::vector<const BlastRing*> GetRingBlastOffsets(int radius);
    // A cell and its four neighbours, as one ring.
    const BlastRing& PlusShapeOffsets() const { return m_plusShapeOffsets; }

private:
    static constexpr int k_initialRadius = 10;

    static BlastRing CreateSquareRing(int radius);

    std::deque<BlastRing> m_blastOffsets;  // a deque, as patterns point to its rings while more are added
    BlastRing m_plusShapeOffsets;
};

// What a special hits around itself while it is active, ring by ring.
class DamagePattern {
public:
    // Makes the pattern that the special's extra settings ask for; others than blasts hit nothing.
    DamagePattern(DamageOffsets& damageOffsets, const ExtraProxySO* extra);

    const std::vector<const BlastRing*>& Offsets() const { return m_offsets; }
    // The number of rings beyond the first.
    int Range() const { return m_offsets.empty() ? 0 : static_cast<int>(m_offsets.size()) - 1; }

private:
    std::vector<const BlastRing*> m_offsets;
};

}  // namespace match3
