/*
 * Computes points and directions on a cubic curve, either straight from its four points or from a
 * baked table that is spaced evenly by length. BakeCurvePoints samples the curve, measures the
 * samples and places the table's points between them; the baked getters read that table and fill
 * it first when it is empty. Changed points reach the baked getters only after another bake.
 * CubeBezierCurveData separately turns, scales and mirrors two control points to suit a given
 * flight.
 */
#include "kit/foundation/maths/bezier_curve.h"

#include <glm/gtx/rotate_vector.hpp>

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"

namespace foundation {

static const engine::Registered<BezierCurve> s_curve;

namespace {

// The curve's direction at a place is that from the point this far before it to the point this far behind it, in shares of the
// curve.
constexpr float k_normalReach = 0.05f;

glm::vec3 Direction(const glm::vec3& way) {
    const float length = glm::length(way);
    return length > 1e-5f ? way / length : glm::vec3(0);
}

}  // namespace

void BezierCurve::Describe(engine::Fields& f) {
    f("PointA", PointA)("PointB", PointB)("PointC", PointC)("PointD", PointD)("BakingAccuracy", m_bakingAccuracy);
}

glm::vec3 BezierCurve::GetLineCoordinatesAtPosition(float t) const {
    // Mixes neighbouring points by the same share until one is left. `t` is not clamped, so the
    // curve goes on beyond its ends, which GetLineNormalAtPosition uses near 0 and 1.
    const glm::vec3 ab = glm::mix(PointA, PointB, t);
    const glm::vec3 bc = glm::mix(PointB, PointC, t);
    const glm::vec3 cd = glm::mix(PointC, PointD, t);
    return glm::mix(glm::mix(ab, bc, t), glm::mix(bc, cd, t), t);
}

glm::vec3 BezierCurve::GetLineNormalAtPosition(float t) const {
    return Direction(GetLineCoordinatesAtPosition(t + k_normalReach) - GetLineCoordinatesAtPosition(t - k_normalReach));
}

void BezierCurve::ResetCurve() {
    // With B on A and C on D, every mix lies on the line from A to D, though even steps of `t` are
    // still not even in length.
    PointB = PointA;
    PointC = PointD;
}

void BezierCurve::BakeCurvePoints() {
    // At least one piece gives the table at least two points, which the getters need to find a
    // direction at either end.
    const int count = std::max(m_bakingAccuracy, 1);
    std::vector<glm::vec3> samples;
    std::vector<float> lengths;  // from the start to each sample
    for (int i = 0; i <= count; ++i) {
        samples.push_back(GetLineCoordinatesAtPosition(static_cast<float>(i) / static_cast<float>(count)));
        lengths.push_back(i == 0 ? 0 : lengths.back() + glm::distance(samples[samples.size() - 2], samples.back()));
    }
    m_bakedCurveLength = lengths.back();

    m_bakedPoints.clear();
    // The wanted lengths rise with `i`, so `next` only moves forward and one pass is enough. With
    // sample lengths 0, 2 and 10, the middle point is wanted at 5: `next` goes to 2 and the share
    // is (5 - 2) / 8 = 0.375.
    std::size_t next = 1;
    for (int i = 0; i < count; ++i) {
        const float length = m_bakedCurveLength * static_cast<float>(i) / static_cast<float>(count);
        while (next + 1 < lengths.size() && lengths[next] < length) ++next;
        const float step = lengths[next] - lengths[next - 1];
        // Samples that coincide make a step of no length, which must not be divided by.
        const float share = step > 0 ? (length - lengths[next - 1]) / step : 0;
        m_bakedPoints.push_back(glm::mix(samples[next - 1], samples[next], share));
    }
    m_bakedPoints.push_back(PointD);
}

glm::vec3 BezierCurve::GetBakedBalancedApproximateCoordinates(float t) {
    if (m_bakedPoints.empty()) BakeCurvePoints();
    const std::size_t last = m_bakedPoints.size() - 1;
    if (t <= 0) return m_bakedPoints[0] + Direction(m_bakedPoints[1] - m_bakedPoints[0]) * (m_bakedCurveLength * t);
    if (t >= 1) return m_bakedPoints[last] + Direction(m_bakedPoints[last] - m_bakedPoints[last - 1]) * (m_bakedCurveLength * (t - 1));
    const float place = static_cast<float>(last) * t;
    // With 100 pieces, `t` = 0.254 gives place 25.4, so points 25 and 26 are mixed by 0.4. The cap
    // keeps `before + 1` inside the table if the product rounds up to `last`.
    const auto before = std::min(static_cast<std::size_t>(place), last - 1);
    return glm::mix(m_bakedPoints[before], m_bakedPoints[before + 1], place - static_cast<float>(before));
}

glm::vec3 BezierCurve::GetBakedApproximateLineNormal(float t) {
    return Direction(GetBakedBalancedApproximateCoordinates(t + k_normalReach) - GetBakedBalancedApproximateCoordinates(t - k_normalReach));
}

void CubeBezierCurveData::Describe(engine::Fields& f) {
    f("ControlPoint1", controlPoint1)("ControlPoint2", controlPoint2)("ControlPointScaling", controlPointScaling);
    f("ShouldScaleToInGameLength", shouldScaleToInGameLength);
}

CubeBezierCurveData::ControlPoints CubeBezierCurveData::CalculateControlPoints(const glm::vec3& startPoint, const glm::vec3& endPoint,
                                                                               bool flipHorizontally) const {
    const glm::vec2 way = endPoint - startPoint;
    const float length = glm::length(way);
    const float scale = shouldScaleToInGameLength && controlPointScaling != 0 ? length / controlPointScaling : 1;
    // The control points are given for a flight straight up, and turned from there into the direction of this one.
    const float angle = length > 1e-5f ? std::atan2(-way.x, way.y) : 0;
    const auto place = [&](glm::vec3 point) {
        // Mirrored before the turn, so the bend changes sides across the flight's own line and not
        // across the world's vertical axis.
        if (flipHorizontally) point.x = -point.x;
        return startPoint + glm::rotateZ(point * scale, angle);
    };
    return {place(controlPoint1), place(controlPoint2)};
}

}  // namespace foundation
