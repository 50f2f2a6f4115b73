#pragma once

#include "match3/core/numbers.h"

namespace match3 {

// The curves along which pieces fly.
class EntityMovementUtils {
public:
    // A point of the cubic Bézier curve, at 0 the start and at 1 the end.
    static constexpr NumberVector2 GetLineCoordinatesAtPosition(NumberVector2 start, NumberVector2 controlPoint1, NumberVector2 controlPoint2,
                                                                NumberVector2 end, Number t) {
        const NumberVector2 middle = Lerp(controlPoint1, controlPoint2, t);
        return Lerp(Lerp(Lerp(start, controlPoint1, t), middle, t), Lerp(middle, Lerp(controlPoint2, end, t), t), t);
    }
    // Starts slowly.
    static constexpr Number DefaultEaseFunction(Number progress) { return 0.75f * progress * progress + 0.25f * progress; }
};

}  // namespace match3
