/*
 * Describes the path of a flying piece as a curve and gives the point at a given progress, along
 * with an easing for that progress.
 */
#pragma once

#include "match3/core/numbers.h"

namespace match3 {

// A cubic Bézier curve.
struct BezierCurveData {
    NumberVector2 startPoint{};
    NumberVector2 controlPoint1{};
    NumberVector2 controlPoint2{};
    NumberVector2 endPoint{};

    // Control points at the thirds give even motion: from 0 to 9 they lie at 3 and 6, and t = 0.5
    // gives 4.5.
    static constexpr BezierCurveData StraightLine(NumberVector2 start, NumberVector2 end) {
        return {start, Lerp(start, end, 1 / 3.0f), Lerp(start, end, 2 / 3.0f), end};
    }
};

// How pieces fly.
class EntityMovementUtils {
public:
    // At 0 the start and at 1 the end.
    static constexpr NumberVector2 GetLineCoordinatesAtPosition(const BezierCurveData& curve, Number t) {
        // Both halves of the repeated interpolation need this point.
        const NumberVector2 middle = Lerp(curve.controlPoint1, curve.controlPoint2, t);
        const NumberVector2 before = Lerp(Lerp(curve.startPoint, curve.controlPoint1, t), middle, t);
        return Lerp(before, Lerp(middle, Lerp(curve.controlPoint2, curve.endPoint, t), t), t);
    }
    // Starts slowly.
    static constexpr Number DefaultEaseFunction(Number progress) { return 0.75f * progress * progress + 0.25f * progress; }
};

}  // namespace match3
