#pragma once

#include "engine/base/curve.h"
#include "match3/core/basics/numbers.h"

namespace match3 {

// The way of a piece that flies across the board.
struct BezierCurveData {
    NumberVector2 startPoint{};
    NumberVector2 controlPoint1{};
    NumberVector2 controlPoint2{};
    NumberVector2 endPoint{};
};

class EntityMovementUtils {
public:
    struct ControlPoints {
        NumberVector2 first{};
        NumberVector2 second{};
    };

    // Control points on the thirds of the line, moved by offsets in multiples of its length; these do not turn with the line.
    static ControlPoints CreateCurveControlPoints(NumberVector2 start, NumberVector2 end, NumberVector2 control1 = {0.3f, 0.3f},
                                                  NumberVector2 control2 = {0.1f, 0.1f});
    // Control points that bend the way to its right, or to its left.
    static ControlPoints CreateCurveControlPointsWithPerpendicularDirection(bool invertBendDirection, NumberVector2 start,
                                                                            NumberVector2 end);
    // A point of the curve, from 0 at the start to 1 at the end.
    static NumberVector2 GetLineCoordinatesAtPosition(NumberVector2 start, NumberVector2 controlPoint1, NumberVector2 controlPoint2,
                                                      NumberVector2 end, Number t);
    // The line's direction as a vector of length 1; zero for a line of no length.
    static NumberVector2 DirectionOf(NumberVector2 line);
    // Eases a movement, which starts slowly and ends faster.
    static Number DefaultEaseFunction(Number progress) { return 0.75f * progress * progress + 0.25f * progress; }
};

// Moves a value along a line; a curve gives the speed at each progress.
class SpeedCurveLineTraversal {
public:
    SpeedCurveLineTraversal(engine::Curve speedCurve, float startingPosition, float endingPosition)
        : m_speedCurve(std::move(speedCurve)), m_startingPosition(startingPosition), m_endingPosition(endingPosition) {}

    // Moves on by one frame; false when the end is reached.
    bool TryCalculateNextPosition(float dt, float& position);

private:
    engine::Curve m_speedCurve;
    float m_startingPosition;
    float m_endingPosition;
    float m_progress = 0;
};

}  // namespace match3
