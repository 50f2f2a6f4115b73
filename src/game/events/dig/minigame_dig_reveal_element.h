#pragma once

#include "game/events/dig/minigame_dig_shapes_puzzle.h"

namespace engine {
class Label;
}

namespace presentation {
class AnimationFSMMono;
}

namespace events {

class MinigameDigRevealModule;

// The board on which the player digs, with the count of his tokens on its upper edge.
class MinigameDigRevealElement : public engine::Component, public engine::IUpdated {
public:
    // Call it once, when board and count are there.
    void Init();
    // Shows the stage as the saved game has it. The module stays alive meanwhile, as the popup holds the event that it belongs to.
    void Setup(MinigameDigRevealModule& minigameDigRevealModule, const PuzzlePieces& puzzlePieces, glm::vec2 topPanelPosition);

    void HideCoverAtIndex(int index);
    bool TryRevealPuzzle() { return m_puzzle->TryRevealPuzzle(); }
    bool IsPuzzleRevealed() const { return m_puzzle->IsPuzzleRevealed(); }
    // Completes the stage in the saved game. The covers that are left cost nothing, and are seen until they are removed.
    void MarkPuzzleAsRevealed();
    void RemoveUnusedTiles();

    const MinigameDigCoversGrid& CoversGrid() const { return *m_coversGrid; }
    // Column and row of the covers that still hide a piece.
    engine::List<glm::ivec2> GetGridCoordinatesWithPuzzlePiecesBeneathThem() const;

    void ShowRevealElement();
    void HideRevealElement();
    bool IsRevealElementFSMMonoPlaying() const;
    void ShowEventCurrency();
    void HideEventCurrency();
    bool IsEventCurrencyFSMMonoPlaying() const;

    void SetLastChanceText(const std::string& text);
    // Shows the label that tells of the last chance, for a while or until the player touches something.
    void ShowLastChanceLabel();
    void HideLastChanceLabel();

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void FitToGrid(glm::vec2 gridSize);

    engine::Ref<MinigameDigCoversGrid> m_coversGrid;
    engine::Ref<MinigameDigShapesPuzzle> m_puzzle;
    engine::Ref<engine::SceneObject> m_frame, m_background, m_eventCurrencyDisplay;
    float m_frameMargin = 0;
    float m_backgroundMargin = 0;
    float m_eventCurrencyDisplayMargin = 0;
    engine::Ref<presentation::AnimationFSMMono> m_revealElementFSMMono, m_eventCurrencyFSMMono, m_lastChanceFSMMono;
    engine::Ref<engine::Label> m_lastChanceLabel;
    float m_lastChanceDisplayDuration = 0;  // in seconds

    engine::Maybe<MinigameDigRevealModule> m_minigameDigRevealModule;
    engine::List<int> m_unusedTilesPendingRemoval;
    std::optional<float> m_lastChanceLabelTimer;
};

}  // namespace events
