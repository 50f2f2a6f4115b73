/*
 * Holds the coloured entities that are on the board and picks from them the most frequent colour
 * that nobody has locked. The tallies are made afresh at each call, so a target that becomes
 * unavailable stops counting without leaving the set.
 */
#include "match3/core/entities/entity_tracker.h"

#include "match3/core/objectives/target.h"
#include "match3/dynamics/matching/matching.h"

namespace match3 {

namespace {

constexpr int k_countedColours = static_cast<int>(MatchColorEnum::Purple) + 1;

bool HasColour(const IEntity& entity) { return entity.Matching() && entity.Matching()->Color(); }

}  // namespace

void EntityColourTracker::OnEntityAttachedToGrid(IEntity& entity) {
    if (HasColour(entity)) m_attachedEntities.Add(&entity);
}

void EntityColourTracker::OnEntityDetachedFromGrid(IEntity& entity) {
    if (HasColour(entity)) m_attachedEntities.Remove(&entity);
}

MatchColorEnum EntityColourTracker::GetUnlockedColourWithHighestFrequency() const {
    std::array<int, k_countedColours> tallies{};
    for (const IEntity* entity : m_attachedEntities) {
        if (!entity->Target() || !entity->Target()->TargetAvailabilityCondition()) continue;
        const auto colour = static_cast<std::size_t>(entity->Matching()->Color()->MatchType());
        // Colours above Purple have no tally and are passed over.
        if (colour < tallies.size()) ++tallies[colour];
    }
    int best = -1;
    for (int colour = 0; colour < k_countedColours; ++colour) {
        if (m_lockedColours.Contains(static_cast<MatchColorEnum>(colour))) continue;
        // Unlocked tallies of 0, 4 and 4 give colour 1, for a tie doesn't replace the earlier one.
        if (best < 0 || tallies[colour] > tallies[best]) best = colour;
    }
    return static_cast<MatchColorEnum>(std::max(best, 0));
}

}  // namespace match3
