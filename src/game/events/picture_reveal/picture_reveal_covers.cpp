/*
 * Lays a grid of covers over a hidden picture and opens it cover by cover. The element chooses
 * between locked, in progress and complete; in progress it has the grid build one cover for each
 * cell, each linked to a mask part of its own, and then sets their states and prices from the
 * module. A bought cover fades over several updates while its mask part opens at the same rate.
 * Covers are addressed by index, which is both their place in the list and the number that their
 * button sends.
 */
#include "game/events/picture_reveal/picture_reveal_covers.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/canvas_group.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/draw/soft_mask.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/layout_group.h"
#include "game/events/picture_reveal/picture_reveal_modules.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace events {

static const engine::Registered<FIPictureRevealCover> s_pictureCoverInput;
static const engine::Registered<RevealControl> s_revealControl;
static const engine::Registered<PictureRevealCover> s_pictureCover;
static const engine::Registered<PictureRevealCoversGrid> s_pictureCoversGrid;
static const engine::Registered<PictureRevealElement> s_pictureRevealElement;

// Loops over a copy of the children, as destroying one changes the list that it stands in. They go
// at once, so the old cells take no room in the layout beside the new ones.
static void EmptyGrid(engine::GridLayout& grid) {
    for (engine::SceneObject* old : engine::List(grid.Object().Children())) old->DestroyNow();
}

void RevealControl::Describe(engine::Fields& f) { f("MaskingShape", MaskingShape)("EdgeSize", EdgeSize); }

// Moves a band that is twice the edge size wide from wholly below 0 to wholly above 1. With an
// edge of 0.1, a reveal of 0 gives (0, 0), 0.5 gives (0.4, 0.6) and 1 gives (1, 1). An edge of 0
// leaves no band, just a hard front.
glm::vec2 RevealControl::SoftnessRange(float reveal, float edgeSize) {
    const float front = (2 * edgeSize + 1) * std::clamp(reveal, 0.f, 1.f);
    // Rounding must not leave a fully open part a little short of 1.
    const float back = reveal >= 1 ? 1 : front - 2 * edgeSize;
    return glm::clamp(glm::vec2(std::min(back, front), std::max(back, front)), 0.f, 1.f);
}

// Keeps the value as given, even a little above 1; only the range made from it is clamped.
void RevealControl::SetReveal(float reveal) {
    m_reveal = reveal;
    MaskingShape->SetSoftnessRange(SoftnessRange(reveal, EdgeSize));
}

void PictureRevealCover::Describe(engine::Fields& f) {
    f("CanvasGroup", m_canvasGroup)("FadeRate", m_fadeRate)("CostLabel", m_costLabel)("FreeLabel", m_freeLabel);
    f("InputComponent", m_inputComponent)("AnimationFSM", m_animationFSM);
}

// A price above 0 shows the cost label, exactly 0 shows the free label instead, and a negative one
// would show neither.
void PictureRevealCover::SetRevealCost(int cost) {
    m_costLabel->SetText(fmt::format("x{}", cost));
    m_costLabel->Object().SetActive(cost > 0);
    m_freeLabel->SetActive(cost == 0);
}

// Sets the final look at once, without the fade, for covers whose state is already known. The mask
// part follows only if it was linked before.
void PictureRevealCover::SetRevealedState(bool isRevealed) {
    m_canvasGroup->SetAlpha(isRevealed ? 0 : 1);
    if (m_linkedMaskElement) m_linkedMaskElement->SetReveal(isRevealed ? 1 : 0);
    m_inputComponent->SetLocalState(isRevealed ? framework::FlowInputState::Unresponsive : framework::FlowInputState::Interactive);
}

// Only starts the reveal: OnUpdate does the fading. Input is turned off first, so that a cover on
// its way out can't be bought a second time.
void PictureRevealCover::HideCover() {
    m_hidingCover = true;
    m_inputComponent->SetLocalState(framework::FlowInputState::Unresponsive);
    m_animationFSM->GoToState(k_revealAnimation);
}

// Opacity and opening move by the same step: a fade rate of 2 and a frame of 0.05 seconds give
// 0.1, so a cover is gone after about ten frames. The reveal may pass 1 in its last step, which
// SoftnessRange clamps.
void PictureRevealCover::OnUpdate() {
    if (!m_hidingCover) return;
    const float step = m_fadeRate * GetEngine().Time().Delta();
    m_canvasGroup->SetAlpha(std::max(m_canvasGroup->Alpha() - step, 0.f));
    if (m_linkedMaskElement && m_linkedMaskElement->Reveal() < 1) m_linkedMaskElement->SetReveal(m_linkedMaskElement->Reveal() + step);
}

void PictureRevealCoversGrid::Describe(engine::Fields& f) {
    f("CoverObject", m_coverObject)("Grid", m_grid)("MaskPart", m_maskPart)("MaskGrid", m_maskGrid)("SoftMask", m_softMask);
    f("Width", m_width)("Height", m_height)("PreviewGrid", &PictureRevealCoversGrid::PreviewGrid);
}

