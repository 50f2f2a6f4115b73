/*
 * Turns one-finger drags and two-finger pinches into changes of the camera's focus and distance.
 * The gesture handlers are subscribed on activation and removed on deactivation, and
 * m_gestureState decides which of them may act. A gesture anchors a point of the world when it
 * begins; its moves then go through MoveCameraWithDelta, which places the camera and measures its
 * speeds. Update damps those speeds during a drag, drops them during a pinch and, in the free
 * state, spends them on a glide that the bounds correct.
 */
#include "game/world/camera/camera_input_control.h"

#include "engine/app/engine.h"
#include "engine/base/geometry.h"
#include "engine/base/numbers.h"
#include "engine/draw/camera.h"
#include "engine/input/collider.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/widget_events.h"
#include "game/world/camera/world_camera_bounds.h"
#include "kit/presentation/input/game_input_manager.h"

namespace world {

// The manager must already have a pinch and a drag gesture, for both are bound as references here.
// MinimumViewDistance() reads m_bounds, so m_bounds has to stay declared before
// m_currentMinimumViewDistance.
WorldCameraInputControlModule::WorldCameraInputControlModule(engine::Maybe<const WorldCameraSettings> settings,
                                                             engine::Maybe<const WorldCameraBounds> cameraBounds,
                                                             presentation::GameInputManager& inputManager)
    : m_settings(settings),
      m_bounds(cameraBounds),
      m_pinchGesture(*inputManager.GestureManager().TryGetGesture<Pinch>()),
      m_dragGesture(*inputManager.GestureManager().TryGetGesture<Drag>()),
      m_currentMinimumViewDistance(MinimumViewDistance()) {}

// The height of the hard minimum serves as a distance. Without bounds the lowest float stands in,
// so that the clamp in OnPinchMoved sets no lower limit.
float WorldCameraInputControlModule::MinimumViewDistance() const {
    return m_bounds ? m_bounds->Parameters().HardMinimumPosition().y : std::numeric_limits<float>::lowest();
}

float WorldCameraInputControlModule::MaximumViewDistance() const {
    return m_bounds ? m_bounds->Parameters().HardMaximumPosition().y : std::numeric_limits<float>::max();
}

// Counts in whole notches from the nearest view, so a zoom ends on a notch even if it starts
// between two. With four notches between 10 and 50, a distance of 27 is notch 1.7; a change of 1
// makes 2.7, which rounds to 3, and the target becomes 40. The clamp keeps the target within the
// range. GlideFreely does the moving.
void WorldCameraInputControlModule::ZoomNotch(float change) {
    constexpr float notches = WorldCameraUtils::k_zoomInOutNotches;
    const float nearest = m_currentMinimumViewDistance, range = MaximumViewDistance() - nearest;
    const auto notch = static_cast<float>(engine::RoundHalfEven(notches / range * (m_camera->CurrentDistance - nearest) + change));
    m_zoomDistance = nearest + range * glm::clamp(notch, 0.f, notches) / notches;
}

void WorldCameraInputControlModule::OnActivated(WorldCamera& camera) {
    m_camera = camera;
    if (m_settings) {
        camera.SetCurrentValuesFromSettings(*m_settings);
    } else {
        TryInitializeCurrentFocusPositionAndDistanceWithRaycast();
    }
    // This adds to the current distance and reads the current focus, so both must have been set by
    // one of the branches above.
    AnchorFocusPositionToXZPlane();
    SetGestureState(InputGestureState::Free);

    // Each Add needs its Remove in OnDeactivated: a handler still subscribed after that would find
    // m_camera null when a gesture begins.
    m_pinchGesture.OnPinchBeganEvent.Add(this, &WorldCameraInputControlModule::OnPinchBegan);
    m_pinchGesture.OnPinchMovedEvent.Add(this, &WorldCameraInputControlModule::OnPinchMoved);
    m_pinchGesture.OnPinchEndedEvent.Add(this, &WorldCameraInputControlModule::OnPinchEnded);
    m_dragGesture.OnDragBeganEvent.Add(this, &WorldCameraInputControlModule::OnDragBegan);
    m_dragGesture.OnDragMovedEvent.Add(this, &WorldCameraInputControlModule::OnDragMoved);
    m_dragGesture.OnDragEndedEvent.Add(this, &WorldCameraInputControlModule::OnDragEnded);
}

void WorldCameraInputControlModule::OnDeactivated() {
    m_camera = nullptr;
    SetGestureState(InputGestureState::Free);

    m_pinchGesture.OnPinchBeganEvent.Remove(this, &WorldCameraInputControlModule::OnPinchBegan);
    m_pinchGesture.OnPinchMovedEvent.Remove(this, &WorldCameraInputControlModule::OnPinchMoved);
    m_pinchGesture.OnPinchEndedEvent.Remove(this, &WorldCameraInputControlModule::OnPinchEnded);
    m_dragGesture.OnDragBeganEvent.Remove(this, &WorldCameraInputControlModule::OnDragBegan);
    m_dragGesture.OnDragMovedEvent.Remove(this, &WorldCameraInputControlModule::OnDragMoved);
    m_dragGesture.OnDragEndedEvent.Remove(this, &WorldCameraInputControlModule::OnDragEnded);
}

void WorldCameraInputControlModule::Update(float deltaTime) {
    // When a second finger lands, the drag ends without an OnDragEndedEvent.
    if (m_gestureState == InputGestureState::Dragging && !m_dragGesture.IsActive()) SetGestureState(InputGestureState::Free);
    switch (m_gestureState) {
        // Pinch moves measure speeds too, through MoveCameraWithDelta. Clearing them keeps the
        // pinch from turning into a glide.
        case InputGestureState::Pinching: m_camera->ZeroCurrentVelocity(); break;
        case InputGestureState::Dragging:
            // While no move arrives, this wears down the last measured speed, so a finger that
            // pauses before it lifts leaves a weaker glide.
            m_camera->ApplyDampingToCurrentVelocities(WorldCameraUtils::k_heldVelocityDampening, deltaTime);
            break;
        case InputGestureState::Free: GlideFreely(deltaTime); break;
    }
}

void WorldCameraInputControlModule::GlideFreely(float deltaTime) {
    WorldCamera& camera = *m_camera;
    // The timestamp, from which speeds are measured, stands still while a finger lies on the board: a drag's first move may be
    // its only one, and brings the whole way since the finger landed.
    const auto touch = m_dragGesture.TouchIndex();
    // The exchange stands first so that it runs in each call. When a finger lands, the first frame
    // sees a change and still updates the time; the next frames see the same finger and leave it
    // alone.
    if (std::exchange(m_touch, touch) != touch || !touch) camera.UpdateCurrentTimestamp();
    camera.ApplyCurrentVelocitiesToCurrentPositions(deltaTime);
    camera.ApplyDampingToCurrentVelocities(WorldCameraUtils::k_freeVelocityDampening, deltaTime);
    // The target stays set after the camera arrives, and is dropped when the gesture state
    // changes.
    if (m_zoomDistance) {
        camera.CurrentDistance = engine::SmoothDamp(camera.CurrentDistance, *m_zoomDistance, m_zoomVelocity,
                                                    WorldCameraUtils::k_zoomInOutTime, camera.CameraComponent().GetEngine().Time().Delta());
    }
    // The bounds correct the focus after the glide has moved it and before the camera is placed,
    // so the camera is placed round the corrected focus.
    if (m_bounds) camera.CurrentFocusPosition = m_bounds->EnforceBoundsWithTimeDelta(camera.CurrentFocusPosition, deltaTime, false);
    camera.PlaceAroundFocus();
}

// A real change of state drops a pending zoom, so that it doesn't pull against the fingers.
// Setting the same state again keeps it.
void WorldCameraInputControlModule::SetGestureState(InputGestureState state) {
    if (std::exchange(m_gestureState, state) != state) m_zoomDistance.reset();
}

void WorldCameraInputControlModule::OnDragBegan(Drag& gesture, const Drag::DragInfo& drag) {
    if (m_gestureState != InputGestureState::Free) return;
    if (m_camera->CameraComponent().GetEngine().GetWidgetEvents().IsOverWidget(gesture.TouchIndex().value_or(0))) return;
    // Anchors where the finger landed, not where it is by now. If no point is found, the state
    // stays Free and the moves that follow are ignored.
    const auto anchor = TryAnchorTouchPointInWorld(drag.startPosition);
    if (!anchor) return;
    m_worldAnchor1 = *anchor;
    SetGestureState(InputGestureState::Dragging);
}

void WorldCameraInputControlModule::OnDragMoved(Drag&, const Drag::DragInfo& drag) {
    if (m_gestureState != InputGestureState::Dragging) return;
    // Compares the point now under the finger with the anchor, on the level plane through the
    // anchor. If the anchor is at x = 2 and the finger is now over x = 3, the focus moves by -1 in
    // x, which brings the anchor back under the finger. Measuring from the fixed anchor keeps
    // errors from adding up over many moves.
    if (const auto under = TryAnchorTouchPointOnXZPlane(drag.CurrentPosition(), m_worldAnchor1)) {
        MoveCameraWithDelta((*under - m_worldAnchor1) * glm::vec3(1, 0, 1));
    }
}

void WorldCameraInputControlModule::OnDragEnded(Drag&, const Drag::DragInfo&) {
    if (m_gestureState == InputGestureState::Dragging) SetGestureState(InputGestureState::Free);
}

void WorldCameraInputControlModule::OnPinchBegan(Pinch&, const Pinch::PinchInfo& pinch) {
    // A drag doesn't stop a pinch from beginning: the pinch takes over its state and replaces its
    // anchor.
    if (m_gestureState == InputGestureState::Pinching) return;
    const auto anchor = TryAnchorTouchPointInWorld(pinch.position);
    if (!anchor) return;
    m_worldAnchor1 = *anchor;
    m_pinchOriginalDistance = m_camera->CurrentDistance;
    SetGestureState(InputGestureState::Pinching);
}

void WorldCameraInputControlModule::OnPinchMoved(Pinch&, const Pinch::PinchInfo& pinch) {
    if (m_gestureState != InputGestureState::Pinching || !TryAnchorTouchPointOnXZPlane(pinch.position, m_worldAnchor1)) return;
    // The scale counts from the beginning of the pinch, hence the stored distance: from 30, a
    // scale of 2 gives 15 and a scale of 0.5 gives 60, before the limits apply. A scale of 0 keeps
    // the original distance instead of dividing by zero.
    const float wanted = pinch.scale == 0 ? m_pinchOriginalDistance : m_pinchOriginalDistance / pinch.scale;
    m_camera->CurrentDistance = std::max(m_currentMinimumViewDistance, std::min(wanted, MaximumViewDistance()));
    // The zero delta pans nothing; the call applies the bounds and places the camera at its new
    // distance.
    MoveCameraWithDelta(glm::vec3(0));
}

void WorldCameraInputControlModule::OnPinchEnded(Pinch&, const Pinch::PinchInfo&) {
    if (m_gestureState == InputGestureState::Pinching) SetGestureState(InputGestureState::Free);
}

void WorldCameraInputControlModule::MoveCameraWithDelta(const glm::vec3& delta) {
    WorldCamera& camera = *m_camera;
    // The old values must be saved before the focus changes, and the speeds calculated last, since
    // they come from the difference between the two. The focus moves against the delta, as the
    // board has to follow the finger.
    camera.SetPreviousValuesFromCurrent();
    camera.CurrentFocusPosition -= delta;
    if (m_bounds) {
        camera.CurrentFocusPosition =
            m_bounds->EnforceBoundsWithTimeDelta(camera.CurrentFocusPosition, WorldCameraUtils::k_heldBoundaryPenetrationDamping, true);
    }
    camera.UpdateCurrentTimestamp();
    camera.PlaceAroundFocus();
    camera.CalculateVelocitiesFromPreviousToCurrentPositions();
}

std::optional<glm::vec3> WorldCameraInputControlModule::TryAnchorTouchPointInWorld(glm::vec2 screenPoint) const {
    const engine::Camera& lens = m_camera->CameraComponent();
    if (const auto hit = lens.GetEngine().GetColliders().Cast(lens.ScreenRay(screenPoint))) return hit->point;
    return TryAnchorTouchPointOnXZPlane(screenPoint, glm::vec3(0));
}

std::optional<glm::vec3> WorldCameraInputControlModule::TryAnchorTouchPointOnXZPlane(glm::vec2 screenPoint,
                                                                                     const glm::vec3& planePoint) const {
    return m_camera->CameraComponent().ScreenRay(screenPoint).HitPlane(planePoint, {0, 1, 0});
}

void WorldCameraInputControlModule::TryInitializeCurrentFocusPositionAndDistanceWithRaycast() {
    const engine::Camera& lens = m_camera->CameraComponent();
    const auto centre = TryAnchorTouchPointInWorld(lens.ViewportInPixels().Centre());
    if (!centre) return;
    m_camera->CurrentFocusPosition = *centre;
    // The distance is scaled to the screen's shape: at half the reference aspect, 40 units become
    // 20.
    m_camera->CurrentDistance = glm::distance(m_camera->ActualPosition(), *centre) * lens.Aspect() / WorldCameraUtils::k_referenceAspect;
}

void WorldCameraInputControlModule::AnchorFocusPositionToXZPlane() {
    WorldCamera& camera = *m_camera;
    const engine::Ray sight{camera.ActualPosition(), camera.CameraTransform().Forward()};
    // A camera that doesn't look at the ground gets the world's origin as its focus.
    const glm::vec3 ground = sight.HitPlane(glm::vec3(0), {0, 1, 0}).value_or(glm::vec3(0));
    // The stretch is measured from the old focus, so the focus may be replaced only after this.
    camera.CurrentDistance += WorldCamera::RemoveStaticOffsetFromDistance(glm::distance(camera.CurrentFocusPosition, ground));
    camera.CurrentFocusPosition = ground;
}

}  // namespace world
