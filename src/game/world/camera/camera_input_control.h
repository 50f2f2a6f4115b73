#pragma once

#include "game/world/camera/camera_control_modules.h"
#include "kit/presentation/input/gestures.h"

namespace presentation {
class GameInputManager;
}

namespace world {

class WorldCameraBounds;

enum class InputGestureState { Free, Dragging, Pinching };

// Lets the player look around: one finger pans, two zoom, and a pan that is let go glides on. Beyond its bounds the camera resists, and
// springs back.
class WorldCameraInputControlModule : public WorldCameraControlModule {
public:
    // A module without settings begins with what the camera sees in the middle of the screen. The nearest zoom is that of the bounds as
    // they are now.
    WorldCameraInputControlModule(engine::Maybe<const WorldCameraSettings> settings, engine::Maybe<const WorldCameraBounds> cameraBounds,
                                  presentation::GameInputManager& inputManager);

    InputGestureState GestureState() const { return m_gestureState; }
    float MinimumViewDistance() const;
    float MaximumViewDistance() const;

    // Zooms smoothly by so many of the four steps between nearest and farthest, until a gesture begins.
    void ZoomNotch(float change);

    void OnActivated(WorldCamera& camera) override;
    void OnDeactivated() override;
    void Update(float deltaTime) override;

private:
    using Drag = presentation::DragGesture;
    using Pinch = presentation::PinchGesture;

    void SetGestureState(InputGestureState state);
    void OnDragBegan(Drag& gesture, const Drag::DragInfo& drag);
    void OnDragMoved(Drag& gesture, const Drag::DragInfo& drag);
    void OnDragEnded(Drag& gesture, const Drag::DragInfo& drag);
    void OnPinchBegan(Pinch& gesture, const Pinch::PinchInfo& pinch);
    void OnPinchMoved(Pinch& gesture, const Pinch::PinchInfo& pinch);
    void OnPinchEnded(Pinch& gesture, const Pinch::PinchInfo& pinch);

    // The point that lies under a pixel: on a collider, or else on the ground; the second function takes the level plane at a height.
    std::optional<glm::vec3> TryAnchorTouchPointInWorld(glm::vec2 screenPoint) const;
    std::optional<glm::vec3> TryAnchorTouchPointOnXZPlane(glm::vec2 screenPoint, const glm::vec3& planePoint) const;
    void TryInitializeCurrentFocusPositionAndDistanceWithRaycast();
    // Moves the focus to the point of the ground that the camera looks at. The camera itself stays.
    void AnchorFocusPositionToXZPlane();
    void MoveCameraWithDelta(const glm::vec3& delta);
    void GlideFreely(float deltaTime);

    const engine::Maybe<const WorldCameraSettings> m_settings;
    const engine::Maybe<const WorldCameraBounds> m_bounds;
    Pinch& m_pinchGesture;
    Drag& m_dragGesture;
    const float m_currentMinimumViewDistance;
    InputGestureState m_gestureState = InputGestureState::Free;
    glm::vec3 m_worldAnchor1{0};  // the point of the world that lay under the fingers when the gesture began
    float m_pinchOriginalDistance = 0;
    std::optional<int> m_touch;  // the finger that lay on the board in the last frame without a gesture
    std::optional<float> m_zoomDistance;
    float m_zoomVelocity = 0;
};

}  // namespace world
