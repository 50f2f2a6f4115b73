/*
 * Shows one stage of the dig and keeps the covers, the hidden pieces and the module in step. Setup
 * fills the covers from the module's state and then has the puzzle lay its pieces beneath them. A
 * dug cover is first taken off the grid, and then the puzzle sends off the pieces that have come
 * free. When the puzzle is solved, the covers left over are entered in the module at once but
 * taken off the screen by a separate call. Setup has to run before the methods that ask the module
 * or the puzzle.
 */
#include "game/events/dig/minigame_dig_reveal_element.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/text/label.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/layout_group.h"
#include "game/events/dig/minigame_dig_covers.h"
#include "game/events/dig/minigame_dig_modules.h"
#include "kit/foundation/scene/transform_utils.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace events {

static const engine::Registered<MinigameDigRevealElement> s_digRevealElement;

// The names of the clips. "In" sends the board into the ground and "Out" brings it out; the count and the label come with "In" and
// go with "Out".
static constexpr const char* k_inAnimationName = "In";
static constexpr const char* k_outAnimationName = "Out";

void MinigameDigRevealElement::Describe(engine::Fields& f) {
    f("CoversGrid", m_coversGrid)("Puzzle", m_puzzle)("Frame", m_frame)("Background", m_background);
    f("EventCurrencyDisplay", m_eventCurrencyDisplay)("EventCurrencyDisplayMargin", m_eventCurrencyDisplayMargin);
    f("FrameMargin", m_frameMargin)("BackgroundMargin", m_backgroundMargin);
    f("RevealElementFSMMono", m_revealElementFSMMono)("EventCurrencyFSMMono", m_eventCurrencyFSMMono);
    f("LastChanceFSMMono", m_lastChanceFSMMono)("LastChanceLabel", m_lastChanceLabel);
    f("LastChanceDisplayDuration", m_lastChanceDisplayDuration);
}

// Jumps to the ends of the clips, so that board and count stand in their places at once instead of
// being seen to move there.
void MinigameDigRevealElement::Init() {
    Object().SetActive(true);
    m_revealElementFSMMono->SkipToStateEnd(k_outAnimationName);
    m_eventCurrencyFSMMono->SkipToStateEnd(k_inAnimationName);
    HideLastChanceLabel();
}

void MinigameDigRevealElement::Setup(MinigameDigRevealModule& minigameDigRevealModule, const PuzzlePieces& puzzlePieces,
                                     glm::vec2 topPanelPosition) {
    m_minigameDigRevealModule = minigameDigRevealModule;
    // Covers still waiting here belong to the stage shown before, and their indices would hit the
    // wrong covers of the new one.
    m_unusedTilesPendingRemoval.clear();
    const int stageIndex = minigameDigRevealModule.ShownStageIndex();
    const MinigameDigStageData& stage = minigameDigRevealModule.TryGetStageDataForIndex(stageIndex);

    m_coversGrid->SetupCovers(stage.Width, stage.Height);
    // The covers take over their saved state before the puzzle is asked below which pieces are
    // already free.
    for (int i = 0; i < stage.TotalCovers(); ++i) {
        m_coversGrid->SetRevealStateForCover(i, minigameDigRevealModule.IsCoverRevealedForCurrentStage(i));
    }
    m_coversGrid->UpdateAllEdges();

    const glm::vec2 cellSize = m_coversGrid->Grid().CellSize();
    // The seed decides where the pieces lie. The saved covers only fit the pieces if a stage gets
    // the same seed each time it is shown.
    m_puzzle->Setup(stage.Width, stage.Height, cellSize, puzzlePieces, glm::vec2(Object().LocalPosition()) - topPanelPosition,
                    minigameDigRevealModule.GetStageSeed(stageIndex));
    // Pieces that were dug out earlier go straight to their places, without the flight and its
    // sound.
    m_puzzle->MoveToDestinationIfUncovered(*m_coversGrid);
    FitToGrid(cellSize * glm::vec2(stage.Width, stage.Height));
}

void MinigameDigRevealElement::FitToGrid(glm::vec2 gridSize) {
    foundation::TransformUtils::SetSize(m_coversGrid->Grid().Object(), gridSize);
    foundation::TransformUtils::SetSize(*m_frame, gridSize + m_frameMargin);
    foundation::TransformUtils::SetSize(*m_background, gridSize + m_backgroundMargin);
    // The board's middle is its origin, so half the grid's height leads to the upper edge. With a
    // grid 600 high and a margin of 20 the count stands at 320.
    foundation::TransformUtils::SetAnchoredPosition(*m_eventCurrencyDisplay, {0, m_eventCurrencyDisplayMargin + gridSize.y / 2});
}

