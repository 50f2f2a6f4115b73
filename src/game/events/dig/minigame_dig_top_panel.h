#pragma once

#include "game/events/dig/minigame_dig_train_controller.h"

namespace engine {
class Template;
}

namespace presentation {
class AnimationFSMMono;
}

namespace events {

// One stretch of railway with its train. Its pieces are its children, in the order in which the train passes them.
class MinigameDigStage : public engine::Component {
public:
    void Setup();
    const events::PuzzlePieces& PuzzlePieces() const { return m_puzzlePieces; }
    MinigameDigTrainController& TrainController() const { return *m_trainController; }

    void ShowTrain() { m_trainController->Show(); }
    void ShowPuzzlePieces() { SetPiecesVisible(true); }
    void HidePuzzlePieces() { SetPiecesVisible(false); }
    bool ArePuzzlePiecesHidden() const { return m_arePuzzlePiecesHidden; }
    void ShowFirstAndLastPuzzlePieces();

    // Plays the clip for a completed stage, which also starts the train.
    void PlayCompleteCeremony();
    void PlayPresent();
    void PlayDismiss();
    // Whether any of the three clips above plays.
    bool IsCompleteCeremonyPlaying() const;

    void Describe(engine::Fields& f) override;

private:
    void SetPiecesVisible(bool areVisible);

    engine::Ref<MinigameDigTrainController> m_trainController;
    engine::Ref<presentation::AnimationFSMMono> m_completeCeremonyAnimator;
    engine::List<engine::Ref<engine::SceneObject>> m_ceremonyParticleEffects;
    events::PuzzlePieces m_puzzlePieces;
    bool m_arePuzzlePiecesHidden = false;
};

// The landscape above the board. It shows one stage, and two while the next takes its place.
class MinigameDigTopPanel : public engine::Component {
public:
    // Shows a stage. The templates take turns when there are more stages than templates.
    void Setup(int index);
    MinigameDigStage& CurrentStage() const { return *m_currentStage; }

    void PlayTransition();
    bool IsStageTransitioning() const;
    void ClearPreviousStage();

    void Describe(engine::Fields& f) override;

protected:
    void OnDisabled() override;

private:
    engine::List<std::shared_ptr<engine::Template>> m_stageTemplates;
    engine::Ref<MinigameDigStage> m_currentStage, m_previousStage;
};

}  // namespace events
