#pragma once

#include <glm/vec2.hpp>

#include "engine/base/spline.h"
#include "engine/scene/component.h"
#include "engine/ui/event_list.h"

namespace engine {
class Canvas;
class Image;
class Sprite;
class UIParticle;
}  // namespace engine

namespace events {

// A piece of the train's way. It lies under the covers until they are dug away; then it rises and flies to its place.
class MinigameDigPuzzlePiece : public engine::Component, public engine::IUpdated {
public:
    enum class TravelState { NotStarted, WaitingToStart, Zoom, Travel, Finished };

    glm::vec2 Size{1};                   // in cells, before its picture is turned
    bool PreventAddingToPuzzle = false;  // the piece is in its place from the start, and isn't dug for

    // Prepares the piece's flight from where it stands now, so move it to its place in the grid before. The destination is an
    // anchored position.
    void Setup(glm::vec2 destination, glm::vec2 cellSize);
    void StartTravel() { Enter(TravelState::WaitingToStart); }
    bool TravelStarted() const { return m_travelState != TravelState::NotStarted; }
    // Puts the piece into its place at once, and without a sound.
    void MoveToDestination();
    void PlayLandedEffects();

    void SetSprite(std::shared_ptr<engine::Sprite> sprite);
    void SetImageVisibility(bool isVisible);
    // The rotation in degrees.
    float GetImageRotation() const;

    // The train's way over the piece: its length in units of the stage, and its points in the world.
    float GetPathLength() const;
    glm::vec3 EvaluateRawPosition(float t) const;

    void OnUpdate() override;
    void Describe(engine::Fields& f) override;

private:
    void Enter(TravelState state);
    bool TryProgressState(float duration, TravelState nextState);
    void Fly(float share);
    bool HasSpline() const { return m_splineArea && !m_spline.IsEmpty(); }

    // The durations are in seconds.
    float m_waitingToStartDuration = 0;
    float m_zoomDuration = 0;
    float m_travelDuration = 0;
    float m_zoomAmount = 1;
    bool m_shouldRotateWhenTraveling = false;
    float m_travelRotationAmount = 0;  // in degrees; the direction is drawn by lot
    int m_zoomCanvasOrder = 0;
    int m_finishedCanvasOrder = 0;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Canvas> m_canvas;
    engine::Ref<engine::UIParticle> m_landedEffect;
    engine::EventList m_onTravelStarted, m_onTravelEnded;

    // The train's way: a curve in the space of the area, or else a straight line between two objects.
    engine::Spline m_spline;
    engine::Ref<engine::SceneObject> m_splineArea, m_startPoint, m_endPoint;
    bool m_reverseDirection = false;

    TravelState m_travelState = TravelState::NotStarted;
    float m_timer = 0;
    glm::vec2 m_initialPosition{0}, m_destination{0};
    glm::vec2 m_initialSizeDelta{0}, m_largestSizeDelta{0}, m_finalSizeDelta{0};
    float m_initialRotation = 0, m_finalRotation = 0;
};

}  // namespace events
