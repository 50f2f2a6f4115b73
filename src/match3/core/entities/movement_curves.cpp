/*
 * Works out curved paths and progress along a line. The control points are set relative to the
 * distance, so short and long moves bend in the same proportion, and the curve is then evaluated
 * for a t from 0 to 1.
 */
#include "match3/core/entities/movement_curves.h"

namespace match3 {

namespace {

constexpr Number k_shortest = 1e-5f;
constexpr Number k_directionPerpendicularScale1 = 0.3f;
constexpr Number k_directionPerpendicularScale2 = 0.2f;

}  // namespace

NumberVector2 EntityMovementUtils::DirectionOf(NumberVector2 line) {
    // Normalizing a line of almost no length would divide by almost zero, so it gets no direction.
    return Magnitude(line) > k_shortest ? Normalized(line) : NumberVector2{};
}

EntityMovementUtils::ControlPoints EntityMovementUtils::CreateCurveControlPoints(NumberVector2 start, NumberVector2 end,
                                                                                 NumberVector2 control1, NumberVector2 control2) {
    const Number distance = Magnitude(end - start);
    const NumberVector2 third = DirectionOf(end - start) * (distance / 3);
    return {start + third + control1 * distance, end - third + control2 * distance};
}

EntityMovementUtils::ControlPoints EntityMovementUtils::CreateCurveControlPointsWithPerpendicularDirection(bool invertBendDirection,
                                                                                                           NumberVector2 start,
                                                                                                           NumberVector2 end) {
    const NumberVector2 direction = DirectionOf(end - start);
    // A quarter turn of the direction. From (0, 0) to (3, 0) the side is (0, -1), and the control
    // points become (1, -0.9) and (2, -0.6); inverted, they lie at 0.9 and 0.6.
    const NumberVector2 side = NumberVector2(direction.y, -direction.x) * (invertBendDirection ? -1.f : 1.f);
    return CreateCurveControlPoints(start, end, side * k_directionPerpendicularScale1, side * k_directionPerpendicularScale2);
}

NumberVector2 EntityMovementUtils::GetLineCoordinatesAtPosition(NumberVector2 start, NumberVector2 controlPoint1,
                                                                NumberVector2 controlPoint2, NumberVector2 end, Number t) {
    // Repeated interpolation gives the point on a cubic Bézier curve; both halves of the next line
    // share this middle point.
    const NumberVector2 middle = Lerp(controlPoint1, controlPoint2, t);
    return Lerp(Lerp(Lerp(start, controlPoint1, t), middle, t), Lerp(middle, Lerp(controlPoint2, end, t), t), t);
}

bool SpeedCurveLineTraversal::TryCalculateNextPosition(float dt, float& position) {
    const float speed = m_speedCurve.Evaluate(m_progress) + dt;
    m_progress = Clamp(m_progress + speed * dt, 0, 1);
    position = Lerp(m_startingPosition, m_endingPosition, m_progress);
    // False in the step that reaches the end, but the position has been written by then and must
    // still be used.
    return m_progress < 1;
}

}  // namespace match3
