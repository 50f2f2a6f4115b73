/*
 * Works out where an icon is at a given time. At turns seconds into an eased share of the way, and
 * each kind of tween turns that share into a value.
 */
#include "kit/presentation/currency_stream/tweens.h"

#include <algorithm>

#include "engine/base/random.h"
#include "kit/foundation/maths/math_extensions.h"

namespace presentation {

std::optional<glm::vec3> Vector3Tween::At(float seconds, const glm::vec3& position) const {
    const float passed = seconds - m_timing.delay;
    if (passed < 0) return {};
    // With a delay of 0.5 and a duration of 2, second 1.5 gives 0.5. A duration of 0 takes the
    // other branch, so nothing is divided by zero.
    const float share = seconds < Duration() ? passed / m_timing.duration : 1;  // exactly 1 at the end, without a rounding error
    return ValueAt(foundation::EasingFunction::Evaluate(m_timing.ease, share), position);
}

// An easing that overshoots is cut off here, whereas the curves below follow it beyond their ends.
glm::vec3 EngineVector3Tween::ValueAt(float way, const glm::vec3&) const { return m_start + (m_end - m_start) * std::clamp(way, 0.f, 1.f); }

std::unique_ptr<Vector3Tween> RandomSpreadTween::Clone(engine::Random& random) const {
    auto copy = std::make_unique<RandomSpreadTween>(*this);
    const float x = random.Float(-1, 1);
    const float y = random.Float(-1, 1);
    copy->m_end = m_start + glm::vec3(x, y, 0) * m_distance;
    return copy;
}

glm::vec3 BezierVector3Tween::PointFrom(const glm::vec3& start, float way) const {
    const float left = 1 - way;
    return left * left * left * start + 3 * left * left * way * m_controlPoint1 + 3 * left * way * way * m_controlPoint2 +
           way * way * way * m_end;
}

std::unique_ptr<Vector3Tween> RandomStartBezierTweenBuilder::Clone(engine::Random& random) const {
    const glm::vec2 point = foundation::Vector3Utils::GetRandomPointInCircle(m_start, m_spawnRadius, random);
    // The constructor adds the offsets to the start and end itself, so the first control point
    // moves along with the random start.
    return std::make_unique<BezierVector3Tween>(glm::vec3(point, m_start.z), m_end, m_offset1, m_offset2, m_timing);
}

}  // namespace presentation
