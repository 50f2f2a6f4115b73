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
    std::optional<glm::vec3> FocusOffset;  // the camera makes no use of it
    std::optional<float> Yaw;
    std::optional<float> Pitch;
    std::optional<float> PitchOffset;
    std::optional<float> YawOffset;

    void Describe(engine::Fields& f);
};

// The board's camera circles a focus at a distance, a yaw and a pitch. Modules change these values, on the way from the previous
// ones to the targets, and then have the engine's camera placed. Angles are degrees; the stored ones become the engine's by an
// offset and a sign, so that in the world a pitch of -70 looks 70 degrees down.
class WorldCamera {
public:
    WorldCamera(engine::Camera& camera, float distance, float yawOffset, float pitchOffset, bool yawInvert, bool pitchInvert);

    float YawOffset, PitchOffset;
    const float YawMultiplier, PitchMultiplier;

    float CurrentDistance = 0, CurrentYaw = 0, CurrentPitch = 0;
    glm::vec3 CurrentPosition{0}, CurrentFocusPosition{0};
    glm::vec3 CurrentVelocity{0}, CurrentFocusVelocity{0};  // per second
    engine::DateTime CurrentTimestamp;

    float PreviousDistance = 0, PreviousYaw = 0, PreviousPitch = 0;
    glm::vec3 PreviousPosition{0}, PreviousFocusPosition{0};
    engine::DateTime PreviousTimestamp;

    float TargetDistance = 0, TargetYaw = 0, TargetPitch = 0;
    glm::vec3 TargetPosition{0}, TargetFocusPosition{0};
    engine::Ref<engine::SceneObject> FocusTransform;  // a target that moves

    // Read and place the engine's camera.
    engine::Camera& CameraComponent() const;
    engine::SceneObject& CameraTransform() const;
    glm::vec3 ActualPosition() const;
    void SetCurrentValuesFromCameraComponent(float distance);
    void SetRotationFromCurrent();
    void SetCameraComponentFromCurrentValues();
    // Works out the position from the focus, and puts the engine's camera there.
    void PlaceAroundFocus();

    // Puts the camera there at once, and at rest.
    void SetCameraPosition(const WorldCameraPosition& position);
    void SetCurrentValuesFromSettings(const WorldCameraSettings& settings);

    float GetCalibratedYaw(float yaw) const;
    float GetCalibratedPitch(float pitch) const;
    float DecalibrateYaw(float yaw) const;
    float DecalibratePitch(float pitch) const;

    // Where the camera would stand with such values. Nothing is changed. The second goes by the target angles.
    glm::vec3 SetCurrentPositionFromFocusOffset(const glm::vec3& focus, float distance, float pitch, float yaw) const;
    glm::vec3 GetTargetPositionFromFocusPosition(const glm::vec3& focus, float distance) const;
    void SetCurrentPositionFromFocusOffset();
    void SetTargetPositionFromFocusOffset();

    // The way from the focus to the camera, for calibrated angles; the second is as long as the screen's shape asks for.
    static glm::vec3 CalculateStaticOffset(float distance, float pitch, float yaw);
    glm::vec3 CalculateOffset(float distance, float pitch, float yaw) const;
    // Convert between distances of the camera and lengths in the world.
    static float CalculateDistanceStaticOffset(float distance);
    static float RemoveStaticOffsetFromDistance(float length);
    static float ConvertDistanceForAspect(float currentAspect, float referenceAspect, float value);
    // Fills only distance and angles.
    static WorldCameraPosition CalculateDistanceYawAndPitch(const glm::vec3& offset);

    // Lead the camera from the previous values to the targets; angles take the shorter way.
    void SetPreviousValuesFromCurrent();
    void SetCurrentFocusAsLerpFromPreviousToTarget(float t);
    void SetCurrentOffsetAsLerpFromPreviousToTarget(float t);
    void CacheFocusTransformPosition();

    // The camera's inertia. Speeds are measured by the device's clock, which no rule of the game depends on.
    void UpdateCurrentTimestamp();
    void CalculateVelocitiesFromPreviousToCurrentPositions();
    void ApplyCurrentVelocitiesToCurrentPositions(float deltaTime);
    // `rate` is the share that is left after a second.
    void ApplyDampingToCurrentVelocities(float rate, float deltaTime);
    void ZeroCurrentVelocity() { CurrentVelocity = CurrentFocusVelocity = glm::vec3(0); }

    std::string DebugReport() const;

private:
    glm::vec3 OffsetFor(float distance, float pitch, float yaw) const;

    engine::Ref<engine::Camera> m_camera;
};

}  // namespace world
