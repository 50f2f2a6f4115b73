#pragma once

#include <glm/vec3.hpp>
#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/ref.h"

namespace engine {
class Camera;
class Fields;
class SceneObject;
}  // namespace engine

namespace world {

// Where the camera is put, in its stored angles.
struct WorldCameraPosition {
    glm::vec3 FocusPosition{0};
    float Distance = 0;
    float Pitch = 0;
    float Yaw = 0;

    void Describe(engine::Fields& f);
};

// Values that the camera takes on when a module begins to drive it; what is absent stays.
struct WorldCameraSettings {
    std::optional<float> ViewDistance;
    std::optional<glm::vec3> FocusPosition;
    std::optional<glm::vec3> FocusOffset;  // part of the data, but ignored by the camera
    std::optional<float> Yaw;
    std::optional<float> Pitch;
    std::optional<float> PitchOffset;
    std::optional<float> YawOffset;

    void Describe(engine::Fields& f);
};

// The board's camera circles a focus at a distance, a yaw and a pitch. Each of these has a current value, a previous one and a target.
// They are plain members, for the module that has won the camera (`world_camera_service.h`). In each frame it changes the current values,
// by the player's finger or on the way from the previous ones to the targets:
//
//     camera.SetCurrentFocusAsLerpFromPreviousToTarget(share);
//     camera.SetCurrentOffsetAsLerpFromPreviousToTarget(share);
//     camera.PlaceAroundFocus();  // only now the engine's camera moves
//
// All angles are degrees. Those that are kept here are *stored* angles. The engine's, which are called *calibrated*, differ from them by an
// offset and a sign: in the world a stored pitch of -70 looks 70 degrees down.
class WorldCamera {
public:
    WorldCamera(engine::Camera& camera, float distance, float yawOffset, float pitchOffset, bool yawInvert, bool pitchInvert);

    // The current values: what is seen now. A position is where the camera itself is; it follows from the focus.
    glm::vec3 CurrentFocusPosition{0}, CurrentPosition{0};
    float CurrentDistance = 0, CurrentYaw = 0, CurrentPitch = 0;
    engine::DateTime CurrentTimestamp;

    // The previous values: where a move began, or what the last frame has shown.
    glm::vec3 PreviousFocusPosition{0}, PreviousPosition{0};
    float PreviousDistance = 0, PreviousYaw = 0, PreviousPitch = 0;
    engine::DateTime PreviousTimestamp;

    // The target values: where the move leads.
    glm::vec3 TargetFocusPosition{0}, TargetPosition{0};
    float TargetDistance = 0, TargetYaw = 0, TargetPitch = 0;
    engine::Ref<engine::SceneObject> FocusTransform;  // a focus that moves; none for one that stays

    // To jump: puts the camera there at once, and at rest.
    void SetCameraPosition(const WorldCameraPosition& position);
    // Takes on what the settings have, and leaves the rest.
    void SetCurrentValuesFromSettings(const WorldCameraSettings& settings);

    // To move: a step from the previous values to the targets, of which 1 is all. Angles take the shorter way.
    void SetPreviousValuesFromCurrent();
    void CacheFocusTransformPosition();  // has the target follow FocusTransform
    void SetCurrentFocusAsLerpFromPreviousToTarget(float t);
    void SetCurrentOffsetAsLerpFromPreviousToTarget(float t);
    // Works out the position from the focus, and puts the engine's camera there.
    void PlaceAroundFocus();

    // To glide on when the finger has left. Speeds are per second, measured by the device's clock, which no rule of the game depends on.
    glm::vec3 CurrentVelocity{0}, CurrentFocusVelocity{0};
    void UpdateCurrentTimestamp();
    void CalculateVelocitiesFromPreviousToCurrentPositions();
    void ApplyCurrentVelocitiesToCurrentPositions(float deltaTime);
    // `rate` is the share that is left after a second.
    void ApplyDampingToCurrentVelocities(float rate, float deltaTime);
    void ZeroCurrentVelocity() { CurrentVelocity = CurrentFocusVelocity = glm::vec3(0); }

    // The engine's camera, and what the values above become when it was moved by something else, such as a clip.
    engine::Camera& CameraComponent() const;
    engine::SceneObject& CameraTransform() const;
    glm::vec3 ActualPosition() const;
    void SetCurrentValuesFromCameraComponent(float distance);
    void SetRotationFromCurrent();
    // The two halves of PlaceAroundFocus.
    void SetCurrentPositionFromFocusOffset();
    void SetCameraComponentFromCurrentValues();

    float YawOffset, PitchOffset;
    const float YawMultiplier, PitchMultiplier;  // 1 or -1
    float GetCalibratedYaw(float yaw) const;
    float GetCalibratedPitch(float pitch) const;
    float DecalibrateYaw(float yaw) const;
    float DecalibratePitch(float pitch) const;

    // Where the camera would stand with such values. These two change nothing, whatever the name says; the second goes by the target
    // angles.
    glm::vec3 SetCurrentPositionFromFocusOffset(const glm::vec3& focus, float distance, float pitch, float yaw) const;
    glm::vec3 GetTargetPositionFromFocusPosition(const glm::vec3& focus, float distance) const;
    void SetTargetPositionFromFocusOffset();

    // A distance of the camera is no length in the world: it is one on the reference screen. These convert the one to the other.
    static float CalculateDistanceStaticOffset(float distance);
    static float RemoveStaticOffsetFromDistance(float length);
    static float ConvertDistanceForAspect(float currentAspect, float referenceAspect, float value);
    // The way from the focus to the camera, for calibrated angles; the second is as long as the screen's shape asks for.
    static glm::vec3 CalculateStaticOffset(float distance, float pitch, float yaw);
    glm::vec3 CalculateOffset(float distance, float pitch, float yaw) const;
    // Works out distance, yaw and pitch from an offset. The focus of the result isn't set.
    static WorldCameraPosition CalculateDistanceYawAndPitch(const glm::vec3& offset);

    std::string DebugReport() const;

private:
    // The way from the focus to the camera, for stored angles.
    glm::vec3 OffsetFor(float distance, float pitch, float yaw) const;

    engine::Ref<engine::Camera> m_camera;
};

}  // namespace world
