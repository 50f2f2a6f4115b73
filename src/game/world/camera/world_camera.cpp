/*
 * Keeps a view as focus, distance, yaw and pitch, and turns it into the position and rotation of
 * the engine's camera. The current values change by a jump, by interpolation from previous to
 * target values, or by velocity; the engine's object follows when
 * SetCameraComponentFromCurrentValues runs, directly or through PlaceAroundFocus. Stored angles
 * are calibrated on the way out and converted back when the engine's rotation is read.
 * Interpolation and the measuring of velocities both start from the previous values, so those have
 * to be saved first.
 */
#include "game/world/camera/world_camera.h"

#include <fmt/core.h>

#include "engine/app/device_clock.h"
#include "engine/app/engine.h"
#include "engine/base/rotation.h"
#include "engine/data/fields.h"
#include "engine/draw/camera.h"
#include "engine/scene/scene_object.h"
#include "game/world/camera/tween_specification.h"
#include "kit/foundation/json_converters.h"
#include "kit/foundation/maths/math_extensions.h"

namespace world {

namespace {

// About 3.159, so a distance of 10 is some 31.6 units of the world.
constexpr float k_lengthPerDistance = WorldCameraUtils::k_referenceAspect * WorldCameraUtils::k_referenceAspect;

// -30 becomes 330 and 725 becomes 5. A tiny negative angle can round to exactly 360, so both ends
// of the range can occur.
float Wrap360(float degrees) { return glm::clamp(degrees - 360 * std::floor(degrees / 360), 0.f, 360.f); }

// From 350 to 10 the difference wraps to 20, so half the way gives 360 and the whole way 370. The
// result isn't wrapped here; the calibrating methods do that later.
float TurnTheShorterWay(float from, float to, float share) {
    return from + foundation::MathExtensions::ConvertToSignedAngleDegrees(Wrap360(to - from)) * share;
}

// Half a turn of yaw and the negated pitch reverse the direction of view, because the camera looks
// from here back to its focus.
glm::vec3 AwayFromFocus(float pitch, float yaw) { return engine::RotationFromDegrees({-pitch, yaw + 180, 0}) * glm::vec3(0, 0, 1); }

std::string PointText(const glm::vec3& point) { return fmt::format("({:.2f}, {:.2f}, {:.2f})", point.x, point.y, point.z); }

}  // namespace

void WorldCameraPosition::Describe(engine::Fields& f) {
    constexpr auto unlessZero = engine::FieldStyle::OmitDefault;
    f("f", FocusPosition, foundation::Vector3Converter())("d", Distance, unlessZero)("p", Pitch, unlessZero)("y", Yaw, unlessZero);
}

void WorldCameraSettings::Describe(engine::Fields& f) {
    f("ViewDistance", ViewDistance)("FocusPosition", FocusPosition)("FocusOffset", FocusOffset);
    f("Yaw", Yaw)("Pitch", Pitch)("PitchOffset", PitchOffset)("YawOffset", YawOffset);
}

WorldCamera::WorldCamera(engine::Camera& camera, float distance, float yawOffset, float pitchOffset, bool yawInvert, bool pitchInvert)
    : YawOffset(yawOffset),
      PitchOffset(pitchOffset),
      YawMultiplier(yawInvert ? -1 : 1),
      PitchMultiplier(pitchInvert ? -1 : 1),
      m_camera(camera) {
    // Relies on the offsets and multipliers initialised above. Previous and target values stay at
    // zero until something sets them.
    SetCurrentValuesFromCameraComponent(distance);
}

engine::Camera& WorldCamera::CameraComponent() const { return *m_camera; }

engine::SceneObject& WorldCamera::CameraTransform() const { return m_camera->Object(); }

glm::vec3 WorldCamera::ActualPosition() const { return CameraTransform().Position(); }

void WorldCamera::SetCurrentValuesFromCameraComponent(float distance) {
    CurrentPosition = ActualPosition();
    CurrentDistance = distance;
    // The angles must be read before the focus is worked out, because the offset below depends on
    // them.
    SetRotationFromCurrent();
    CurrentFocusPosition = CurrentPosition - OffsetFor(distance, CurrentPitch, CurrentYaw);
}

void WorldCamera::SetRotationFromCurrent() {
    const glm::vec3 angles = CameraTransform().Euler();
    CurrentYaw = DecalibrateYaw(angles.y);
    CurrentPitch = DecalibratePitch(angles.x);
}

void WorldCamera::SetCameraComponentFromCurrentValues() {
    CameraTransform().SetPosition(CurrentPosition);
    // With a focus right before the camera, the difference of both positions has few exact digits, and the picture would tremble.
    // The offset, from which the position was worked out, has them all.
    const glm::vec3 offset = OffsetFor(CurrentDistance, CurrentPitch, CurrentYaw);
    // The sum matches when the position was worked out from the focus. After gliding, where each
    // point has a velocity of its own, it may not, and the difference has to serve.
    const glm::vec3 towardsFocus = CurrentFocusPosition + offset == CurrentPosition ? -offset : CurrentFocusPosition - CurrentPosition;
    const glm::vec3 forward = foundation::Vector3Utils::Normalised(towardsFocus);
    // A distance of 0 gives no direction, and the camera keeps its rotation. A view whose focus is
    // the camera's own place therefore needs a small distance above 0 to be turned.
    if (forward != glm::vec3(0)) CameraTransform().LookAlong(forward);
}

void WorldCamera::PlaceAroundFocus() {
    SetCurrentPositionFromFocusOffset();
    SetCameraComponentFromCurrentValues();
}

void WorldCamera::SetCameraPosition(const WorldCameraPosition& position) {
    CurrentFocusPosition = TargetFocusPosition = position.FocusPosition;
    CurrentDistance = TargetDistance = position.Distance;
    CurrentPitch = TargetPitch = position.Pitch;
    CurrentYaw = TargetYaw = position.Yaw;
    // Otherwise the next CacheFocusTransformPosition would move the target back to the tracked
    // object.
    FocusTransform = nullptr;
    ZeroCurrentVelocity();
    UpdateCurrentTimestamp();
    SetPreviousValuesFromCurrent();
    PlaceAroundFocus();
}

void WorldCamera::SetCurrentValuesFromSettings(const WorldCameraSettings& settings) {
    CurrentDistance = settings.ViewDistance.value_or(CurrentDistance);
    CurrentFocusPosition = settings.FocusPosition.value_or(CurrentFocusPosition);
    // The offsets come first, because the angles below are calibrated ones and are stored relative
    // to them: with a yaw offset of 30 and no inversion, a yaw of 90 is stored as 60.
    PitchOffset = settings.PitchOffset.value_or(PitchOffset);
    YawOffset = settings.YawOffset.value_or(YawOffset);
    if (settings.Yaw) CurrentYaw = DecalibrateYaw(*settings.Yaw);
    if (settings.Pitch) CurrentPitch = DecalibratePitch(*settings.Pitch);
    PlaceAroundFocus();
}

float WorldCamera::GetCalibratedYaw(float yaw) const { return Wrap360(YawOffset + YawMultiplier * yaw); }

float WorldCamera::GetCalibratedPitch(float pitch) const { return Wrap360(PitchOffset + PitchMultiplier * pitch); }

// Undoes GetCalibratedYaw, as a multiplier of 1 or -1 is its own inverse. With offset 30 and
// multiplier -1, a stored 50 becomes 340, and 340 comes back as 50.
float WorldCamera::DecalibrateYaw(float yaw) const { return Wrap360((yaw - YawOffset) * YawMultiplier); }

float WorldCamera::DecalibratePitch(float pitch) const { return Wrap360((pitch - PitchOffset) * PitchMultiplier); }

glm::vec3 WorldCamera::OffsetFor(float distance, float pitch, float yaw) const {
    return CalculateStaticOffset(distance, GetCalibratedPitch(pitch), GetCalibratedYaw(yaw));
}

glm::vec3 WorldCamera::SetCurrentPositionFromFocusOffset(const glm::vec3& focus, float distance, float pitch, float yaw) const {
    return focus + OffsetFor(distance, pitch, yaw);
}

glm::vec3 WorldCamera::GetTargetPositionFromFocusPosition(const glm::vec3& focus, float distance) const {
    return focus + OffsetFor(distance, TargetPitch, TargetYaw);
}

void WorldCamera::SetCurrentPositionFromFocusOffset() {
    CurrentPosition = CurrentFocusPosition + OffsetFor(CurrentDistance, CurrentPitch, CurrentYaw);
}

void WorldCamera::SetTargetPositionFromFocusOffset() {
    TargetPosition = GetTargetPositionFromFocusPosition(TargetFocusPosition, TargetDistance);
}

glm::vec3 WorldCamera::CalculateStaticOffset(float distance, float pitch, float yaw) {
    return AwayFromFocus(pitch, yaw) * CalculateDistanceStaticOffset(distance);
}

glm::vec3 WorldCamera::CalculateOffset(float distance, float pitch, float yaw) const {
    return AwayFromFocus(pitch, yaw) * ConvertDistanceForAspect(m_camera->Aspect(), WorldCameraUtils::k_referenceAspect, distance);
}

float WorldCamera::CalculateDistanceStaticOffset(float distance) { return distance * k_lengthPerDistance; }

float WorldCamera::RemoveStaticOffsetFromDistance(float length) { return length / k_lengthPerDistance; }

// At half the reference aspect a value of 10 becomes 20, so a narrower screen gets a longer
// offset.
float WorldCamera::ConvertDistanceForAspect(float currentAspect, float referenceAspect, float value) {
    return referenceAspect / currentAspect * value;
}

WorldCameraPosition WorldCamera::CalculateDistanceYawAndPitch(const glm::vec3& offset) {
    const float distance = glm::length(offset);
    if (distance <= 0) return {};
    return {
        .Distance = distance, .Pitch = glm::degrees(std::atan2(offset.y, offset.x)), .Yaw = glm::degrees(std::atan2(offset.z, offset.x))};
}

void WorldCamera::SetPreviousValuesFromCurrent() {
    PreviousDistance = CurrentDistance;
    PreviousYaw = CurrentYaw;
    PreviousPitch = CurrentPitch;
    PreviousPosition = CurrentPosition;
    PreviousFocusPosition = CurrentFocusPosition;
    // The time is saved with the places, so that a later velocity divides the way by the span in
    // which it was made.
    PreviousTimestamp = CurrentTimestamp;
}

void WorldCamera::SetCurrentFocusAsLerpFromPreviousToTarget(float t) {
    CurrentFocusPosition = glm::mix(PreviousFocusPosition, TargetFocusPosition, glm::clamp(t, 0.f, 1.f));
}

// Starts from the previous values, not the current ones, so a share gives the same view however
// many frames came before: from distance 2 to 6, a share of 0.25 gives 3.
void WorldCamera::SetCurrentOffsetAsLerpFromPreviousToTarget(float t) {
    const float share = glm::clamp(t, 0.f, 1.f);
    CurrentDistance = glm::mix(PreviousDistance, TargetDistance, share);
    CurrentYaw = TurnTheShorterWay(PreviousYaw, TargetYaw, share);
    CurrentPitch = TurnTheShorterWay(PreviousPitch, TargetPitch, share);
}

void WorldCamera::CacheFocusTransformPosition() {
    if (FocusTransform) TargetFocusPosition = FocusTransform->Position();
}

void WorldCamera::UpdateCurrentTimestamp() { CurrentTimestamp = m_camera->GetEngine().Clock().UtcNow(); }

void WorldCamera::CalculateVelocitiesFromPreviousToCurrentPositions() {
    const auto seconds = static_cast<float>((CurrentTimestamp - PreviousTimestamp).TotalSeconds());
    // The device's clock can stand still between two calls or be set back; dividing by such a span
    // would give infinite or reversed speeds.
    if (seconds <= 0) return ZeroCurrentVelocity();
    CurrentVelocity = (CurrentPosition - PreviousPosition) / seconds;
    CurrentFocusVelocity = (CurrentFocusPosition - PreviousFocusPosition) / seconds;
}

// Changes the numbers alone; SetCameraComponentFromCurrentValues has to follow before the move is
// seen.
void WorldCamera::ApplyCurrentVelocitiesToCurrentPositions(float deltaTime) {
    CurrentPosition += CurrentVelocity * deltaTime;
    CurrentFocusPosition += CurrentFocusVelocity * deltaTime;
}

void WorldCamera::ApplyDampingToCurrentVelocities(float rate, float deltaTime) {
    // The power makes the fading independent of the frame rate: at a rate of 0.1, two steps of
    // half a second leave 0.316 each, together 0.1.
    const float left = glm::clamp(std::pow(rate, deltaTime), 0.f, 1.f);
    CurrentVelocity *= left;
    CurrentFocusVelocity *= left;
    const auto hasFaded = [](const glm::vec3& velocity) {
        return glm::dot(velocity, velocity) < WorldCameraUtils::k_sqrZeroVelocityThreshold;
    };
    // Both have to be slow before either is stopped, so position and focus come to rest together.
    if (hasFaded(CurrentVelocity) && hasFaded(CurrentFocusVelocity)) ZeroCurrentVelocity();
}

std::string WorldCamera::DebugReport() const {
    std::string report;
    const auto add = [&](const char* name, const auto& previous, const auto& current, const auto& target) {
        report += fmt::format("{}: {} -> {} => {}\n", name, previous, current, target);
    };
    add("Position", PointText(PreviousPosition), PointText(CurrentPosition), PointText(TargetPosition));
    add("Focus", PointText(PreviousFocusPosition), PointText(CurrentFocusPosition), PointText(TargetFocusPosition));
    report += fmt::format("Vector: P->T {} P->C {} C->T {}\n", PointText(TargetPosition - PreviousPosition),
                          PointText(CurrentPosition - PreviousPosition), PointText(TargetPosition - CurrentPosition));
    add("Distance", PreviousDistance, CurrentDistance, TargetDistance);
    add("Yaw", PreviousYaw, CurrentYaw, TargetYaw);
    add("Pitch", PreviousPitch, CurrentPitch, TargetPitch);
    report += fmt::format("Velocity: C {}   F {}\n", PointText(CurrentVelocity), PointText(CurrentFocusVelocity));
    return report + fmt::format("Timestamp: P {}   C {}\n", PreviousTimestamp.ToText(), CurrentTimestamp.ToText());
}

}  // namespace world
