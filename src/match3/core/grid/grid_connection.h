#pragma once

#include "match3/core/grid/grid_coordinates.h"
#include "match3/dynamics/movement/support.h"

namespace match3 {

class IGrid;
class IGridLocation;
class TunnelRedirector;

// The way out of a cell in one direction. Everything that walks the board follows connections, never coordinates, so
// that tunnels can bridge a gap without anybody knowing.
class IGridConnection {
public:
    virtual ~IGridConnection() = default;
    virtual Maybe<IGridLocation> Destination() const = 0;
    // The direction in which a piece travels when it arrives.
    virtual match3::Direction Direction() const = 0;
    virtual Maybe<TunnelRedirector> Redirector() const { return {}; }
    virtual bool Redirection() const { return false; }
    // What blocks a piece that may not be redirected, such as the floor that a tunnel is for it; none for connections to a
    // neighbouring cell.
    virtual Maybe<IEntitySupportRedirect> Obstruction() { return {}; }
};

// A connection to the neighbouring cell.
class AdjacentGridConnection : public IGridConnection {
public:
    AdjacentGridConnection(IGridLocation& destination, match3::Direction direction) : m_destination(destination), m_direction(direction) {}

    Maybe<IGridLocation> Destination() const override { return m_destination; }
    match3::Direction Direction() const override { return m_direction; }

private:
    IGridLocation& m_destination;
    match3::Direction m_direction;
};

// A connection that leads wherever its tunnel sends pieces. For those that may not be redirected the tunnel is a floor.
class RedirectedGridConnection : public IGridConnection, public IEntitySupportRedirect {
public:
    RedirectedGridConnection(IGridLocation& destination, match3::Direction direction, TunnelRedirector& redirector)
        : m_destination(destination), m_direction(direction), m_redirector(redirector) {}

    Maybe<IGridLocation> Destination() const override { return m_destination; }
    match3::Direction Direction() const override { return m_direction; }
    Maybe<TunnelRedirector> Redirector() const override { return m_redirector; }
    bool Redirection() const override { return true; }
    Maybe<IEntitySupportRedirect> Obstruction() override { return *this; }
    Maybe<IEntitySupport> SupportRedirect() override;

private:
    IGridLocation& m_destination;
    match3::Direction m_direction;
    TunnelRedirector& m_redirector;
};

// Sends pieces that leave one cell in one direction to another cell.
class TunnelRedirector : public EntitySupportBase {
public:
    TunnelRedirector(IGridLocation& locationIn, Direction directionIn, IGridLocation& locationOut, Direction directionOut)
        : m_in(locationIn, directionIn, *this), m_out(locationOut, directionOut, *this) {}

    IGridConnection& In() { return m_in; }
    IGridConnection& Out() { return m_out; }
    // Puts its connections into the grid.
    bool TryApplyToGrid(IGrid& grid);

private:
    RedirectedGridConnection m_in;
    RedirectedGridConnection m_out;
};

}  // namespace match3