// Builds the grid anew: the old covers and mask parts are destroyed, so states and prices must be
// set again afterwards.
void PictureRevealCoversGrid::SetupPictureCovers(int width, int height) {
    EmptyGrid(*m_grid);
    ClearMaskParts();
    m_activeCovers.clear();
    // The cells fill the grid's whole area: 600 by 400 with 3 columns and 2 rows gives cells of
    // 200 by 200. A width or height of 0 counts as 1 here, which avoids a division by zero.
    const glm::vec2 cellSize = m_grid->Object().LocalRect().Size() / glm::vec2(std::max(width, 1), std::max(height, 1));
    // Both grids get the same rows and the cell size of the covers' grid, so that mask parts and
    // covers line up.
    for (const auto& grid : {m_grid, m_maskGrid}) {
        if (!grid) continue;
        grid->SetConstraint(engine::GridConstraint::FixedRows, height);
        grid->SetCellSize(cellSize);
    }

    engine::Stage& stage = Object().GetStage();
    // Cover and mask part are created in the same order, which puts part i under cover i. The
    // index must equal the position in m_activeCovers, since later calls find a cover by it.
    for (int i = 0; i < width * height; ++i) {
        auto& cover = *stage.Create(*m_coverObject, &m_grid->Object()).Find<PictureRevealCover>();
        cover.SetIndex(i);
        if (m_maskGrid) cover.SetLinkedMaskElement(*stage.Create(*m_maskPart, &m_maskGrid->Object()).Find<RevealControl>());
        m_activeCovers.Add(cover);
    }
}

void PictureRevealCoversGrid::SetRevealCostForCover(int index, int cost) {
    if (HasCover(index)) m_activeCovers[index]->SetRevealCost(cost);
}

void PictureRevealCoversGrid::SetRevealStateForCover(int index, bool isRevealed) {
    if (HasCover(index)) m_activeCovers[index]->SetRevealedState(isRevealed);
}

void PictureRevealCoversGrid::AnimateCoverReveal(int index) {
    if (HasCover(index)) m_activeCovers[index]->HideCover();
}

void PictureRevealCoversGrid::EnableMask(bool isEnabled) { m_softMask->SetMasking(isEnabled); }

// The mask grid is optional; without it covers fade with no opening beneath them.
void PictureRevealCoversGrid::ClearMaskParts() {
    if (m_maskGrid) EmptyGrid(*m_maskGrid);
}

void PictureRevealElement::Describe(engine::Fields& f) {
    f("HiddenPicture", m_hiddenPicture)("PictureRevealCoversGrid", m_pictureRevealCoversGrid);
    f("NotUnlockedYetObject", m_notUnlockedYetObject)("RevealParticleEffect", m_revealParticleEffect);
}

// The covers are only deactivated here and stay until the next setup, while the mask parts are
// destroyed. Masking goes off too, as a mask without parts has no openings to show the picture
// through.
void PictureRevealElement::HideCovers() {
    m_pictureRevealCoversGrid->Object().SetActive(false);
    m_pictureRevealCoversGrid->ClearMaskParts();
    m_pictureRevealCoversGrid->EnableMask(false);
}

void PictureRevealElement::SetNotUnlockedState() {
    m_notUnlockedYetObject->SetActive(true);
    HideCovers();
}

void PictureRevealElement::SetInProgressState(const PictureRevealModule& pictureRevealModule) {
    m_notUnlockedYetObject->SetActive(false);
    m_pictureRevealCoversGrid->Object().SetActive(true);
    m_pictureRevealCoversGrid->EnableMask(true);
    SetupCoversGrid(pictureRevealModule);
}

void PictureRevealElement::SetCompleteState() {
    m_notUnlockedYetObject->SetActive(false);
    HideCovers();
}

// Takes the covers from the module's current picture, whichever sprite this element shows.
// Revealed covers get no price, as they are transparent and take no input.
void PictureRevealElement::SetupCoversGrid(const PictureRevealModule& pictureRevealModule) {
    const PictureRevealPictureData& picture = pictureRevealModule.TryGetPictureDataForIndex(pictureRevealModule.CurrentPictureIndex());
    PictureRevealCoversGrid& grid = *m_pictureRevealCoversGrid;
    grid.SetupPictureCovers(picture.Width, picture.Height);
    for (int i = 0; i < picture.TotalCovers(); ++i) {
        const bool isRevealed = pictureRevealModule.IsCoverRevealedForCurrentPicture(i);
        grid.SetRevealStateForCover(i, isRevealed);
        if (!isRevealed) grid.SetRevealCostForCover(i, PictureRevealModule::GetRevealCostForCoverIndexInPicture(i, picture));
    }
}

void PictureRevealElement::SetHiddenPictureSprite(std::shared_ptr<engine::Sprite> sprite) { m_hiddenPicture->SetSprite(std::move(sprite)); }

void PictureRevealElement::HideParticleEffect() { m_revealParticleEffect->SetActive(false); }

}  // namespace events
