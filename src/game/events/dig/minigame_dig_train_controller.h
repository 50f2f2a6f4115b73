#pragma once

#include "game/events/dig/minigame_dig_shapes_puzzle.h"

namespace engine {
class Camera;
class ClipPlayer;
class Graphic;
class ParticleSystem;
}  // namespace engine

namespace events {

// Runs an engine and its carriage over the pieces of a stage. They are models before a camera of their own, whose picture lies
// over the stage; they turn in the space of their parent, which may lean towards the camera.
class MinigameDigTrainController : public engine::Component, public engine::IUpdated {
public:
    static constexpr const char* k_trainIdleAnimation = "MiniGame_TrainFront_Bounce_idle";
    static constexpr const char* k_trainMovingAnimation = "MiniGame_TrainFront_Bounce_Moving";

    // Puts the train on the first piece, where it waits.
    void Setup(PuzzlePieces puzzlePieces);
    void Show();
    void Hide();

    void StartMoving();
    // Ends the ride; the train has gone then.
    void StopMoving();
    bool IsMoving() const { return m_isMoving; }
    // The point in the world at that distance along the train's way; beyond the last piece it is the way's end.
    glm::vec3 GetPositionOnPathAtDistance(float distance) const;

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    float StartOffset() const { return m_normalisedStartPosition * m_pathLengths.front(); }
    float CarriageOffset() const { return m_normalisedTrainCarriageOffset * StartOffset(); }
    void UndoCanvasScale();
    void InitialiseTrainPosition();
    // Puts the engine at that distance and the carriage behind it.
    void DriveTo(float distance);
    glm::vec3 ConvertToRenderTextureCameraPosition(const glm::vec3& panelPoint) const;
    static void SetRotation(engine::SceneObject& model, const glm::vec3& target);

    engine::Ref<engine::SceneObject> m_trainTransform, m_carriageTransform;
    engine::Ref<engine::Camera> m_trainCamera;
    engine::Ref<engine::Graphic> m_trainImage;
    engine::Ref<engine::ClipPlayer> m_trainAnimation;
    engine::Ref<engine::ParticleSystem> m_smoke;
    float m_movementDuration = 1;         // in seconds
    float m_normalisedStartPosition = 0;  // a share of the first piece's way
    float m_normalisedEndPosition = 0;    // a share of the last piece's way, from its end
    // how far the carriage is behind the engine, as a share of the way to the start position
    float m_normalisedTrainCarriageOffset = 0;

    PuzzlePieces m_puzzlePieces;
    engine::List<float> m_pathLengths;
    float m_totalPathLength = 0;
    float m_movementTime = 0;
    bool m_isMoving = false;
};

}  // namespace events
