#pragma once

#include <glm/vec3.hpp>
#include <optional>

#include "engine/base/ref.h"
#include "kit/foundation/maths/easing_function.h"

namespace engine {
class Fields;
class SceneObject;
}  // namespace engine

namespace world {

struct WorldCameraPosition;

using EaseCurve = foundation::EasingFunction::Ease;

// What a flight's RateParameter is: progress per second, seconds, or units of the world per second.
enum class TweenRateMode { Rate, Duration, Speed };

// A flight of the camera. What is absent stays as the last flight left it.
struct TweenSpecification {
    engine::Ref<engine::SceneObject> Transform;  // a focus that moves; it is tracked also after the arrival
    std::optional<glm::vec3> FocusPosition;
    std::optional<float> Distance;
    std::optional<float> Yaw;
    std::optional<float> Pitch;                              // below 0 looks down
    EaseCurve CameraEasingFunction = EaseCurve::EaseInQuad;  // of distance, yaw and pitch
    EaseCurve FocusEasingFunction = EaseCurve::EaseInQuad;
    TweenRateMode RateMode = TweenRateMode::Rate;
    float RateParameter = 0;

    void Set(const WorldCameraPosition& view);
    void Set(const glm::vec3& focus, float distance, float pitch, float yaw);
    void Set(const glm::vec3& focus, float pitch, float yaw);
    void Set(const glm::vec3& focus, float pitch, float yaw, float rateParameter, TweenRateMode rateMode);
    void Clear() { *this = {}; }

    void Describe(engine::Fields& f);
};

// A view of the world as data.
struct CameraData {
    glm::vec3 FocusPosition{0};
    std::optional<float> Distance;
    std::optional<float> Pitch;
    std::optional<float> Yaw;
    std::optional<float> Speed;

    // Writes this view into a flight as its target.
    void Populate(TweenSpecification& spec) const;

    void Describe(engine::Fields& f);
};

enum class TweenTemplateEnum { PlayerFocus, BoardCornerFocus };

struct WorldCameraUtils {
    // The shape of screen that distances are made for. A distance of the camera times this twice is a length in the world.
    static constexpr float k_referenceAspect = 1.777419f;
    static constexpr float k_zoomInOutNotches = 4;
    static constexpr float k_zoomInOutTime = 0.25f;
    // The share of a speed, or of an overshoot, that is left after a second.
    static constexpr float k_freeVelocityDampening = 0.1f;
    static constexpr float k_heldVelocityDampening = 0.01f;
    static constexpr float k_freeBoundaryPenetrationDamping = 0.1f;
    // How many seconds of that damping each move counts for, while a finger holds the camera.
    static constexpr float k_heldBoundaryPenetrationDamping = 0.1f;
    static constexpr float k_zeroVelocityThreshold = 0.001f;
    static constexpr float k_sqrZeroVelocityThreshold = k_zeroVelocityThreshold * k_zeroVelocityThreshold;
    static constexpr const char* k_followCameraContestantName = "FollowCamera";

    // The instance of a template. All its users share it: what one of them doesn't set stays as the last one left it.
    static TweenSpecification& GetInstanceOfTemplateTweenSpecification(TweenTemplateEnum tweenTemplate);
};

}  // namespace world
