/*
 * Holds the tunable values of the world camera and works out views and flight speeds from them. A
 * player's position is projected onto a circle round the board, and the progress along that circle
 * picks a place and a look point on two paths. FlightToPlayer joins the steps: it takes that view,
 * finds where the camera would end up, and sets the speed by the distance to there. The framing
 * settings instead choose a fixed view by the corner that the player has left or stands on. The
 * Describe methods pair names with the fields.
 */
#include "game/world/camera/camera_settings.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/scene_object.h"
#include "game/world/camera/camera_control_modules.h"
#include "game/world/camera/world_camera_bounds.h"
#include "kit/foundation/maths/math_extensions.h"

namespace world {

namespace {

// Nothing below uses these four objects; they are there for the effect of being constructed with
// their types.
const engine::Registered<WorldCameraSettingsSO> s_worldCameraSettingsSO;
const engine::Registered<BuildingFocusCameraTweenSettings> s_buildingFocusCameraTweenSettings;
const engine::Registered<CameraSettingsMono> s_cameraSettingsMono;
const engine::Registered<WorldCameraTool> s_worldCameraTool;

constexpr float k_circleLength = 360;
constexpr glm::vec3 k_circleForward{0.70710677f, 0, -0.70710671f};  // from the board's middle towards Go

// The yaw of a direction, from 0 to 360 degrees: 0 along z, growing towards x.
float YawOf(const glm::vec3& direction) {
    // atan2 gives -180 to 180 degrees, so the negative half is moved up by a full turn: a
    // direction along -x gives -90 and becomes 270.
    const float yaw = glm::degrees(std::atan2(direction.x, direction.z));
    return yaw < 0 ? yaw + k_circleLength : yaw;
}

}  // namespace

void WorldCameraSettingsSO::Describe(engine::Fields& f) { f("CameraSettings", CameraSettings); }

TweenSpecification& CameraSpeedSettings::ApplyTweenRateSettingsBasedOnDistance(TweenSpecification& spec, const glm::vec3& currentPosition,
                                                                               const glm::vec3& targetPosition) const {
    // The distance is left squared, so both distance settings are in squared units, and
    // m_distanceBounds is the width of the range, not its end. With a boundary of 100 and bounds
    // of 300, a way of 10 units gets the minimum speed and one of 20 units the maximum. The given
    // specification is changed in place and returned.
    const glm::vec3 way = targetPosition - currentPosition;
    spec.RateMode = TweenRateMode::Speed;
    spec.RateParameter =
        foundation::MathExtensions::ReMap(glm::dot(way, way), m_minimumDistanceBoundary, m_minimumDistanceBoundary + m_distanceBounds,
                                          m_minimumFocusSpeed, m_maximumFocusSpeed);
    return spec;
}

void CameraSpeedSettings::Describe(engine::Fields& f) {
    f("MinimumFocusSpeed", m_minimumFocusSpeed)("MaximumFocusSpeed", m_maximumFocusSpeed);
    f("DistanceBounds", m_distanceBounds)("MinimumDistanceBoundary", m_minimumDistanceBoundary);
}

void CityIntroCameraSettings::ApplyTweenRateSettings(TweenSpecification& spec) const {
    // What the number means depends on the mode, so the two are set together.
    spec.RateParameter = m_rateParameter;
    spec.RateMode = m_rateMode;
}

void CityIntroCameraSettings::Describe(engine::Fields& f) { f("RateParameter", m_rateParameter)("RateMode", m_rateMode); }

// Takes the first two corners as the ends of a diameter, so at least two must be set: 20 units
// apart, they give a radius of 10.
float FollowCameraSettings::Radius() const { return glm::distance(m_boardCorners[0]->Position(), m_boardCorners[1]->Position()) / 2; }

FollowCameraSettings::PlaceOnCircle FollowCameraSettings::GetPlayerPositionOnBoardAsCircle(const glm::vec3& playerPosition) const {
    const glm::vec2 nearest = foundation::MathExtensions::NearestPointOnCircle({playerPosition.x, playerPosition.z},
                                                                               {m_boardCenter.x, m_boardCenter.z}, Radius());
    const glm::vec3 position{nearest.x, 0, nearest.y};
    const glm::vec3 direction = position - m_boardCenter;
    // Without a horizontal part the direction has no yaw, so the progress is set to 0.
    if (direction.x == 0 && direction.z == 0) return {position, 0};
    // Progress is the share of a full turn from k_circleForward, whose yaw is 135 degrees. A
    // direction along -z has yaw 180 and gives 0.125; one along x has yaw 90 and gives -0.125,
    // which the added 1 and fract turn into 0.875. The result stays from 0 up to but not including
    // 1.
    return {position, glm::fract((YawOf(direction) - YawOf(k_circleForward)) / k_circleLength + 1)};
}

WorldCameraPosition FollowCameraSettings::GetCameraTransformSettings(const glm::vec3& playerPosition) const {
    const float progress = GetPlayerPositionOnBoardAsCircle(playerPosition).normalisedCircleProgress;
    const glm::vec3 place = CameraPositionPath.At(progress + CameraPositionPathOffset);
    const glm::vec3 look = foundation::Vector3Utils::NormalisedDirection(place, CameraLookPath.At(progress + CameraLookPathOffset));
    // The focus is the camera's own place, hence the tiny distance. Rounding can push the height
    // of a unit vector just past 1, where asin gives no number, so it is clamped first. A look.y
    // of -0.5 gives a pitch of -30.
    return {.FocusPosition = place,
            .Distance = WorldCameraFollowControlModule::k_distanceEpsilon,
            .Pitch = glm::degrees(std::asin(glm::clamp(look.y, -1.f, 1.f))),
            .Yaw = YawOf(look)};
}

void FollowCameraSettings::Describe(engine::Fields& f) {
    f("FollowPositionSpeed", FollowPositionSpeed)("FollowAngleFinalSpeed", FollowAngleFinalSpeed);
    f("CameraAngleStartingSpeed", CameraAngleStartingSpeed)("CameraAngleSpeedIncrement", CameraAngleSpeedIncrement);
    f("CameraPositionPath", CameraPositionPath)("CameraLookPath", CameraLookPath);
    f("CameraPositionPathOffset", CameraPositionPathOffset)("CameraLookPathOffset", CameraLookPathOffset);
    f("BoardCenter", m_boardCenter)("BoardCorners", m_boardCorners);
}

void FramingCameraSettings::CornerSettings::Describe(engine::Fields& f) {
    f("Node", Node)("Yaw", Yaw)("Pitch", Pitch)("Distance", Distance);
}

WorldCameraPosition FramingCameraSettings::GetSettingsForCamera(const glm::vec3& playerPosition, const glm::vec3& playerForward) const {
    float best = std::numeric_limits<float>::max();
    std::size_t chosen = 0;
    for (std::size_t corner = 0; corner < m_corners.size(); ++corner) {
        const glm::vec3 way = (m_corners[corner]->Position() - playerPosition) * glm::vec3(1, 0, 1);
        const float square = glm::dot(way, way);
        // Skips a corner that lies ahead, unless the player practically stands on it;
        // m_distanceEpsilon is compared with a squared distance. Between corners at x = 0 and x =
        // 10, a player at 7 who faces 10 gets the corner at 0, although the other is nearer. Of
        // two equally near corners the first wins, and if all are skipped, corner 0 stays chosen.
        if (square >= best || (square > m_distanceEpsilon && glm::dot(way, playerForward) > 0)) continue;
        best = square;
        chosen = corner;
    }
    // The index comes from m_corners, so the views must be listed in the same order and be at
    // least as many.
    const CornerSettings& view = m_cornerViewNodes[chosen];
    return {.FocusPosition = view.Node->Position(), .Distance = view.Distance, .Pitch = view.Pitch, .Yaw = view.Yaw};
}

void FramingCameraSettings::Describe(engine::Fields& f) {
    f("DistanceEpsilon", m_distanceEpsilon)("CornerViewNodes", m_cornerViewNodes)("Corners", m_corners);
}

TweenSpecification& CameraSettingsMono::FlightToPlayer(const WorldCamera& camera, const glm::vec3& playerPosition) const {
    TweenSpecification& spec = WorldCameraUtils::GetInstanceOfTemplateTweenSpecification(TweenTemplateEnum::PlayerFocus);
    const WorldCameraPosition view = FollowCameraSettings.GetCameraTransformSettings(playerPosition);
    spec.Set(view);
    // The view gives a focus, a distance and angles, but the speed needs the point where the
    // camera itself will end, so that is worked out first.
    const glm::vec3 end = camera.SetCurrentPositionFromFocusOffset(view.FocusPosition, view.Distance, view.Pitch, view.Yaw);
    return CameraSpeedSettings.ApplyTweenRateSettingsBasedOnDistance(spec, camera.ActualPosition(), end);
}

void CameraSettingsMono::Describe(engine::Fields& f) {
    f("CameraInputSettings", CameraInputSettings);
    f("MenuOrientationBoundaries", MenuOrientationBoundaries)("PlayerOrientationBoundaries", PlayerOrientationBoundaries);
    f("DefaultBuildingTransitionSettings", DefaultBuildingTransitionSettings);
    f("CameraSpeedSettings", CameraSpeedSettings)("CityIntroCameraSettings", CityIntroCameraSettings);
    f("FollowCameraSettings", FollowCameraSettings)("FramingCameraSettings", FramingCameraSettings);
}

}  // namespace world
