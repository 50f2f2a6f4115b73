/*
 * Lays a stage's pieces out under the covers and works out from the covers which pieces are free.
 * Setup has the packer find a spot for each piece to be dug for, moves the piece there and notes
 * the indices of the covers above it. The other methods compare these notes with the grid, so
 * Setup must come first, and the grid must have the width that Setup was given.
 */
#include "game/events/dig/minigame_dig_shapes_puzzle.h"

#include "engine/data/fields.h"
#include "engine/scene/scene_object.h"
#include "game/events/dig/minigame_dig_covers.h"
#include "game/events/dig/rectangles_packer.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/transform_utils.h"

namespace events {

static const engine::Registered<MinigameDigShapesPuzzle> s_digShapesPuzzle;

void MinigameDigShapesPuzzle::Describe(engine::Fields& f) { f("ManualOffset", m_manualOffset); }

glm::ivec2 MinigameDigShapesPuzzle::RotateShapeSize(glm::vec2 size, float angle) {
    // Absolute values keep the size positive whichever way the piece is turned. A piece of 3 by 1
    // at 90 degrees has cosine 0 and sine 1 and takes 1 by 3 cells; at 180 degrees it stays 3 by
    // 1.
    const float cosine = std::abs(std::cos(angle)), sine = std::abs(std::sin(angle));
    return glm::ivec2(cosine * size + sine * glm::vec2(size.y, size.x));
}

void MinigameDigShapesPuzzle::Setup(int width, int height, glm::vec2 cellSize, const PuzzlePieces& puzzlePieces, glm::vec2 externalOffset,
                                    int randomSeed) {
    constexpr int k_attempts = 10;
    m_puzzlePieces.clear();
    m_isPuzzleRevealed = false;

    engine::List<glm::ivec2> footprints, positions;
    for (const auto& piece : puzzlePieces) {
        if (piece->PreventAddingToPuzzle) {
            // Its destination is where it stands already, so it doesn't move.
            piece->Setup(piece->Object().Placement().anchoredPosition, cellSize);
            piece->MoveToDestination();
        } else {
            // Pieces and footprints grow together: the same index leads to a piece, its footprint
            // and its packed position.
            m_puzzlePieces.Add({piece, {}});
            footprints.Add(RotateShapeSize(piece->Size, glm::radians(piece->GetImageRotation())));
        }
    }
    // Failure is only logged. The positions still have an entry for each footprint, so the loop
    // below can go on, but pieces may then overlap.
    if (!RectanglesPacker::TryPack(width, height, footprints, positions, k_attempts, randomSeed)) {
        foundation::LogUtils::WarningLog(fmt::format("The pieces of a dig have too little room on {} by {} covers", width, height));
    }

    const glm::vec2 gridSize(width, height);
    // Half the grid is taken off to get from its middle to its corner. With cells of 100, a 5 by 4
    // grid around (0, 0) has its corner at (-250, -200), and a 2 by 1 piece in cell (1, 0) has its
    // middle at (-50, -150).
    const glm::vec2 corner = Object().Placement().anchoredPosition + externalOffset + m_manualOffset - cellSize * gridSize / 2.f;
    for (int i = 0; i < m_puzzlePieces.Count(); ++i) {
        auto& [piece, covers] = m_puzzlePieces[i];
        // The place where the piece was authored is its destination. It must be read before the
        // next step overwrites it.
        const glm::vec2 destination = piece->Object().Placement().anchoredPosition;
        foundation::TransformUtils::SetAnchoredPosition(piece->Object(),
                                                        corner + cellSize * (glm::vec2(positions[i]) + glm::vec2(footprints[i]) / 2.f));
        piece->Setup(destination, cellSize);

        // Where a piece sticks out of a grid that is too small for it, nothing has to be dug.
        const glm::ivec2 end = glm::min(positions[i] + footprints[i], glm::ivec2(width, height));
        for (int x = positions[i].x; x < end.x; ++x) {
            for (int y = positions[i].y; y < end.y; ++y) covers.Add(x + y * width);
        }
    }
}

bool MinigameDigShapesPuzzle::AreTilesUncovered(const PlacedPiece& placed, const MinigameDigCoversGrid& grid) {
    // A piece without covers counts as uncovered.
    return std::ranges::all_of(placed.covers, [&](int cover) { return grid.IsRevealedAt(cover); });
}

void MinigameDigShapesPuzzle::StartTravelRevealedPieces(const MinigameDigCoversGrid& grid) {
    for (const PlacedPiece& placed : m_puzzlePieces) {
        // Pieces already on their way are left out, or each further cover dug would start their
        // flight again.
        if (!placed.piece->TravelStarted() && AreTilesUncovered(placed, grid)) placed.piece->StartTravel();
    }
}

void MinigameDigShapesPuzzle::MoveToDestinationIfUncovered(const MinigameDigCoversGrid& grid) {
    for (const PlacedPiece& placed : m_puzzlePieces) {
        if (AreTilesUncovered(placed, grid)) placed.piece->MoveToDestination();
    }
}

bool MinigameDigShapesPuzzle::TryRevealPuzzle() {
    // With no hidden pieces the answer is yes. It is kept until the next call or the next Setup.
    m_isPuzzleRevealed = std::ranges::all_of(m_puzzlePieces, [](const PlacedPiece& placed) { return placed.piece->TravelStarted(); });
    return m_isPuzzleRevealed;
}

engine::List<int> MinigameDigShapesPuzzle::GetGridIndicesWithPuzzlePiecesBeneathThem(const MinigameDigCoversGrid& grid) const {
    engine::List<int> indices;
    for (const PlacedPiece& placed : m_puzzlePieces) {
        // The indices come piece by piece, so a cover over two overlapping pieces is listed twice.
        std::ranges::copy_if(placed.covers, std::back_inserter(indices), [&](int cover) { return !grid.IsRevealedAt(cover); });
    }
    return indices;
}

}  // namespace events
