#pragma once

#include "game/events/dig/minigame_dig_puzzle_piece.h"

namespace events {

class MinigameDigCoversGrid;

using PuzzlePieces = engine::List<engine::Ref<MinigameDigPuzzlePiece>>;

// Hides a stage's pieces under the covers, and tells when they are dug out. The middle of its object is that of the grid.
class MinigameDigShapesPuzzle : public engine::Component {
public:
    // Places the pieces. The offset leads from their space to the puzzle's own.
    void Setup(int width, int height, glm::vec2 cellSize, const PuzzlePieces& puzzlePieces, glm::vec2 externalOffset, int randomSeed);
    // The cells that a piece takes when its picture is turned by so many radians.
    static glm::ivec2 RotateShapeSize(glm::vec2 size, float angle);

    void StartTravelRevealedPieces(const MinigameDigCoversGrid& grid);
    void MoveToDestinationIfUncovered(const MinigameDigCoversGrid& grid);
    // Finds out whether all hidden pieces are dug out and have at least set off for their places. IsPuzzleRevealed repeats the
    // answer.
    bool TryRevealPuzzle();
    bool IsPuzzleRevealed() const { return m_isPuzzleRevealed; }
    // The covers that are still there over a piece.
    engine::List<int> GetGridIndicesWithPuzzlePiecesBeneathThem(const MinigameDigCoversGrid& grid) const;

    void Describe(engine::Fields& f) override;

private:
    struct PlacedPiece {
        engine::Ref<MinigameDigPuzzlePiece> piece;
        engine::List<int> covers;
    };

    static bool AreTilesUncovered(const PlacedPiece& placed, const MinigameDigCoversGrid& grid);

    glm::vec2 m_manualOffset{0};
    engine::List<PlacedPiece> m_puzzlePieces;
    bool m_isPuzzleRevealed = false;
};

}  // namespace events
