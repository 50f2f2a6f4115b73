/*
 * Finds places for rectangles in a grid so that none overlap, by trying at random. Each attempt
 * shuffles the corners and gives the shapes, from the largest to the smallest, the first corner
 * where they fit. The same input and seed lead to the same result, so a layout can be rebuilt
 * rather than stored.
 */
#include "game/events/dig/rectangles_packer.h"

#include <numeric>

#include "kit/foundation/maths/subtractive_random.h"

namespace events {

namespace {

// The cells of the grid that are taken already in one attempt at packing.
class PackedCells {
public:
    explicit PackedCells(glm::ivec2 size) : m_size(size), m_isUsed(static_cast<std::size_t>(size.x * size.y)) {}

    bool TryTake(glm::ivec2 corner, glm::ivec2 shape) {
        // Also keeps the indices below within the list of cells.
        if (corner.x + shape.x > m_size.x || corner.y + shape.y > m_size.y) return false;
        std::vector<std::size_t> cells;
        for (int x = 0; x < shape.x; ++x) {
            for (int y = 0; y < shape.y; ++y) cells.push_back(GridUtils::GetMasterIndex(corner + glm::ivec2(x, y), m_size.y));
        }
        // Cells are marked only after the whole shape is known to fit, so a refusal leaves the
        // grid as it was.
        if (std::ranges::any_of(cells, [this](std::size_t cell) -> bool { return m_isUsed[cell]; })) return false;
        for (const std::size_t cell : cells) m_isUsed[cell] = true;
        return true;
    }

private:
    const glm::ivec2 m_size;
    std::vector<bool> m_isUsed;
};

engine::List<int> NumbersBelow(int end) {
    engine::List<int> numbers(end, 0);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}

}  // namespace

bool RectanglesPacker::TryPack(int width, int height, const engine::List<glm::ivec2>& shapes, engine::List<glm::ivec2>& packedPositions,
                               int nAttempts, int randomSeed) {
    packedPositions.resize(shapes.size());
    engine::List<int> candidates = NumbersBelow(width * height);
    engine::List<int> largestFirst = NumbersBelow(shapes.Count());
    // Large shapes find room more easily while the grid is empty. The stable sort keeps shapes of
    // equal area in their given order, so that the seed alone decides the outcome for the same
    // shapes.
    std::ranges::stable_sort(largestFirst, std::greater(), [&](int shape) { return shapes[shape].x * shapes[shape].y; });

    foundation::SubtractiveRandom random(randomSeed);
    for (int attempt = 0; attempt < nAttempts; ++attempt) {
        // The generator runs on between attempts, which gives each a new order of corners.
        random.Shuffle(candidates);
        PackedCells cells({width, height});
        int placed = 0;
        for (const int shape : largestFirst) {
            for (const int candidate : candidates) {
                const glm::ivec2 corner = GridUtils::IndexToPosition(candidate, height);
                if (!cells.TryTake(corner, shapes[shape])) continue;
                packedPositions[shape] = corner;
                ++placed;
                break;
            }
        }
        // A shape that found no room doesn't break off the attempt; the smaller ones after it are
        // still placed.
        if (placed == shapes.Count()) return true;
    }
    // The positions now hold the corners of the last attempt. A shape without room in it keeps its
    // corner from an earlier attempt, if it had one.
    return false;
}

}  // namespace events
