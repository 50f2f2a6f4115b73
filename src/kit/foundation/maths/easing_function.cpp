/*
 * Maps a share of time to a share of the way, using one ease-in curve per family. Evaluate splits
 * the easing's number into a family and a variant, and derives the ease-out and ease-in-out
 * variants by mirroring the ease-in. The order of the enumeration is therefore part of the
 * arithmetic.
 */
#include "kit/foundation/maths/easing_function.h"

#include <cmath>
#include <numbers>

#include "engine/animation/ease.h"

namespace foundation {

namespace {

constexpr float k_pi = std::numbers::pi_v<float>;

float Spring(float t) {
    const float left = 1 - t;
    return (std::sin(t * k_pi * (0.2f + 2.5f * t * t * t)) * std::pow(left, 2.2f) + t) * (1 + 1.2f * left);
}

// The ease-in curves, in the order of the enumeration without Linear and Spring.
float EaseIn(int family, float t) {
    switch (family) {
        case 0: return t * t;
        case 1: return t * t * t;
        case 2: return t * t * t * t;
        case 3: return t * t * t * t * t;
        case 4: return 1 - std::cos(t * k_pi / 2);
        case 5: return t <= 0 ? 0 : std::exp2(10 * (t - 1));
        case 6: return 1 - std::sqrt(1 - t * t);
        case 7: return 1 - engine::Eased(engine::Ease::OutBounce, 1 - t);
        case 8: return engine::Eased(engine::Ease::InBack, t);
        default: return 1 - engine::Eased(engine::Ease::OutElastic, 1 - t);
    }
}

}  // namespace

float EasingFunction::Evaluate(Ease ease, float time) {
    if (time <= 0) return 0;
    if (time >= 1) return 1;
    if (ease == Ease::Linear) return time;
    if (ease == Ease::Spring) return Spring(time);
    // Linear and Spring stand between the groups of three and are taken out of the count:
    // EaseOutBack is 27, becomes 25, and gives family 8, variant 1.
    const int number = static_cast<int>(ease) - (ease > Ease::Spring ? 2 : 0);
    const int family = number / 3;
    switch (number % 3) {
        case 0: return EaseIn(family, time);
        case 1: return 1 - EaseIn(family, 1 - time);
        // Each half is the ease-in at half size, the second one turned round, and they meet at
        // 0.5. For EaseInOutQuad, 0.25 gives 0.125 and 0.75 gives 0.875.
        default: return time < 0.5f ? EaseIn(family, 2 * time) / 2 : 1 - EaseIn(family, 2 - 2 * time) / 2;
    }
}

}  // namespace foundation
