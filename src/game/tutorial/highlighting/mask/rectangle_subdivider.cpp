/*
 * Turns rectangles painted over one another into a list of linked runs, dark or clear.
 * AddRectangle cuts a grid of columns and cells at the rectangle's edges and repaints the cells
 * between them. PopulateRectList then joins cells of one kind within a column and links each run
 * to its neighbours, from which the corners to round are told.
 */
#include "game/tutorial/highlighting/mask/rectangle_subdivider.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace tutorial {

namespace {

bool IsSamePosition(float a, float b) {
    // The tolerance grows with the numbers. The tiny floor is there for zero: without it, 0 and 0
    // would not count as the same, as 0 < 0 is false.
    return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
}

// Returns the index of the subdivision at the position. When there is none, it makes one: a copy of the subdivision that it splits,
// or of `first` when it comes before all others.
template <class Subdivision>
std::size_t FindOrMakeSubdivision(std::vector<Subdivision>& all, float position, const Subdivision& first) {
    std::size_t index = 0;
    for (; index < all.size(); ++index) {
        if (IsSamePosition(all[index].position, position)) return index;
        if (all[index].position > position) break;
    }
    Subdivision made = index == 0 ? first : all[index - 1];
    made.position = position;
    all.insert(all.begin() + static_cast<std::ptrdiff_t>(index), std::move(made));
    return index;
}

void LinkSideways(LinkedRect& left, LinkedRect& right) {
    // An edge where two runs meet belongs to one of them: as a bottom to the upper run, as a top
    // to the lower. With runs 0 to 0.4 and 0.4 to 0.6, a bottom at 0.4 finds the second and a top
    // at 0.4 the first.
    const auto holdsBottom = [](const LinkedRect& run, float y) { return y >= run.Rect.min.y && y < run.Rect.max.y; };
    const auto holdsTop = [](const LinkedRect& run, float y) { return y > run.Rect.min.y && y <= run.Rect.max.y; };
    if (holdsBottom(right, left.Rect.min.y)) left.SERect = &right;
    if (holdsTop(right, left.Rect.max.y)) left.NERect = &right;
    if (holdsBottom(left, right.Rect.min.y)) right.SWRect = &left;
    if (holdsTop(left, right.Rect.max.y)) right.NWRect = &left;
}

}  // namespace

void RectangleSubdivider::AddRectangle(const RectDefinition& rectangle) {
    const auto& [min, max] = rectangle.Rect;
    const HorizontalSubdivision fresh{.verticalSubdivisions = {{.cornerSize = RectDefinition().CornerSize(m_screenSize)}}};
    const std::size_t firstColumn = FindOrMakeSubdivision(m_columns, min.x, fresh);
    // The cut at the far edge copies the column before it, so what lies beyond keeps its old
    // paint. It must come before the painting, and after the first cut, whose index it leaves
    // valid.
    const std::size_t endColumn = FindOrMakeSubdivision(m_columns, max.x, fresh);
    for (std::size_t column = firstColumn; column < endColumn; ++column) {
        auto& cells = m_columns[column].verticalSubdivisions;
        const std::size_t firstCell = FindOrMakeSubdivision(cells, min.y, {});
        const std::size_t endCell = FindOrMakeSubdivision(cells, max.y, {});
        for (std::size_t cell = firstCell; cell < endCell; ++cell) {
            cells[cell].masked = rectangle.Mask;
            cells[cell].cornerSize = rectangle.CornerSize(m_screenSize);
        }
    }
}

void RectangleSubdivider::PopulateRectList(LinkedRects& list) const {
    std::size_t previousStart = list.size();
    for (std::size_t column = 0; column + 1 < m_columns.size(); ++column) {
        const std::size_t start = list.size();
        const auto& cells = m_columns[column].verticalSubdivisions;
        VerticalSubdivision opening = cells.front();
        opening.position = 0;
        for (std::size_t cell = 1; cell < cells.size(); ++cell) {
            // The last cell only marks where the column ends, so it closes the open run whatever
            // its kind. A hole from 0.4 to 0.6 in a dark screen gives its column three runs: 0 to
            // 0.4, 0.4 to 0.6 and 0.6 to 1.
            if (cells[cell].masked == opening.masked && cell + 1 < cells.size()) continue;
            LinkedRect* const below = list.size() > start ? &list.back() : nullptr;
            LinkedRect& run = list.emplace_back();
            run.Rect = {{m_columns[column].position, opening.position}, {m_columns[column + 1].position, cells[cell].position}};
            run.Mask = opening.masked;
            run.CornerSize = opening.cornerSize;
            run.SRect = below;
            if (below) below->NRect = &run;
            for (std::size_t left = previousStart; left < start; ++left) LinkSideways(list[left], run);
            opening = cells[cell];
        }
        previousStart = start;
    }
}

LinkedRects RectangleSubdivider::CreateRectList() const {
    LinkedRects list;
    PopulateRectList(list);
    return list;
}

}  // namespace tutorial
