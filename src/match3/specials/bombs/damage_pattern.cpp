/*
 * Lists the cells of each blast shape as offsets from its centre. DamageOffsets owns the rings and
 * adds larger ones on demand, while a DamagePattern only points to them and so must not outlive
 * it.
 */
#include "match3/specials/bombs/damage_pattern.h"

#include "match3/specials/pieces/special_extras.h"

namespace match3 {

DamageOffsets::DamageOffsets() : m_plusShapeOffsets{{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}} { CacheBlastRingOffsets(k_initialRadius); }

void DamageOffsets::CacheBlastRingOffsets(int maxRadius) {
    // The index of a ring is its radius, so the size is the next radius to add.
    while (static_cast<int>(m_blastOffsets.size()) <= maxRadius) {
        m_blastOffsets.push_back(CreateSquareRing(static_cast<int>(m_blastOffsets.size())));
    }
}

BlastRing DamageOffsets::CreateSquareRing(int radius) {
    if (radius == 0) return {{0, 0}};
    BlastRing ring;
    for (int x = -radius; x <= radius; ++x) ring.insert(ring.end(), {{x, -radius}, {x, radius}});
    // The rows above already hold the corners, so the sides start one cell further in: radius 1
    // gives 6 + 2 = 8 cells, radius 2 gives 10 + 6 = 16.
    for (int y = -radius + 1; y < radius; ++y) ring.insert(ring.end(), {{-radius, y}, {radius, y}});
    return ring;
}

std::vector<const BlastRing*> DamageOffsets::GetRingBlastOffsets(int radius) {
    CacheBlastRingOffsets(radius);
    std::vector<const BlastRing*> rings;
    for (int i = 0; i <= radius; ++i) rings.push_back(&m_blastOffsets[static_cast<std::size_t>(i)]);
    return rings;
}

DamagePattern::DamagePattern(DamageOffsets& damageOffsets, const ExtraProxySO* extra) {
    if (const auto* const area = dynamic_cast<const AreaBombExtraProxySO*>(extra)) {
        m_offsets = damageOffsets.GetRingBlastOffsets(area->blastRadius);
    } else if (dynamic_cast<const IPlusShapeBlast*>(extra)) {
        m_offsets = {&damageOffsets.PlusShapeOffsets()};
    }
}

}  // namespace match3
