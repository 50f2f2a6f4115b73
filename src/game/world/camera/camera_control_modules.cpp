#include "game/world/camera/camera_control_modules.h"

#include <fmt/core.h>

#include "engine/scene/scene_object.h"
#include "game/world/camera/camera_settings.h"
#include "game/world/camera/world_player_provider.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/scene/transform_utils.h"

namespace world {

namespace {

float AdvancedProgress(float progress, float rate, float deltaTime) { return rate < 0 ? 1 : std::min(progress + rate * deltaTime, 1.f); }

// The view from `position`, with a focus that lies `reach` before the camera.
WorldCameraPosition ViewFrom(const WorldCamera& camera, const glm::vec3& position, float reach, float pitch, float yaw) {
    const float distance = WorldCamera::RemoveStaticOffsetFromDistance(reach);
    const glm::vec3 offset = camera.SetCurrentPositionFromFocusOffset(glm::vec3(0), distance, pitch, yaw);
    return {.FocusPosition = position - offset, .Distance = distance, .Pitch = pitch, .Yaw = yaw};
}

}  // namespace

void WorldCameraFollowControlModule::OnActivated(WorldCamera& camera) {
    m_camera = camera;
    camera.ZeroCurrentVelocity();
    camera.SetRotationFromCurrent();
    camera.SetPreviousValuesFromCurrent();
    camera.TargetDistance = k_distanceEpsilon;
    SetTargets();
    m_angleChangeSpeed = m_cameraSettings.CameraAngleStartingSpeed;
}

void WorldCameraFollowControlModule::OnDeactivated() {
    if (m_camera) m_camera->FocusTransform = nullptr;
    m_camera = nullptr;
}

void WorldCameraFollowControlModule::SetTargets() {
    const WorldCameraPosition view = m_cameraSettings.GetCameraTransformSettings(m_playerProvider.CameraFocusPosition());
    m_camera->TargetFocusPosition = view.FocusPosition;
    m_camera->TargetYaw = m_camera->DecalibrateYaw(view.Yaw);
    m_camera->TargetPitch = m_camera->DecalibratePitch(-view.Pitch);
    m_camera->SetTargetPositionFromFocusOffset();
}

void WorldCameraFollowControlModule::Update(float deltaTime) {
    SetTargets();
    m_angleChangeSpeed =
        std::min(m_cameraSettings.FollowAngleFinalSpeed, m_angleChangeSpeed + m_cameraSettings.CameraAngleSpeedIncrement * deltaTime);
    m_camera->SetCurrentFocusAsLerpFromPreviousToTarget(m_cameraSettings.FollowPositionSpeed * deltaTime);
    m_camera->SetCurrentOffsetAsLerpFromPreviousToTarget(m_angleChangeSpeed * deltaTime);
    m_camera->PlaceAroundFocus();
    m_camera->SetPreviousValuesFromCurrent();
}

void WorldCameraTweenControlModule::SetTween(const TweenSpecification& spec) {
    m_tweenSpec = spec;
    if (Active()) StartTween();
}

void WorldCameraTweenControlModule::SetTweenRoundFocus(const WorldCamera& camera, const TweenSpecification& flight) {
    BeginWithFocusAt(camera, glm::distance(camera.ActualPosition(), flight.FocusPosition.value()));
    SetTween(flight);
}

void WorldCameraTweenControlModule::SetTweenRoundBoard(const WorldCamera& camera, const WorldCameraPosition& end,
                                                       TweenSpecification flight) {
    // The flight begins with a focus that is as far from the camera as the board's middle.
    BeginWithFocusAt(camera, glm::length(camera.ActualPosition()));
    flight.Set(ViewFrom(camera, end.FocusPosition, glm::length(end.FocusPosition), end.Pitch, end.Yaw));
    SetTween(flight);
}

void WorldCameraTweenControlModule::BeginWithFocusAt(const WorldCamera& camera, float reach) {
    const WorldCameraPosition start = ViewFrom(camera, camera.ActualPosition(), reach, camera.CurrentPitch, camera.CurrentYaw);
    SetCameraSettings({.ViewDistance = start.Distance, .FocusPosition = start.FocusPosition});
}

void WorldCameraTweenControlModule::SetCameraSettings(const WorldCameraSettings& settings) {
    m_settings = settings;
    if (Active()) m_camera->SetCurrentValuesFromSettings(settings);
}

void WorldCameraTweenControlModule::SetRate(TweenRateMode mode, float value) {
    switch (mode) {
        case TweenRateMode::Rate: m_rate = value; break;
        case TweenRateMode::Duration: m_rate = CalculateRateForDuration(value); break;
        case TweenRateMode::Speed: m_rate = CalculateRateForAverageSpeed(value); break;
    }
}

float WorldCameraTweenControlModule::CalculateRateForAverageSpeed(float speed) const {
    if (speed > 0) return CalculateRateForDuration(glm::distance(m_camera->TargetPosition, m_camera->PreviousPosition) / speed);
    foundation::LogUtils::WarningLog(fmt::format("Invalid speed {}. Speed must be positive and non-zero", speed));
    return k_atOnce;
}

void WorldCameraTweenControlModule::Skip() {
    if (!Active()) return;
    m_progress = 1;
    Update(0);
}

void WorldCameraTweenControlModule::OnActivated(WorldCamera& camera) {
    m_camera = camera;
    if (m_settings) camera.SetCurrentValuesFromSettings(*m_settings);
    camera.ZeroCurrentVelocity();
    StartTween();
}

void WorldCameraTweenControlModule::OnDeactivated() {
    m_camera = nullptr;
    m_progress = 0;
    m_completed = false;
}

void WorldCameraTweenControlModule::StartTween() {
    if (!m_tweenSpec) return;
    const TweenSpecification& spec = *m_tweenSpec;
    WorldCamera& camera = *m_camera;
    if (spec.Transform) {
        camera.FocusTransform = spec.Transform;
        m_endless = true;
    } else if (spec.FocusPosition) {
        camera.TargetFocusPosition = *spec.FocusPosition;
        m_endless = false;
    }
    camera.TargetDistance = spec.Distance.value_or(camera.TargetDistance);
    camera.TargetYaw = spec.Yaw.value_or(camera.TargetYaw);
    camera.TargetPitch = spec.Pitch.value_or(camera.TargetPitch);
    camera.SetTargetPositionFromFocusOffset();
    camera.CacheFocusTransformPosition();
    camera.SetPreviousValuesFromCurrent();
    SetRate(spec.RateMode, spec.RateParameter);

    m_progress = 0;
    m_tweening = true;
    m_completed = false;
    TweenStartedEvent.Raise();
}

void WorldCameraTweenControlModule::Update(float deltaTime) {
    if (!m_tweening) return;
    m_progress = AdvancedProgress(m_progress, m_rate, deltaTime);
    WorldCamera& camera = *m_camera;
    camera.CacheFocusTransformPosition();
    camera.SetTargetPositionFromFocusOffset();
    camera.SetCurrentFocusAsLerpFromPreviousToTarget(foundation::EasingFunction::Evaluate(m_tweenSpec->FocusEasingFunction, m_progress));
    camera.SetCurrentOffsetAsLerpFromPreviousToTarget(foundation::EasingFunction::Evaluate(m_tweenSpec->CameraEasingFunction, m_progress));
    camera.PlaceAroundFocus();

    if (m_completed || m_progress < 1) return;
    m_completed = true;
    m_tweening = m_endless;
    TweenEndedEvent.Raise();
}

void WorldCameraPassiveControlModule::Update(float deltaTime) {
    if (!DampingEnabled()) return m_camera->ZeroCurrentVelocity();
    m_camera->ApplyCurrentVelocitiesToCurrentPositions(deltaTime);
    m_camera->ApplyDampingToCurrentVelocities(Damping, deltaTime);
    m_camera->PlaceAroundFocus();
}

void WorldCameraTweenDirectionControlModule::OnActivated(WorldCamera& camera) {
    m_camera = camera;
    m_completed = false;
    m_startingForward = camera.CameraTransform().Forward();
    camera.ZeroCurrentVelocity();
}

void WorldCameraTweenDirectionControlModule::OnDeactivated() {
    m_camera->SetRotationFromCurrent();
    m_camera = nullptr;
    m_completed = false;
}

void WorldCameraTweenDirectionControlModule::Update(float deltaTime) {
    m_progress = AdvancedProgress(m_progress, m_speed, deltaTime);
    const float share = glm::clamp(foundation::EasingFunction::Evaluate(m_focusTweeningFunction, m_progress), 0.f, 1.f);
    m_camera->CameraTransform().LookAlong(glm::mix(m_startingForward, m_targetForward, share));
    m_completed = m_progress >= 1;
}

WorldCameraParentNodeControlModule::WorldCameraParentNodeControlModule(engine::SceneObject& attachmentNode)
    : m_attachmentNode(attachmentNode) {}

void WorldCameraParentNodeControlModule::OnActivated(WorldCamera& camera) {
    m_camera = camera;
    camera.ZeroCurrentVelocity();
    camera.CameraTransform().SetParent(m_attachmentNode.Get());
    foundation::TransformUtils::ResetTransform(camera.CameraTransform());
}

void WorldCameraParentNodeControlModule::OnDeactivated() {
    m_camera->SetRotationFromCurrent();
    m_camera->CameraTransform().SetParent(nullptr);
    m_camera = nullptr;
}

}  // namespace world
