/*
 * Fills, describes and hands out camera flights. Views from code enter through the Set overloads
 * and views from data through CameraData::Populate; both overwrite just what they carry, so the
 * rest of a specification survives from its earlier use. That matters for the shared templates,
 * which live until the program ends.
 */
#include "game/world/camera/tween_specification.h"

#include "engine/data/fields.h"
#include "engine/scene/scene_object.h"
#include "game/world/camera/world_camera.h"
#include "kit/foundation/json_converters.h"

namespace world {

void TweenSpecification::Set(const WorldCameraPosition& view) { Set(view.FocusPosition, view.Distance, view.Pitch, view.Yaw); }

// Leaves Distance as it was, which in a shared template can be the value of an earlier flight.
void TweenSpecification::Set(const glm::vec3& focus, float pitch, float yaw) {
    FocusPosition = focus;
    Pitch = pitch;
    Yaw = yaw;
}

void TweenSpecification::Set(const glm::vec3& focus, float distance, float pitch, float yaw) {
    Set(focus, pitch, yaw);
    Distance = distance;
}

void TweenSpecification::Set(const glm::vec3& focus, float pitch, float yaw, float rateParameter, TweenRateMode rateMode) {
    Set(focus, pitch, yaw);
    RateParameter = rateParameter;
    RateMode = rateMode;
}

void TweenSpecification::Describe(engine::Fields& f) {
    f("Transform", Transform)("FocusPosition", FocusPosition)("Distance", Distance)("Yaw", Yaw)("Pitch", Pitch);
    f("CameraEasingFunction", CameraEasingFunction)("FocusEasingFunction", FocusEasingFunction);
    f("RateMode", RateMode)("RateParameter", RateParameter);
}

void CameraData::Populate(TweenSpecification& spec) const {
    spec.FocusPosition = FocusPosition;
    if (Distance) spec.Distance = Distance;
    if (Pitch) spec.Pitch = Pitch;
    if (Yaw) spec.Yaw = Yaw;
    // Without a speed the flight keeps its own rate. With one, mode and parameter change together,
    // since the number means units per second only in Speed mode.
    if (!Speed) return;
    spec.RateMode = TweenRateMode::Speed;
    spec.RateParameter = *Speed;
}

void CameraData::Describe(engine::Fields& f) {
    constexpr auto whenPresent = engine::FieldStyle::OmitDefault;
    f("FocusPosition", FocusPosition, foundation::Vector3Converter())("Distance", Distance, whenPresent)("Pitch", Pitch, whenPresent)(
        "Yaw", Yaw, whenPresent);
    f("Speed", Speed, whenPresent);
}

TweenSpecification& WorldCameraUtils::GetInstanceOfTemplateTweenSpecification(TweenTemplateEnum tweenTemplate) {
    const auto flight = [](std::optional<float> distance, float speed) {
        return TweenSpecification{.Distance = distance,
                                  .CameraEasingFunction = EaseCurve::EaseInOutCubic,
                                  .FocusEasingFunction = EaseCurve::EaseInOutCubic,
                                  .RateMode = TweenRateMode::Speed,
                                  .RateParameter = speed};
    };
    // The order must match TweenTemplateEnum, whose value is the index here; a value beyond the
    // array makes at() throw.
    static std::array s_templateTweenSpecifications{flight(0.001f, 1), flight(std::nullopt, 2)};
    return s_templateTweenSpecifications.at(static_cast<std::size_t>(tweenTemplate));
}

}  // namespace world
