#include "game/events/dig/minigame_dig_covers.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/layout_group.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace events {

static const engine::Registered<FIMinigameDigCover> s_digCoverInput;
static const engine::Registered<MinigameDigCover> s_digCover;
static const engine::Registered<MinigameDigCoversGrid> s_digCoversGrid;

void MinigameDigCover::Describe(engine::Fields& f) {
    f("Background", m_background)("InputComponent", m_inputComponent)("AnimationFSM", m_animationFSM)("HideDuration", m_hideDuration);
    f("LeftEdge", m_edges[Left].image)("RightEdge", m_edges[Right].image);
    f("BottomEdge", m_edges[Bottom].image)("TopEdge", m_edges[Top].image);
}

void MinigameDigCover::SetRevealedState(bool isRevealed) {
    m_hidingCover = isRevealed;
    m_background->SetActive(!isRevealed);
    m_inputComponent->SetLocalState(isRevealed ? framework::FlowInputState::Unresponsive : framework::FlowInputState::Interactive);
}

void MinigameDigCover::HideCover(const char* animation) {
    m_hidingCover = true;
    m_inputComponent->SetLocalState(framework::FlowInputState::Unresponsive);
    m_animationFSM->GoToState(animation);
}

void MinigameDigCover::SetEdge(Side side, bool isShown) {
    Edge& edge = m_edges[side];
    if (isShown) {
        edge.hideTimer.reset();
        edge.image->SetActive(true);
    } else if (edge.image->IsActive() && !edge.hideTimer) {
        edge.hideTimer = m_hideDuration;
    }
}

void MinigameDigCover::OnUpdate() {
    for (Edge& edge : m_edges) {
        if (!edge.hideTimer || (*edge.hideTimer -= GetEngine().Time().Delta()) > 0) continue;
        edge.hideTimer.reset();
        edge.image->SetActive(false);
    }
}

void MinigameDigCoversGrid::Describe(engine::Fields& f) {
    f("CoverTemplates", m_coverTemplates)("Grid", m_grid)("Width", m_width)("Height", m_height);
    f("PreviewGrid", &MinigameDigCoversGrid::PreviewGrid);
}

void MinigameDigCoversGrid::SetupCovers(int width, int height) {
    m_width = std::max(width, 1);
    m_height = std::max(height, 1);
    for (engine::SceneObject* old : engine::List(m_grid->Object().Children())) old->DestroyNow();
    m_activeCovers.clear();
    m_grid->SetConstraint(engine::GridConstraint::FixedColumns, m_width);
    for (int i = 0; i < m_width * m_height; ++i) {
        const engine::Template& look = *m_coverTemplates[(i % m_width + i / m_width) % m_coverTemplates.Count()];
        auto& cover = *Object().GetStage().Create(look, &m_grid->Object()).Find<MinigameDigCover>();
        cover.InputComponent().SetIndex(i);
        m_activeCovers.Add(cover);
    }
}

engine::Maybe<MinigameDigCover> MinigameDigCoversGrid::TryGetCover(int x, int y) const {
    if (x < 0 || x >= m_width || !HasCover(x + y * m_width)) return {};
    return m_activeCovers[x + y * m_width].Get();
}

void MinigameDigCoversGrid::SetRevealStateForCover(int index, bool isRevealed) {
    if (HasCover(index)) m_activeCovers[index]->SetRevealedState(isRevealed);
}

void MinigameDigCoversGrid::AnimateCoverReveal(int index, bool playerInteracted) {
    m_activeCovers[index]->HideCover(playerInteracted ? MinigameDigCover::k_revealAnimation : MinigameDigCover::k_removalAnimation);
    UpdateAllEdges();
}

void MinigameDigCoversGrid::UpdateAllEdges() {
    for (int i = 0; i < ActiveCoverCount(); ++i) UpdateEdges(i);
}

void MinigameDigCoversGrid::UpdateEdges(int index) {
    MinigameDigCover& cover = *m_activeCovers[index];
    const auto facing = [&](MinigameDigCover::Side side, int toRight, int upwards) {
        const auto neighbour = TryGetCover(index % m_width + toRight, index / m_width + upwards);
        cover.SetEdge(side, cover.HidingCover() && neighbour && !neighbour->HidingCover());
    };
    facing(MinigameDigCover::Left, -1, 0);
    facing(MinigameDigCover::Right, 1, 0);
    facing(MinigameDigCover::Bottom, 0, -1);
    facing(MinigameDigCover::Top, 0, 1);
}

}  // namespace events
