#pragma once

#include <string>

#include "match3/core/basics/base.h"
#include "match3/core/grid/grid_command.h"
#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class IEntityPressableModule;
struct PressResult;

// Swaps the piece of a cell with its neighbour.
class SwapCommand : public IGridCommand {
public:
    SwapCommand(GridCoordinates coordinates, match3::Direction direction) : m_coordinates(coordinates), m_direction(direction) {}

    GridCoordinates Coordinates() const { return m_coordinates; }
    match3::Direction Direction() const { return m_direction; }

    ProcessGridCommandResult Process(IGrid& grid) override;
    std::string ToText() const override;  // "Swap (3,4) Up"

private:
    GridCoordinates m_coordinates;
    match3::Direction m_direction;
};

// Presses everything in a cell.
class PressCommand : public IGridCommand {
public:
    explicit PressCommand(GridCoordinates coordinates) : m_coordinates(coordinates) {}

    ProcessGridCommandResult Process(IGrid& grid) override;
    std::string ToText() const override;  // "Press (2,0)"

protected:
    virtual PressResult Press(IEntityPressableModule& pressable) const;

private:
    GridCoordinates m_coordinates;
};

// Presses a cell in the moment in which the finger comes down. A tutorial that allows the press allows this too.
class PressDownCommand : public PressCommand {
public:
    using PressCommand::PressCommand;

protected:
    PressResult Press(IEntityPressableModule& pressable) const override;
};

// Puts the chosen boost into a cell, or gives it up.
class PlacePlaceableCommand : public IGridCommand {
public:
    explicit PlacePlaceableCommand(GridCoordinates coordinates) : m_coordinates(coordinates) {}

    ProcessGridCommandResult Process(IGrid& grid) override;
    std::string ToText() const override;  // "Place pending placeable at (5,6)"

private:
    bool TryPlace(IGrid& grid) const;

    GridCoordinates m_coordinates;
};

// Chooses a boost, to be placed by the next tap. Making the command already gives up a chosen shuffle.
class SelectPlaceableCommand : public IGridCommand {
public:
    SelectPlaceableCommand(std::string placeableType, engine::Listener<const std::string&> onPlaceablePlaced, IGrid& grid);

    ProcessGridCommandResult Process(IGrid& grid) override;
    std::string ToText() const override { return "Select placeable " + m_placeableType; }

private:
    std::string m_placeableType;
    engine::Listener<const std::string&> m_onPlaceablePlaced;
};

// Chooses the shuffle. Making the command already gives up a chosen boost.
class SelectShuffleCommand : public IGridCommand {
public:
    explicit SelectShuffleCommand(IGrid& grid);

    ProcessGridCommandResult Process(IGrid& grid) override;
    std::string ToText() const override { return "Select Shuffle"; }
};

// Puts the bought shuffle on the board; it asks for the shuffle itself when it goes off.
class ShuffleCommand : public IGridCommand {
public:
    explicit ShuffleCommand(std::string placeableID) : m_placeableID(std::move(placeableID)) {}

    ProcessGridCommandResult Process(IGrid& grid) override;
    std::string ToText() const override { return "Shuffle"; }

private:
    std::string m_placeableID;  // the entity type of the shuffle boost
};

}  // namespace match3
