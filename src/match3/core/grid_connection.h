#pragma once

#include "match3/core/grid_coordinates.h"
#include "match3/dynamics/support.h"

namespace match3 {

class IGrid;
class IGridLocation;

// Sends pieces elsewhere than to the next cell, and holds up those that may not go there.
class IGridRedirector {
public:
    virtual ~IGridRedirector() = default;
    virtual IEntitySupport& Support() = 0;
    // Puts its connections into the grid.
    virtual bool TryApplyToGrid(IGrid& grid) = 0;
};

// The way out of a cell in one direction. Everything that walks the board follows connections, never coordinates, so
// that tunnels can bridge a gap without anybody knowing.
class IGridConnection {
public:
    virtual ~IGridConnection() = default;
    virtual Maybe<IGridLocation> Destination() const = 0;
    // In which a piece travels when it arrives.
    virtual match3::Direction Direction() const = 0;
    virtual Maybe<IGridRedirector> Redirector() const { return {}; }
    virtual bool Redirection() const { return false; }
    // What a piece that may not be redirected runs against; none for plain connections.
    virtual Maybe<IEntitySupportRedirect> Obstruction() { return {}; }
};

}  // namespace match3
