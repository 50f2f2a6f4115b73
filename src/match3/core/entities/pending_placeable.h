#pragma once

#include <string>

#include "match3/core/basics/base.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class IGrid;

// A boost that the player has chosen and will now place on the board.
class PendingPlaceable {
public:
    PendingPlaceable(IGrid& grid, std::string type) : m_grid(grid), m_type(std::move(type)) {}

    const std::string& Type() const { return m_type; }  // the type of the entity that will be placed
    // Whether the cell holds something that a boost can be aimed at.
    bool CanPlaceAtCoordinates(GridCoordinates coordinates) const;
    void OnPlaceablePlaced() { OnPlaced.Raise(m_type); }

    Listeners<const std::string&> OnPlaced;

private:
    IGrid& m_grid;
    std::string m_type;
};

}  // namespace match3