void MinigameDigRevealElement::HideCoverAtIndex(int index) {
    m_coversGrid->AnimateCoverReveal(index, /*playerInteracted*/ true);
    // The puzzle asks the grid which covers are gone, so the grid has to hear of this one first.
    m_puzzle->StartTravelRevealedPieces(*m_coversGrid);
}

// Changes the module alone. The grid still shows the covers that are queued here, until
// RemoveUnusedTiles takes them away.
void MinigameDigRevealElement::MarkPuzzleAsRevealed() {
    MinigameDigRevealModule& rules = *m_minigameDigRevealModule;
    for (int i = 0; i < rules.TryGetStageDataForIndex(rules.ShownStageIndex()).TotalCovers(); ++i) {
        // Only covers that the module accepts as newly revealed are queued, so those that the
        // player dug himself aren't animated again.
        if (rules.TryAddToCurrentCoversRevealed(i)) m_unusedTilesPendingRemoval.Add(i);
    }
    // Asked after the loop, when the module knows of the remaining covers too.
    if (rules.CanCompleteCurrentStage()) rules.CompleteCurrentStage();
}

void MinigameDigRevealElement::RemoveUnusedTiles() {
    // The exchange empties the member before the loop, so a second call finds nothing left to
    // remove.
    for (const int index : std::exchange(m_unusedTilesPendingRemoval, {})) {
        m_coversGrid->AnimateCoverReveal(index, /*playerInteracted*/ false);
    }
}

engine::List<glm::ivec2> MinigameDigRevealElement::GetGridCoordinatesWithPuzzlePiecesBeneathThem() const {
    engine::List<glm::ivec2> cells;
    for (const int index : m_puzzle->GetGridIndicesWithPuzzlePiecesBeneathThem(*m_coversGrid)) {
        // Indices run along the rows, as the puzzle numbers them. With a width of 5, index 13 is
        // column 3 and row 2.
        cells.Add({index % m_coversGrid->Width(), index / m_coversGrid->Width()});
    }
    return cells;
}

void MinigameDigRevealElement::ShowRevealElement() { m_revealElementFSMMono->GoToState(k_outAnimationName); }

void MinigameDigRevealElement::HideRevealElement() { m_revealElementFSMMono->GoToState(k_inAnimationName); }

// Showing and hiding merely start a clip; whoever has to wait for its end polls this.
bool MinigameDigRevealElement::IsRevealElementFSMMonoPlaying() const { return m_revealElementFSMMono->IsPlaying(); }

void MinigameDigRevealElement::ShowEventCurrency() { m_eventCurrencyFSMMono->GoToState(k_inAnimationName); }

void MinigameDigRevealElement::HideEventCurrency() { m_eventCurrencyFSMMono->GoToState(k_outAnimationName); }

bool MinigameDigRevealElement::IsEventCurrencyFSMMonoPlaying() const { return m_eventCurrencyFSMMono->IsPlaying(); }

void MinigameDigRevealElement::SetLastChanceText(const std::string& text) { m_lastChanceLabel->SetText(text); }

void MinigameDigRevealElement::ShowLastChanceLabel() {
    // A call while the label is still shown starts the time anew.
    m_lastChanceLabelTimer = m_lastChanceDisplayDuration;
    m_lastChanceFSMMono->Object().SetActive(true);
    m_lastChanceFSMMono->GoToState(k_inAnimationName);
}

void MinigameDigRevealElement::HideLastChanceLabel() {
    // The empty timer is what tells OnUpdate that no label is shown.
    m_lastChanceLabelTimer.reset();
    m_lastChanceFSMMono->Object().SetActive(false);
    m_lastChanceFSMMono->GoToState(k_outAnimationName);
}

void MinigameDigRevealElement::OnUpdate() {
    if (!m_lastChanceLabelTimer) return;
    const engine::Input& input = GetEngine().GetInput();
    *m_lastChanceLabelTimer -= GetEngine().Time().Delta();
    // A key counts as long as it is held, so one that was pressed before the label came up ends it
    // as well.
    if (*m_lastChanceLabelTimer <= 0 || input.DidPrimaryGoDown() || input.IsAnyKeyHeld()) HideLastChanceLabel();
}

}  // namespace events
