/*
 * Carries a found piece from the board to its destination. OnUpdate drives one timer through
 * waiting, zooming and travelling, and each phase takes over at the size where the last one ended.
 * Setup has to come first, as it records the positions, sizes and angles that the later steps
 * blend between. The last two methods are apart from this flight: they measure and sample a path
 * that is either a spline or a straight line.
 */
#include "game/events/dig/minigame_dig_puzzle_piece.h"

#include <glm/geometric.hpp>

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/draw/canvas.h"
#include "engine/draw/drawing.h"
#include "engine/draw/image.h"
#include "engine/draw/particles/ui_particle.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/scene_object.h"
#include "kit/foundation/scene/transform_utils.h"

namespace events {

using foundation::TransformUtils;

static const engine::Registered<MinigameDigPuzzlePiece> s_digPuzzlePiece;

void MinigameDigPuzzlePiece::Describe(engine::Fields& f) {
    f("Size", Size)("PreventAddingToPuzzle", PreventAddingToPuzzle)("Image", m_image)("Canvas", m_canvas)("LandedEffect", m_landedEffect);
    f("WaitingToStartDuration", m_waitingToStartDuration)("ZoomDuration", m_zoomDuration)("TravelDuration", m_travelDuration);
    f("ZoomAmount", m_zoomAmount)("ZoomCanvasOrder", m_zoomCanvasOrder)("FinishedCanvasOrder", m_finishedCanvasOrder);
    f("ShouldRotateWhenTraveling", m_shouldRotateWhenTraveling)("TravelRotationAmount", m_travelRotationAmount);
    f("OnTravelStarted", m_onTravelStarted)("OnTravelEnded", m_onTravelEnded)("PlayLandedEffects",
                                                                              &MinigameDigPuzzlePiece::PlayLandedEffects);
    f("Spline", m_spline)("SplineArea", m_splineArea)("StartPoint", m_startPoint)("EndPoint", m_endPoint);
    f("ReverseDirection", m_reverseDirection);
}

void MinigameDigPuzzlePiece::Setup(glm::vec2 destination, glm::vec2 cellSize) {
    m_destination = destination;
    m_initialPosition = Object().Placement().anchoredPosition;
    // With cells 50 wide, a piece 2 cells wide starts 100 wide; a zoom amount of 1.5 lets it grow
    // to 150.
    m_initialSizeDelta = cellSize * Size;
    m_largestSizeDelta = m_initialSizeDelta * m_zoomAmount;
    // The image's own size is the one it lands with, so it must be read before the next line
    // overwrites it. A second Setup would take the board size for the final one.
    m_finalSizeDelta = m_image->Object().Placement().sizeDelta;
    TransformUtils::SetSize(m_image->Object(), m_initialSizeDelta);

    m_initialRotation = m_finalRotation = Object().LocalEuler().z;
    if (m_shouldRotateWhenTraveling) {
        // Turns either way at random: from 10 degrees, an amount of 90 ends at 100 or at -80.
        m_finalRotation += GetEngine().GetDrawing().EffectsRandom().Int(2) == 0 ? m_travelRotationAmount : -m_travelRotationAmount;
    }
}

void MinigameDigPuzzlePiece::Enter(TravelState state) {
    m_travelState = state;
    // Time left over is dropped: a phase of 0.5 seconds that ends at 0.53 starts the next at 0,
    // not at 0.03.
    m_timer = 0;
}

// A duration of 0 is over at the first check, so such a phase lasts a single update.
bool MinigameDigPuzzlePiece::TryProgressState(float duration, TravelState nextState) {
    if (m_timer < duration) return false;
    Enter(nextState);
    return true;
}

void MinigameDigPuzzlePiece::OnUpdate() {
    if (m_travelState == TravelState::NotStarted || m_travelState == TravelState::Finished) return;
    m_timer += GetEngine().Time().Delta();
    // Stops at 1 when a frame overshoots: 0.3 of 0.4 seconds gives 0.75, and 0.5 gives 1. A
    // duration of 0 gives 1 as well, without a division by zero.
    const auto shareOf = [this](float duration) { return m_timer < duration ? m_timer / duration : 1; };

    if (m_travelState == TravelState::WaitingToStart) {
        if (!TryProgressState(m_waitingToStartDuration, TravelState::Zoom)) return;
        // The piece gets its own sort order only when the wait ends, and before the event is
        // raised, so that listeners find it already in place.
        m_canvas->SetOverridesSorting(true);
        m_canvas->SetSortOrder(m_zoomCanvasOrder);
        m_onTravelStarted.Raise();
    } else if (m_travelState == TravelState::Zoom) {
        // The size is set before the phase may change, so the last frame reaches the full zoom
        // from which Fly starts.
        TransformUtils::SetSize(m_image->Object(), glm::mix(m_initialSizeDelta, m_largestSizeDelta, shareOf(m_zoomDuration)));
        TryProgressState(m_zoomDuration, TravelState::Travel);
    } else {
        Fly(shareOf(m_travelDuration));
        if (!TryProgressState(m_travelDuration, TravelState::Finished)) return;
        // By now Fly has run with a share of 1, so the piece is exactly at its destination when
        // the effects play and the listeners are told.
        m_canvas->SetOverridesSorting(false);
        m_canvas->SetSortOrder(m_finishedCanvasOrder);
        PlayLandedEffects();
        m_onTravelEnded.Raise();
    }
}

// Blends position, angle and size by the same share: halfway, a piece zoomed to 150 that lands at
// 50 is 100 wide.
void MinigameDigPuzzlePiece::Fly(float share) {
    TransformUtils::SetAnchoredPosition(Object(), glm::mix(m_initialPosition, m_destination, share));
    if (m_shouldRotateWhenTraveling) Object().SetLocalEuler({0, 0, glm::mix(m_initialRotation, m_finalRotation, share)});
    TransformUtils::SetSize(m_image->Object(), glm::mix(m_largestSizeDelta, m_finalSizeDelta, share));
}

// Skips the flight, with no landing effect and no travel events. Finished keeps OnUpdate from
// moving the piece afterwards. The destination comes from Setup, which must have run.
void MinigameDigPuzzlePiece::MoveToDestination() {
    Enter(TravelState::Finished);
    Fly(1);
}

void MinigameDigPuzzlePiece::PlayLandedEffects() {
    if (m_landedEffect) m_landedEffect->Play();
}

void MinigameDigPuzzlePiece::SetSprite(std::shared_ptr<engine::Sprite> sprite) { m_image->SetSprite(std::move(sprite)); }

void MinigameDigPuzzlePiece::SetImageVisibility(bool isVisible) { m_image->SetEnabled(isVisible); }

float MinigameDigPuzzlePiece::GetImageRotation() const { return m_image->Object().LocalEuler().z; }

float MinigameDigPuzzlePiece::GetPathLength() const {
    if (HasSpline()) return m_spline.Length();
    const engine::SceneObject& stage = *Object().Parent();
    // A straight path is measured in the parent's local units, not in world units, so both points
    // are converted first.
    return glm::distance(stage.ToLocal(m_startPoint->Position()), stage.ToLocal(m_endPoint->Position()));
}

glm::vec3 MinigameDigPuzzlePiece::EvaluateRawPosition(float t) const {
    // Reversed, a t of 0.2 becomes 0.8. The limit comes after the reversal, so a t of 1.3 stays at
    // the end of the path in either direction.
    const float share = std::clamp(m_reverseDirection ? 1 - t : t, 0.f, 1.f);
    // The result is in world space on both branches: spline points are local to the spline area
    // and need converting, while the two end points are world positions already.
    return HasSpline() ? m_splineArea->ToWorld(m_spline.At(share)) : glm::mix(m_startPoint->Position(), m_endPoint->Position(), share);
}

}  // namespace events
