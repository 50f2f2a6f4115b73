/*
 * Stores a shape on the board as one 64-bit word per row, and edits, overlays and compares such
 * shapes with bit operations. A cell's place on the board is its relative place plus the grid
 * offset. When a change needs room to the left or above, the stored bits move and the offset moves
 * the other way, so relative coordinates taken before such a change are stale after it. The detail
 * bounds enclose the occupied cells and have to be kept in step with the rows, since making room
 * and overlaying rely on them.
 */
#include "match3/dynamics/matching/pattern_mask.h"

#include <algorithm>
#include <fmt/core.h>

#include "kit/foundation/log_utils.h"
#include "match3/core/basics/flags.h"

namespace match3 {

namespace {

using Result = GridPatternComparisonResultEnum;

// Column 0 is the highest bit, so shifting a word right moves its cells to higher columns, and the
// leading zeros give the leftmost column. x must lie within 0 and 63, or the shift is undefined.
std::uint64_t ColumnBit(int x) { return std::uint64_t{1} << (63 - x); }

// How far columns or rows must be shifted so that those from min to max lie within 0 and 63.
int ShiftIntoRange(int min, int max) { return min < 0 ? -min : std::min(63 - max, 0); }

std::string ToText(const GridBounds& bounds) { return bounds.min.ToText() + "-" + bounds.max.ToText(); }

}  // namespace

int FixedLongGridPatternMask::CalculateUnitCount() const {
    int count = 0;
    for (const std::uint64_t row : m_rows) count += TilvexUtils::CountBits(row);
    return count;
}

bool FixedLongGridPatternMask::GetBitForRelativeCoordinates(GridCoordinates c) const {
    // The bounds test comes first because the row index and the column shift both depend on it. A
    // cell beyond the stored rows reads as clear.
    return c.InBounds({k_maxDetailCapacity.x, RowCount()}) && (m_rows[c.y] & ColumnBit(c.x)) != 0;
}

bool FixedLongGridPatternMask::TrySetBitForRelativeCoordinates(GridCoordinates c, bool value) {
    // The place on the board survives a move of the detail. With offset (5,5), the cell (-1,0) is
    // (4,5) on the board; making room moves the offset to (4,5), and the cell becomes (0,0).
    const GridCoordinates onBoard = c + m_gridOffset;
    if (!MakeRoomFor({c, c})) return false;
    c = onBoard - m_gridOffset;
    std::uint64_t& row = m_rows[c.y];
    if (value) {
        row |= ColumnBit(c.x);
        if (!m_detailBounds.ContainsInclusive(c)) m_detailBounds = m_detailBounds.ExpandToContain(c);
        return true;
    }
    row &= ~ColumnBit(c.x);
    const auto& [min, max] = m_detailBounds;
    // Only a cell on the edge can shrink the bounds, so clearing one inside saves the full scan.
    if (c.x == min.x || c.x == max.x || c.y == min.y || c.y == max.y) RecalculateBounds();
    return true;
}

bool FixedLongGridPatternMask::MakeRoomFor(const GridBounds& wanted) {
    GridBounds all = m_detailBounds.ExpandToContain(wanted.min).ExpandToContain(wanted.max);
    const GridCoordinates shift{ShiftIntoRange(all.min.x, all.max.x), ShiftIntoRange(all.min.y, all.max.y)};
    all = all + shift;
    // Checked before anything is changed, so a failure leaves the mask as it was.
    if (!all.min.PurePositiveOrZero() || !all.max.InBounds(k_maxDetailCapacity)) {
        const bool isTooWide = all.min.x < 0 || all.max.x >= k_maxDetailCapacity.x;
        foundation::LogUtils::WarningLog(
            fmt::format("couldn't {}-shift mask detail to accomodate {}", isTooWide ? 'x' : 'y', wanted.max.ToText()));
        return false;
    }
    if (!shift.IsZero()) ShiftDetail(shift);
    // Rows are only added here. The shift has already put in those needed at the top, so this
    // covers the bottom.
    if (RowCount() <= wanted.max.y + shift.y) m_rows.resize(wanted.max.y + shift.y + 1);
    return true;
}

void FixedLongGridPatternMask::ShiftDetail(GridCoordinates by) {
    for (std::uint64_t& row : m_rows) row = by.x >= 0 ? row >> by.x : row << -by.x;
    if (by.y >= 0) {
        m_rows.insert(m_rows.begin(), by.y, 0);
    } else {
        m_rows.erase(m_rows.begin(), m_rows.begin() + std::min(-by.y, RowCount()));
    }
    // Moves against the detail, so every cell keeps its place on the board. With offset (3,3), a
    // shift by (1,2) takes cell (2,1) to (3,3) and the offset to (2,1): the sum stays (5,4).
    m_gridOffset = m_gridOffset - by;
    m_detailBounds = m_detailBounds + by;
}

bool FixedLongGridPatternMask::TryOverlayMask(const FixedLongGridPatternMask& other, GridCoordinates offset,
                                              GridPatternMaskOverlayOperationEnum operation) {
    const GridCoordinates origin = other.m_gridOffset + offset;  // a place on the board, as MakeRoomFor may move relative ones
    if (!MakeRoomFor(other.m_detailBounds + (origin - m_gridOffset))) return false;
    const GridCoordinates place = origin - m_gridOffset;
    // An empty mask can have no rows although its bounds name row 0, hence the second limit.
    for (int y = other.m_detailBounds.min.y; y <= std::min(other.m_detailBounds.max.y, other.RowCount() - 1); ++y) {
        // A negative place is valid when the other mask's first columns are empty: a cell in
        // column 3 with place -2 lands in column 1.
        const std::uint64_t added = place.x >= 0 ? other.m_rows[y] >> place.x : other.m_rows[y] << -place.x;
        std::uint64_t& row = m_rows[place.y + y];
        // Rows 1100 and 0110 give 1110 when added, otherwise 1010, where the shared cell is
        // cleared. Since cells can vanish, the bounds are worked out anew afterwards.
        row = operation == GridPatternMaskOverlayOperationEnum::Additive ? row | added : row ^ added;
    }
    RecalculateBounds();
    return true;
}

void FixedLongGridPatternMask::ShiftDetailToOrigin() {
    const auto isOccupied = [](std::uint64_t row) { return row != 0; };
    const auto first = std::find_if(m_rows.begin(), m_rows.end(), isOccupied);
    if (first == m_rows.end()) {
        m_rows.clear();
        m_detailBounds = {};
        return;
    }
    // The largest word has the highest bit set, so its leading zeros give the leftmost column of
    // the whole shape. Of 0011 and 0110, the second decides.
    const int columns = TilvexUtils::CountLeadingZeros(*std::max_element(m_rows.begin(), m_rows.end()));
    const int rows = static_cast<int>(first - m_rows.begin());
    // Empty rows at the end must go too, because CompareDetail takes a different row count as a
    // sign of extra cells.
    m_rows.erase(std::find_if(m_rows.rbegin(), m_rows.rend(), isOccupied).base(), m_rows.end());
    ShiftDetail({-columns, -rows});
    RecalculateBounds();
}

void FixedLongGridPatternMask::RecalculateBounds() {
    std::uint64_t columns = 0;
    // A minimum row of -1 means that no occupied row has been found yet.
    GridBounds bounds{{0, -1}, {0, 0}};
    for (int y = 0; y < RowCount(); ++y) {
        if (m_rows[y] == 0) continue;
        columns |= m_rows[y];
        if (bounds.min.y < 0) bounds.min.y = y;
        bounds.max.y = y;
    }
    if (columns == 0) {
        m_detailBounds = {};
        return;
    }
    bounds.min.x = TilvexUtils::CountLeadingZeros(columns);
    bounds.max.x = 63 - TilvexUtils::CountTrailingZeros(columns);
    m_detailBounds = bounds;
}

GridPatternComparisonResultEnum FixedLongGridPatternMask::CompareDetail(const FixedLongGridPatternMask& other,
                                                                        GridCoordinates offset) const {
    // Only rows are tested. The caller must choose offset.x so that no asked cell is pushed past
    // column 63, where it would drop out of the comparison.
    if (offset.y + other.RowCount() > RowCount()) {
        foundation::LogUtils::WarningLog(fmt::format(
            "bad index {0} for mask array size {0}. offset = {1}, i = {2}, mask: offset {3} detail {4},  other: offset {5} detail {6}",
            RowCount(), offset.ToText(), RowCount() - offset.y, m_gridOffset.ToText(), ToText(m_detailBounds), other.m_gridOffset.ToText(),
            ToText(other.m_detailBounds)));
        return Result::DoesNotMatch;
    }
    Result result = RowCount() == other.RowCount() ? Result::Matches : Result::Contains;
    for (int y = 0; y < other.RowCount(); ++y) {
        const std::uint64_t present = m_rows[offset.y + y];
        const std::uint64_t asked = other.m_rows[y] >> offset.x;
        // One asked cell that is absent rules the place out, while extra cells only turn Matches
        // into Contains. Asked 0110 against present 1110 gives Contains.
        if ((asked & ~present) != 0) return Result::DoesNotMatch;
        if (asked != present) result = Result::Contains;
    }
    return result;
}

GridPatternUtils::Found GridPatternUtils::SearchForPattern(const IGridPatternSpecification& shape,
                                                           const IGridPatternSpecification& pattern) {
    // The number of steps by which the pattern can move within the shape. Width 5 against 3 leaves
    // 2, so x runs from 0 to 2. A pattern larger in either direction is never compared.
    const GridCoordinates room = shape.Size() - pattern.Size();
    for (int y = 0; room.x >= 0 && y <= room.y; ++y) {
        for (int x = 0; x <= room.x; ++x) {
            const Result result = shape.Mask().CompareDetail(pattern.Mask(), {x, y});
            // The first fit wins, row by row from the top and from left to right.
            if (result != Result::DoesNotMatch) return {result, {x, y}};
        }
    }
    return {};
}

std::vector<GridCoordinates> GridPatternMaskUtils::GetRelativeCoordinatesFromMask(const FixedLongGridPatternMask& mask,
                                                                                  GridCoordinates offset) {
    std::vector<GridCoordinates> cells;
    const auto& [min, max] = mask.DetailBounds();
    for (int y = min.y; y <= max.y; ++y) {
        for (int x = min.x; x <= max.x; ++x) {
            // Both limits are inclusive, and each bit is still tested, as the bounds may enclose
            // clear cells.
            if (mask.GetBitForRelativeCoordinates({x, y})) cells.push_back(offset + GridCoordinates{x, y});
        }
    }
    return cells;
}

std::string GridPatternMaskUtils::CreateMaskString(const FixedLongGridPatternMask& mask, const GridBounds& bounds) {
    std::string text;
    // The maximum is exclusive here, unlike in the detail bounds: (0,0) to (3,2) gives two lines
    // of three digits. Coordinates are those of the board.
    for (int y = bounds.min.y; y < bounds.max.y; ++y) {
        for (int x = bounds.min.x; x < bounds.max.x; ++x) text += mask.GetBitForGridCoordinates({x, y}) ? '1' : '0';
        text += '\n';
    }
    return text;
}

}  // namespace match3
