#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "match3/core/grid/grid_coordinates.h"

namespace match3 {

enum class GridPatternComparisonResultEnum {
    DoesNotMatch,
    Matches,   // the same shape
    Contains,  // the pattern lies inside, and there are further cells
};
enum class GridPatternMaskOverlayOperationEnum { Additive, Subtractive };

// A set of cells, at most 64 by 64. The mask keeps one word a row, so that shapes are moved and compared row by row. Its own coordinates
// are relative: they count from the cell of the board that the offset names.
class FixedLongGridPatternMask {
public:
    static constexpr GridCoordinates k_maxDetailCapacity{64, 64};

    FixedLongGridPatternMask() = default;
    // Makes a mask without cells yet, counting from the bounds' lower corner.
    explicit FixedLongGridPatternMask(const GridBounds& bounds) : m_gridOffset(bounds.min) {}
    // Column 0 is a word's highest bit. Empty rows and columns in front are cut off and go into the offset.
    explicit FixedLongGridPatternMask(std::vector<std::uint64_t> rows) : m_rows(std::move(rows)) { ShiftDetailToOrigin(); }

    GridCoordinates GridOffset() const { return m_gridOffset; }
    // The rectangle that holds all cells, as relative coordinates, the far corner included. It can be larger after cells were set.
    const GridBounds& DetailBounds() const { return m_detailBounds; }
    int CalculateUnitCount() const;

    // Beyond the mask there are no cells.
    bool GetBitForRelativeCoordinates(GridCoordinates c) const;
    bool GetBitForGridCoordinates(GridCoordinates c) const { return GetBitForRelativeCoordinates(c - m_gridOffset); }

    // Sets a cell. Makes room where needed, which can move the offset; false when the shape would become too large.
    bool TrySetBitForRelativeCoordinates(GridCoordinates c, bool value);
    bool TrySetBitForGridCoordinates(GridCoordinates c, bool value) { return TrySetBitForRelativeCoordinates(c - m_gridOffset, value); }

    // Adds the other mask's cells where they lie on the board, moved by an offset. Subtractive flips them instead.
    bool TryOverlayMask(const FixedLongGridPatternMask& other, GridCoordinates offset = {},
                        GridPatternMaskOverlayOperationEnum operation = GridPatternMaskOverlayOperationEnum::Additive);

    // Moves the cells to row 0 and column 0, each keeping its place on the board, and drops the rows around them.
    void ShiftDetailToOrigin();

    // How the other mask's shape relates to this one's when its (0, 0) is laid on the offset.
    GridPatternComparisonResultEnum CompareDetail(const FixedLongGridPatternMask& other, GridCoordinates offset) const;

private:
    int RowCount() const { return static_cast<int>(m_rows.size()); }
    bool MakeRoomFor(const GridBounds& wanted);
    void ShiftDetail(GridCoordinates by);
    void RecalculateBounds();

    GridCoordinates m_gridOffset;
    GridBounds m_detailBounds;
    std::vector<std::uint64_t> m_rows;
};

// A shape of cells: a pattern to look for, or a group of pieces on the board. Its mask's cells begin at (0, 0).
class IGridPatternSpecification {
public:
    virtual ~IGridPatternSpecification() = default;
    virtual GridCoordinates Size() const = 0;
    virtual int Count() const = 0;
    virtual const FixedLongGridPatternMask& Mask() const = 0;
};

class GridPatternSpecification : public IGridPatternSpecification {
public:
    GridPatternSpecification() = default;
    explicit GridPatternSpecification(FixedLongGridPatternMask mask) : m_mask(std::move(mask)), m_count(m_mask.CalculateUnitCount()) {}

    GridCoordinates Size() const override { return m_mask.DetailBounds().SizeInclusive(); }
    int Count() const override { return m_count; }
    const FixedLongGridPatternMask& Mask() const override { return m_mask; }

private:
    FixedLongGridPatternMask m_mask;
    int m_count = 0;
};

class GridPatternUtils {
public:
    struct Found {
        GridPatternComparisonResultEnum result = GridPatternComparisonResultEnum::DoesNotMatch;
        GridCoordinates offset{-1, -1};
    };
    // Where in a shape a pattern lies: the first place, row by row from the bottom.
    static Found SearchForPattern(const IGridPatternSpecification& shape, const IGridPatternSpecification& pattern);
};

class GridPatternMaskUtils {
public:
    // The mask's cells, row by row from the bottom, moved by an offset.
    static std::vector<GridCoordinates> GetRelativeCoordinatesFromMask(const FixedLongGridPatternMask& mask, GridCoordinates offset);
    // The board's cells within the bounds, a line of 0 and 1 for each row.
    static std::string CreateMaskString(const FixedLongGridPatternMask& mask, const GridBounds& bounds);
};

}  // namespace match3
