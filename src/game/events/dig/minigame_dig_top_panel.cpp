/*
 * Creates the stages of the landscape from templates and changes from one to the next. The panel's
 * Setup makes the new stage and keeps the old one, PlayTransition then moves both, and
 * IsStageTransitioning tells when their clips have ended and ClearPreviousStage can remove the old
 * stage. Each stage collects its own pieces and hands them to its train.
 */
#include "game/events/dig/minigame_dig_top_panel.h"

#include "engine/data/fields.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace events {

static const engine::Registered<MinigameDigStage> s_digStage;
static const engine::Registered<MinigameDigTopPanel> s_digTopPanel;

void MinigameDigStage::Describe(engine::Fields& f) {
    f("TrainController", m_trainController)("CompleteCeremonyAnimator", m_completeCeremonyAnimator);
    f("CeremonyParticleEffects", m_ceremonyParticleEffects);
}

void MinigameDigStage::Setup() {
    m_puzzlePieces.clear();
    for (MinigameDigPuzzlePiece* piece : Object().FindAllInChildren<MinigameDigPuzzlePiece>()) m_puzzlePieces.Add(piece);
    // The train measures its way over the pieces here, so they have to be collected before.
    m_trainController->Setup(m_puzzlePieces);
    for (const auto& effect : m_ceremonyParticleEffects) effect->SetActive(false);
}

void MinigameDigStage::SetPiecesVisible(bool areVisible) {
    m_arePuzzlePiecesHidden = !areVisible;
    for (const auto& piece : m_puzzlePieces) piece->SetImageVisibility(areVisible);
}

// Leaves m_arePuzzlePiecesHidden as it is, so the pieces still count as hidden although the two
// ends of the way are seen.
void MinigameDigStage::ShowFirstAndLastPuzzlePieces() {
    if (m_puzzlePieces.size() < 2) return;
    m_puzzlePieces.front()->SetImageVisibility(true);
    m_puzzlePieces.back()->SetImageVisibility(true);
}

void MinigameDigStage::PlayCompleteCeremony() { m_completeCeremonyAnimator->GoToState("CompleteCeremony"); }

void MinigameDigStage::PlayPresent() { m_completeCeremonyAnimator->GoToState("PresentCeremony"); }

void MinigameDigStage::PlayDismiss() { m_completeCeremonyAnimator->GoToState("DismissCeremony"); }

bool MinigameDigStage::IsCompleteCeremonyPlaying() const { return m_completeCeremonyAnimator->IsPlaying(); }

void MinigameDigTopPanel::Describe(engine::Fields& f) { f("StageTemplates", m_stageTemplates); }

void MinigameDigTopPanel::Setup(int index) {
    // The stage before the last goes first, so that there are never more than two.
    ClearPreviousStage();
    m_previousStage = m_currentStage;
    // With 3 templates, index 4 takes template 1. There must be at least one template, as the
    // remainder can't be taken by zero.
    m_currentStage =
        Object().GetStage().Create(*m_stageTemplates[index % m_stageTemplates.Count()], &Object()).Find<MinigameDigStage>().Get();
    m_currentStage->Setup();
}

void MinigameDigTopPanel::PlayTransition() {
    // The first stage has no predecessor to dismiss.
    if (m_previousStage) m_previousStage->PlayDismiss();
    m_currentStage->PlayPresent();
    m_currentStage->ShowFirstAndLastPuzzlePieces();
    // Setting up the train has hidden it, so it must be shown explicitly.
    m_currentStage->ShowTrain();
}

bool MinigameDigTopPanel::IsStageTransitioning() const {
    return m_currentStage->IsCompleteCeremonyPlaying() || (m_previousStage && m_previousStage->IsCompleteCeremonyPlaying());
}

void MinigameDigTopPanel::ClearPreviousStage() {
    // The reference is emptied before the object goes, so a repeated call does nothing.
    if (const auto previous = std::exchange(m_previousStage, {})) previous->Object().Destroy();
}

// Afterwards there is no current stage, and Setup has to run again before CurrentStage is used.
void MinigameDigTopPanel::OnDisabled() {
    ClearPreviousStage();
    if (const auto current = std::exchange(m_currentStage, {})) current->Object().Destroy();
}

}  // namespace events
