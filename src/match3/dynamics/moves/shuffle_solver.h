#pragma once

#include <optional>

#include "match3/dynamics/matching/match_color.h"
#include "match3/dynamics/moves/look_ahead_patterns.h"
#include "match3/dynamics/moves/shuffling.h"

namespace match3 {

class IGrid;

// Rebuilds the board instead of shuffling at random: it lays out the pieces in patterns that are one swap away from a
// match, the most frequent colour first, each apart from others of its colour. Pieces that fit no pattern go where
// there is room. The same board always gives the same answer.
class ShuffleSolver : public IShuffleSolver {
public:
    explicit ShuffleSolver(IGrid& grid);

    ShuffleArrangement TryGetShuffledEntityPositions(bool includeSpecials) override;

private:
    using EntitiesByMatchType = engine::OrderedMap<MatchColorEnum, std::vector<IEntity*>>;

    // A shuffle that is being worked out.
    struct Layout {
        EntitiesByMatchType entities;  // pieces that still have no place
        engine::OrderedSet<GridCoordinates> freeCells;
        engine::OrderedMap<GridCoordinates, IEntity*> placed;
    };
    struct PatternPlacement {
        const LookAheadPattern* pattern;
        GridCoordinates origin;
    };

    bool CanBeShuffled(IEntity& entity, bool includeSpecials) const;
    Layout CollectEntities(bool includeSpecials) const;
    PatternPlacement FindPlacement(const Layout& layout, const std::vector<IEntity*>& entities) const;
    std::optional<PatternPlacement> TryPlacePattern(const Layout& layout, const LookAheadPattern& pattern, IEntity& specimen) const;
    bool FitsAt(const Layout& layout, const LookAheadPattern& pattern, IEntity& specimen, GridCoordinates origin) const;
    bool CanSwap(const Layout& layout, IEntity& specimen, GridCoordinates source, Direction direction) const;

    IGrid& m_grid;
    LookAheadPattern m_singleEntityLookAheadPattern;
    LookAheadPattern m_singleEntityLookAheadPatternWithoutSurround;
};

}  // namespace match3
