#include "engine/animation/ease.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

float OutBounce(float t) {
    constexpr float k_height = 7.5625f;
    constexpr float k_width = 2.75f;
    if (t < 1 / k_width) return k_height * t * t;
    const float landed = t < 2 / k_width ? 1.5f : t < 2.5f / k_width ? 2.25f : 2.625f;
    const float floor = t < 2 / k_width ? 0.75f : t < 2.5f / k_width ? 0.9375f : 0.984375f;
    t -= landed / k_width;
    return k_height * t * t + floor;
}

float InBack(float t) {
    constexpr float k_overshoot = 1.70158f;
    return t * t * ((k_overshoot + 1) * t - k_overshoot);
}

}  // namespace

float Eased(Ease ease, float share) {
    if (share <= 0) return 0;
    if (share >= 1) return 1;
    const float left = 1 - share;
    switch (ease) {
        case Ease::Linear: return share;
        case Ease::Step: return 0;
        case Ease::In: return share * share;
        case Ease::Out: return 1 - left * left;
        case Ease::InOut: return share < 0.5f ? 2 * share * share : 1 - 2 * left * left;
        case Ease::OutBack: return 1 - InBack(left);
        case Ease::InBack: return InBack(share);
        case Ease::OutBounce: return OutBounce(share);
        case Ease::OutElastic: return std::exp2(-10 * share) * std::sin((share * 10 - 0.75f) * 2 * std::numbers::pi_v<float> / 3) + 1;
    }
    return share;
}

}  // namespace engine
