#pragma once

#include <glm/vec3.hpp>
#include <memory>
#include <optional>
#include <vector>

#include "kit/foundation/maths/easing_function.h"

namespace engine {
class Random;
}

namespace presentation {

// What of an icon a tween changes.
enum class EngineTransformTweenIds { Scale, Rotation, Position };

struct TweenTiming {
    float duration = 0;  // in seconds, without the delay
    float delay = 0;
    foundation::EasingFunction::Ease ease = foundation::EasingFunction::Ease::EaseInQuad;
};

// A movement of a flying icon. Whoever asks for a stream gives examples; each icon flies with copies of its own.
class Vector3Tween {
public:
    virtual ~Vector3Tween() = default;

    // A copy for one icon. What is left to chance is drawn anew for each.
    virtual std::unique_ptr<Vector3Tween> Clone(engine::Random& random) const = 0;

    EngineTransformTweenIds Id() const { return m_id; }
    // The length in seconds, with the delay.
    float Duration() const { return m_timing.delay + m_timing.duration; }

    // The value after so many seconds, for an icon that is at that position of the world; none before the delay is over.
    std::optional<glm::vec3> At(float seconds, const glm::vec3& position) const;

protected:
    explicit Vector3Tween(const TweenTiming& timing, EngineTransformTweenIds id = EngineTransformTweenIds::Position)
        : m_timing(timing), m_id(id) {}

    // The value on the way, where `way` is 0 at the start and 1 at the end; some easings go beyond.
    virtual glm::vec3 ValueAt(float way, const glm::vec3& position) const = 0;

    TweenTiming m_timing;

private:
    EngineTransformTweenIds m_id;
};

using Vector3Tweens = std::vector<std::shared_ptr<const Vector3Tween>>;

// Goes evenly from one value to another: a turn, a change of size.
class EngineVector3Tween : public Vector3Tween {
public:
    // A rotation is given in degrees.
    EngineVector3Tween(const glm::vec3& start, const glm::vec3& end, const TweenTiming& timing, EngineTransformTweenIds id)
        : Vector3Tween(timing, id), m_start(start), m_end(end) {}

    std::unique_ptr<Vector3Tween> Clone(engine::Random&) const override { return std::make_unique<EngineVector3Tween>(*this); }

protected:
    glm::vec3 ValueAt(float way, const glm::vec3& position) const override;

    glm::vec3 m_start;
    glm::vec3 m_end;
};

// Goes to a random point beside the start, no further than the distance to the left, right, top or bottom.
class RandomSpreadTween : public EngineVector3Tween {
public:
    RandomSpreadTween(const glm::vec3& start, float distance, const TweenTiming& timing)
        : EngineVector3Tween(start, start, timing, EngineTransformTweenIds::Position), m_distance(distance) {}

    std::unique_ptr<Vector3Tween> Clone(engine::Random& random) const override;

private:
    float m_distance;
};

// Goes along a curve. The control points are given from its start and from its end.
class BezierVector3Tween : public Vector3Tween {
public:
    BezierVector3Tween(const glm::vec3& start, const glm::vec3& end, const glm::vec3& controlPoint1, const glm::vec3& controlPoint2,
                       const TweenTiming& timing)
        : Vector3Tween(timing), m_start(start), m_end(end), m_controlPoint1(start + controlPoint1), m_controlPoint2(end + controlPoint2) {}

    std::unique_ptr<Vector3Tween> Clone(engine::Random&) const override { return std::make_unique<BezierVector3Tween>(*this); }

protected:
    glm::vec3 ValueAt(float way, const glm::vec3&) const override { return PointFrom(m_start, way); }
    glm::vec3 PointFrom(const glm::vec3& start, float way) const;

    glm::vec3 m_start;
    glm::vec3 m_end;

private:
    glm::vec3 m_controlPoint1;
    glm::vec3 m_controlPoint2;
};

// Goes along a curve that starts somewhere round the start, elsewhere for each copy, so that the icons leave as a small cloud.
class RandomStartBezierTweenBuilder : public BezierVector3Tween {
public:
    RandomStartBezierTweenBuilder(const glm::vec3& start, float spawnRadius, const glm::vec3& end, const glm::vec3& controlPoint1,
                                  const glm::vec3& controlPoint2, const TweenTiming& timing)
        : BezierVector3Tween(start, end, controlPoint1, controlPoint2, timing),
          m_spawnRadius(spawnRadius),
          m_offset1(controlPoint1),
          m_offset2(controlPoint2) {}

    std::unique_ptr<Vector3Tween> Clone(engine::Random& random) const override;

private:
    float m_spawnRadius;
    glm::vec3 m_offset1;
    glm::vec3 m_offset2;
};

// Starts wherever the tweens before it have brought the icon: after a RandomSpreadTween, from its own point of the spread.
class MoneyBezierTween : public BezierVector3Tween {
public:
    using BezierVector3Tween::BezierVector3Tween;

    std::unique_ptr<Vector3Tween> Clone(engine::Random&) const override { return std::make_unique<MoneyBezierTween>(*this); }

protected:
    glm::vec3 ValueAt(float way, const glm::vec3& position) const override { return PointFrom(position, way); }
};

}  // namespace presentation
