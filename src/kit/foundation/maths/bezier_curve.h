#pragma once

#include <glm/vec3.hpp>
#include <vector>

#include "engine/scene/component.h"

namespace foundation {

// A cubic curve in space from A to D, with a table of points at equal distances along it: texts and movements that follow
// the table keep their pace.
class BezierCurve : public engine::Component {
public:
    glm::vec3 PointA{0}, PointB{0}, PointC{0}, PointD{0};

    glm::vec3 GetLineCoordinatesAtPosition(float t) const;
    // The direction of travel; zero where the curve stands still.
    glm::vec3 GetLineNormalAtPosition(float t) const;

    // Makes the curve straight.
    void ResetCurve();

    // Fills the table anew; to be called after each change of the points.
    void BakeCurvePoints();
    float BakedCurveLength() const { return m_bakedCurveLength; }
    // The point and the direction at a share of the length; below 0 and above 1 it goes straight on beyond the ends. Fills the table when
    // that has not been done.
    glm::vec3 GetBakedBalancedApproximateCoordinates(float t);
    glm::vec3 GetBakedApproximateLineNormal(float t);

    void Describe(engine::Fields& f) override;

private:
    int m_bakingAccuracy = 100;  // pieces of the table
    std::vector<glm::vec3> m_bakedPoints;
    float m_bakedCurveLength = 0;
};

// How a flight between two points bends. The control points are given for a flight straight up.
struct CubeBezierCurveData {
    glm::vec3 controlPoint1{0};
    glm::vec3 controlPoint2{0};
    float controlPointScaling = 1;  // the length that the control points are given for
    bool shouldScaleToInGameLength = false;

    struct ControlPoints {
        glm::vec3 first, second;
    };
    ControlPoints CalculateControlPoints(const glm::vec3& startPoint, const glm::vec3& endPoint, bool flipHorizontally) const;

    void Describe(engine::Fields& f);
};

}  // namespace foundation
