#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <span>
#include <vector>

namespace foundation {

// A cubic curve from start to end, drawn towards two control points on its way.
class BezierCurves {
public:
    // A point on the curve: the start for a `t` below 0, the end for one above 1.
    static glm::vec3 GetPointOnCurve(const glm::vec3& start, const glm::vec3& end, const glm::vec3& cp1, const glm::vec3& cp2, float t);
    // A point on a flat curve, which goes on beyond both ends.
    static glm::vec2 GetPointOnCurve(glm::vec2 start, glm::vec2 end, glm::vec2 cp1, glm::vec2 cp2, float t);
};

// Rounds a path of way points for travellers who follow it point by point. Each stretch between two way points becomes
// so many steps; the first way point is not among them, the others are. The offset places the control points, as a
// share of the stretch's length from their way points.
class SplineUtils {
public:
    // How smoothly a traveller passes its way points: C0 are straight lines.
    enum class Continuity { C2, C1, C0 };

    using Path = std::vector<glm::vec3>;

    // Rounds the path so that it leaves each way point in the direction in which it came, the first one in the direction given.
    static Path BuildPathC1Continuity(std::span<const glm::vec3> wayPoints, const glm::vec3& startDirection, int splineSteps,
                                      float joiningCPOffset);
    // Rounds the path so that it passes each way point halfway between the directions of the stretches before and behind it.
    static Path BuildPathC2Continuity(std::span<const glm::vec3> wayPoints, int splineSteps, float joiningCPOffset);

    // Goes on with a path that is made piece by piece: the traveller has passed so many curves and stands at the first way
    // point. It leaves each later one in the direction in which the path came in, and takes at least three steps a stretch.
    // The second curve's first step takes the place of the first one's last.
    static void CombinePathC1Continuity(int curveIndex, std::span<const glm::vec3> wayPoints, glm::vec3 startingDirection, int splineSteps,
                                        float joiningCPOffset, Path& path);
};

}  // namespace foundation
