#include "engine/base/curve.h"

#include <algorithm>

namespace engine {

Curve::Curve(std::vector<Key> keys) : m_keys(std::move(keys)) {}

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
    const float slope = endTime == startTime ? 0 : (endValue - startValue) / (endTime - startTime);
    return Curve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

float Curve::Evaluate(float time) const {
    if (m_keys.empty()) return 0;
    const auto after = std::upper_bound(m_keys.begin(), m_keys.end(), time, [](float at, const Key& key) { return at < key.time; });
    if (after == m_keys.begin()) return m_keys.front().value;
    if (after == m_keys.end()) return m_keys.back().value;
    const Key& from = *(after - 1);
    const Key& to = *after;
    const float length = to.time - from.time;
    const float t = (time - from.time) / length;
    const float t2 = t * t;
    const float t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * from.outTangent * length + (3 * t2 - 2 * t3) * to.value +
           (t3 - t2) * to.inTangent * length;
}

}  // namespace engine
