#pragma once

#include <vector>

#include "match3/core/basics/base.h"

namespace match3 {

class IGridLocation;

// A column of gravity: cells linked by their flow, from one that nothing flows into downwards. It carries to each cell
// whether pieces may slide into it.
class GridTrack {
public:
    // The track's cells, the head first.
    const std::vector<IGridLocation*>& Locations() const { return m_locations; }
    int Length() const { return static_cast<int>(m_locations.size()); }

    void AddLocation(IGridLocation& location);

    // The track that this one runs into at its lower end, and where.
    Maybe<GridTrack> Joins() const { return m_joins; }
    int JoinsAtIndex() const { return m_joinsAtIndex; }
    void JoinToTrack(GridTrack& joins, int index);

    // Hands a cell's new cascade status down the track.
    void OnCascadePolicyChangedAtIndex(int index);

private:
    std::vector<IGridLocation*> m_locations;
    Maybe<GridTrack> m_joins;
    int m_joinsAtIndex = 0;
};

}  // namespace match3
