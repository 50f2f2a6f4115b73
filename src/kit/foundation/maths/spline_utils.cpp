/*
 * Turns way points into a dense list of points by laying one cubic curve over each stretch. The
 * builders differ in how they choose the control points; AddStretch then samples the curve and
 * appends the result to the path. Each pass of a builder's loop hands a direction on to the next,
 * so the stretches must be worked through in order. Fewer than two way points add nothing.
 */
#include "kit/foundation/maths/spline_utils.h"

#include "engine/base/log.h"
#include "kit/foundation/maths/math_extensions.h"

namespace foundation {

namespace {

template <class Vector>
Vector PointAt(const Vector& start, const Vector& end, const Vector& cp1, const Vector& cp2, float t) {
    const float rest = 1 - t;
    return rest * rest * rest * start + 3 * rest * rest * t * cp1 + 3 * rest * t * t * cp2 + t * t * t * end;
}

void AddStretch(SplineUtils::Path& path, const glm::vec3& start, const glm::vec3& end, const glm::vec3& cp1, const glm::vec3& cp2,
                int steps) {
    // Begins at 1 because the start is the end of the stretch before, so joints are not doubled;
    // the last step has `t` = 1 and lands on the end.
    for (int i = 1; i <= steps; ++i) {
        path.push_back(BezierCurves::GetPointOnCurve(start, end, cp1, cp2, static_cast<float>(i) / static_cast<float>(steps)));
    }
}

}  // namespace

glm::vec3 BezierCurves::GetPointOnCurve(const glm::vec3& start, const glm::vec3& end, const glm::vec3& cp1, const glm::vec3& cp2, float t) {
    return PointAt(start, end, cp1, cp2, glm::clamp(t, 0.f, 1.f));
}

glm::vec2 BezierCurves::GetPointOnCurve(glm::vec2 start, glm::vec2 end, glm::vec2 cp1, glm::vec2 cp2, float t) {
    return PointAt(start, end, cp1, cp2, t);
}

SplineUtils::Path SplineUtils::BuildPathC1Continuity(std::span<const glm::vec3> wayPoints, const glm::vec3& startDirection, int splineSteps,
                                                     float joiningCPOffset) {
    Path path;
    glm::vec3 direction = startDirection;
    for (std::size_t i = 1; i < wayPoints.size(); ++i) {
        const glm::vec3 &from = wayPoints[i - 1], &to = wayPoints[i];
        AddStretch(path, from, to, from + direction * glm::distance(from, to) * joiningCPOffset, to, splineSteps);
        direction = Vector3Utils::NormalisedDirection(from, to);
    }
    return path;
}

SplineUtils::Path SplineUtils::BuildPathC2Continuity(std::span<const glm::vec3> wayPoints, int splineSteps, float joiningCPOffset) {
    Path path;
    // No tangent yet, so the first stretch's first control point falls on its start.
    glm::vec3 tangent(0);
    for (std::size_t i = 1; i < wayPoints.size(); ++i) {
        const glm::vec3 &from = wayPoints[i - 1], &to = wayPoints[i];
        const float offset = glm::distance(from, to) * joiningCPOffset;
        const glm::vec3 cp1 = from + tangent * offset;
        glm::vec3 cp2 = to;
        if (i + 1 < wayPoints.size()) {
            // Adding two unit vectors makes the longer stretch count no more than the shorter:
            // east followed by north gives north-east. Exactly opposite directions cancel out to
            // zero, which leaves the control point on the way point.
            tangent = Vector3Utils::Normalised(Vector3Utils::NormalisedDirection(from, to) +
                                               Vector3Utils::NormalisedDirection(to, wayPoints[i + 1]));
            // The same tangent serves the next pass for its first control point, so both curves
            // run along one line through the way point.
            cp2 -= tangent * offset;
        }
        AddStretch(path, from, to, cp1, cp2, splineSteps);
    }
    return path;
}

void SplineUtils::CombinePathC1Continuity(int curveIndex, std::span<const glm::vec3> wayPoints, glm::vec3 startingDirection,
                                          int splineSteps, float joiningCPOffset, Path& path) {
    // For the first curve the index read at the end of the loop is `splineSteps` - 3, which would
    // be negative with fewer steps.
    if (splineSteps < 3) throw engine::Error("A path made piece by piece needs three steps a stretch");
    for (std::size_t i = 1; i < wayPoints.size(); ++i, ++curveIndex) {
        const glm::vec3 &from = wayPoints[i - 1], &to = wayPoints[i];
        const glm::vec3 cp1 = curveIndex == 0 ? from : from + startingDirection * glm::distance(from, to) * joiningCPOffset;
        // Cuts the path back to where this curve begins. With five steps, the second curve keeps 4
        // points and ends with 9, and the third keeps all 9.
        path.resize(static_cast<std::size_t>(std::max(0, curveIndex * splineSteps - 1)));
        AddStretch(path, from, to, cp1, to, splineSteps);
        // Takes the incoming direction from a point shortly before the end: with five steps, index
        // 2 of 0 to 4 after the first curve, and index 7 of 0 to 8 after the second.
        startingDirection = Vector3Utils::NormalisedDirection(path[static_cast<std::size_t>(splineSteps * (curveIndex + 1) - 3)], to);
    }
}

}  // namespace foundation
