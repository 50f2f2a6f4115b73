/*
 * Moves the train along the pieces by turning time into distance. In each update of a ride the
 * elapsed share of the duration gives a distance, the distance gives a point on one of the pieces,
 * and that point is carried over from the panel to the space before the train's own camera, where
 * the models stand. Setup measures the pieces and must come first, with at least one piece,
 * because the first and last lengths are read without a check. The ride ends by itself when its
 * time is up.
 */
#include "game/events/dig/minigame_dig_train_controller.h"

#include <glm/geometric.hpp>

#include "engine/animation/clip_player.h"
#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/camera.h"
#include "engine/draw/graphic.h"
#include "engine/draw/particles/particle_system.h"
#include "engine/scene/scene_object.h"

namespace events {

static const engine::Registered<MinigameDigTrainController> s_digTrainController;

// How far in front of their camera the models are placed, along its z axis.
static constexpr float k_trainCameraOffset = 10;
static constexpr float k_rotationEpsilon = 0.0001f;  // the squared distance from which on a model turns towards its target

void MinigameDigTrainController::Describe(engine::Fields& f) {
    f("TrainTransform", m_trainTransform)("CarriageTransform", m_carriageTransform)("TrainCamera", m_trainCamera);
    f("TrainImage", m_trainImage)("TrainAnimation", m_trainAnimation)("Smoke", m_smoke)("MovementDuration", m_movementDuration);
    f("NormalisedStartPosition", m_normalisedStartPosition)("NormalisedEndPosition", m_normalisedEndPosition);
    f("NormalisedTrainCarriageOffset", m_normalisedTrainCarriageOffset)("StartMoving", &MinigameDigTrainController::StartMoving);
}

void MinigameDigTrainController::Setup(PuzzlePieces puzzlePieces) {
    StopMoving();
    m_puzzlePieces = std::move(puzzlePieces);
    m_pathLengths.clear();
    m_totalPathLength = m_movementTime = 0;
    for (const auto& piece : m_puzzlePieces) {
        m_pathLengths.Add(piece->GetPathLength());
        m_totalPathLength += m_pathLengths.back();
    }
    // Placing the train goes through the camera's transform, so the scale has to be right
    // beforehand.
    UndoCanvasScale();
    InitialiseTrainPosition();
    m_trainAnimation->Play(k_trainIdleAnimation);
    // StopMoving has silenced the smoke above; the waiting train needs it again.
    m_smoke->Play();
}

void MinigameDigTrainController::Show() { m_trainImage->SetEnabled(true); }

void MinigameDigTrainController::Hide() { m_trainImage->SetEnabled(false); }

// Frees the train's camera from the canvas's scale: it measures in units of the world, whatever the window's size.
void MinigameDigTrainController::UndoCanvasScale() {
    engine::SceneObject& rig = *m_trainCamera->Object().Parent();
    const glm::vec3 around = rig.Parent()->WorldScale();
    // Under a parent scaled by 0.5 the rig gets 2, which makes 1 in the world. A scale of zero is
    // left alone to avoid dividing by it, and an unchanged one isn't set again in each update.
    if (around.x > 0 && around.y > 0 && around.z > 0 && rig.LocalScale() != 1.f / around) rig.SetLocalScale(1.f / around);
}

void MinigameDigTrainController::InitialiseTrainPosition() {
    // Both models are put on the very start first, so that DriveTo has a way from there to the
    // start position and can turn them along it.
    const glm::vec3 origin = ConvertToRenderTextureCameraPosition(GetPositionOnPathAtDistance(0));
    m_carriageTransform->SetPosition(origin);
    m_trainTransform->SetPosition(origin);
    DriveTo(StartOffset());
}

void MinigameDigTrainController::StartMoving() {
    // In world space the puffs stay behind while the engine drives on. Those emitted in local
    // space are cleared, as their positions were meant for the other space.
    m_smoke->Settings().main.simulationSpace = engine::ParticleSpace::World;
    m_smoke->Clear();
    m_smoke->Play();
    m_trainAnimation->Play(k_trainMovingAnimation);
    Show();
    // The ride's time isn't reset here but in Setup, so each ride needs a Setup before it.
    m_isMoving = true;
}

void MinigameDigTrainController::StopMoving() {
    m_trainAnimation->Play(k_trainIdleAnimation);
    m_smoke->Stop(true, engine::ParticleStop::StopEmittingAndClear);
    m_smoke->Settings().main.simulationSpace = engine::ParticleSpace::Local;
    Hide();
    m_isMoving = false;
}

void MinigameDigTrainController::OnUpdate() {
    UndoCanvasScale();
    if (!m_isMoving) return;
    m_movementTime += GetEngine().Time().Delta();
    if (m_movementTime > m_movementDuration) return StopMoving();
    // With lengths of 100 and 200, a start share of 0.5 and 4 seconds, the train is at 0.5 * 300 +
    // 50 = 200 after 2 seconds.
    DriveTo(m_movementTime / m_movementDuration * m_totalPathLength + StartOffset());
}

void MinigameDigTrainController::DriveTo(float distance) {
    // Nothing drives beyond this point. With lengths of 100 and 200 and an end share of 0.25 it
    // lies at 300 - 50 = 250, and the engine waits there until the time is up.
    const float end = m_totalPathLength - m_normalisedEndPosition * m_pathLengths.back();
    const auto drive = [&](engine::SceneObject& model, float to) {
        const glm::vec3 target = ConvertToRenderTextureCameraPosition(GetPositionOnPathAtDistance(std::min(to, end)));
        // The turn is worked out from the model's old position, so it must come before the move.
        SetRotation(model, target);
        model.SetPosition(target);
    };
    drive(*m_carriageTransform, distance - CarriageOffset());
    drive(*m_trainTransform, distance);
}

glm::vec3 MinigameDigTrainController::GetPositionOnPathAtDistance(float distance) const {
    // Takes off the length of each piece passed until the rest lies within one. With lengths of
    // 100 and 200, distance 150 leaves 50 on the second piece, a share of 0.25. A piece without
    // length gives its start instead of a division by zero.
    for (int i = 0; i < m_pathLengths.Count(); distance -= m_pathLengths[i++]) {
        const float length = m_pathLengths[i];
        if (distance <= length) return m_puzzlePieces[i]->EvaluateRawPosition(length > 0 ? distance / length : 0);
    }
    return m_puzzlePieces.back()->EvaluateRawPosition(1);
}

glm::vec3 MinigameDigTrainController::ConvertToRenderTextureCameraPosition(const glm::vec3& panelPoint) const {
    const engine::Rect picture = m_trainImage->Object().LocalRect();
    const glm::vec2 point(m_trainImage->Object().ToLocal(panelPoint));
    // A point outside the picture can't be matched to one that the camera sees, and comes back
    // unchanged.
    if (!picture.Contains(point)) return panelPoint;
    // An orthographic camera sees twice its size in height. With size 5 and a picture 400 high, a
    // point 100 above the middle lies 2.5 units up. The width uses the same scale, so picture and
    // camera must have the same proportions.
    const glm::vec2 seen = (point - picture.Centre()) * (2 * m_trainCamera->OrthographicSize() / picture.Size().y);
    return m_trainCamera->Object().ToWorld({seen, k_trainCameraOffset});
}

// The models' fronts point against their x axes. Up the picture is away from the camera.
void MinigameDigTrainController::SetRotation(engine::SceneObject& model, const glm::vec3& target) {
    const glm::vec3 way = target - model.Position();
    // Driving left gives 0 degrees, up 90 and right 180. For steps shorter than 0.01 the direction
    // means little, so the model keeps its heading.
    if (glm::dot(way, way) > k_rotationEpsilon) model.SetLocalEuler({0, glm::degrees(std::atan2(way.y, -way.x)), 0});
}

}  // namespace events
