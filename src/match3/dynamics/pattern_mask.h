#pragma once

#include "match3/core/base.h"
#include "match3/core/grid_coordinates.h"

namespace match3 {

class IGridPatternMask;

enum class GridPatternComparisonResultEnum { DoesNotMatch, Matches, Contains };

// A shape of cells: a pattern to look for, or a group of pieces on the board.
class IGridPatternSpecification {
public:
    virtual ~IGridPatternSpecification() = default;
    virtual GridCoordinates Size() const = 0;
    virtual int Count() const = 0;
    virtual Maybe<IGridPatternMask> Mask() const = 0;
};

}  // namespace match3
