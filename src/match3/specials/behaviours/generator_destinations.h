#pragma once

#include <vector>

#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

class GeneratorBehaviorExtraProxySO;
class IEntity;
class IGrid;
class IGridLocation;

// Where a generator's tokens can go, as the board is now.
class GeneratorDestinations {
public:
    using Entities = std::vector<IEntity*>;
    using Cells = std::vector<GridCoordinates>;

    GeneratorDestinations(IEntity& generator, const GeneratorBehaviorExtraProxySO& settings)
        : m_generator(generator), m_settings(settings) {}

    // The pieces near the generator; others are added when those are too few.
    Entities PiecesNearby(int wanted) const;
    // Collects pieces from the highest row down, as many as the settings make at a time, and empty cells where the pieces don't suffice.
    void FromTheTop(Entities& pieces, Cells& emptyCells) const;
    Cells CellsForTiles() const;
    // The generator's own cell and those around it.
    Cells CellsAround() const;

    // Cells to be drawn by chance. Those that keep the tokens apart come first, where the settings want that.
    struct Draw {
        Cells cells;
        Cells preferred;
    };
    Draw DrawFrom(Cells cells) const;
    GridCoordinates TakeOne(Draw& draw) const;

private:
    IGrid& Board() const;
    bool IsReplaceable(IEntity& entity, const Entities& taken) const;
    bool IsNearby(IEntity& entity) const;
    bool TakePiecesFromTheTop(Entities& targets, int wanted, bool respectTargeting) const;
    Cells TakeEmptyCellsFromTheTop(int wanted) const;
    bool HasRoomForToken(const IGridLocation& location) const;
    bool TakesTile(IGridLocation& location) const;
    void RemoveNeighboursOf(GridCoordinates cell, Cells& from) const;

    IEntity& m_generator;
    const GeneratorBehaviorExtraProxySO& m_settings;
};

}  // namespace match3
