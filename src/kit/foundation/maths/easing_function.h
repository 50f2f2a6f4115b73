#pragma once

namespace foundation {

// How something that moves speeds up and slows down.
class EasingFunction {
public:
    // The easings. Settings name them by number.
    enum class Ease {
        EaseInQuad,
        EaseOutQuad,
        EaseInOutQuad,
        EaseInCubic,
        EaseOutCubic,
        EaseInOutCubic,
        EaseInQuart,
        EaseOutQuart,
        EaseInOutQuart,
        EaseInQuint,
        EaseOutQuint,
        EaseInOutQuint,
        EaseInSine,
        EaseOutSine,
        EaseInOutSine,
        EaseInExpo,
        EaseOutExpo,
        EaseInOutExpo,
        EaseInCirc,
        EaseOutCirc,
        EaseInOutCirc,
        Linear,
        Spring,
        EaseInBounce,
        EaseOutBounce,
        EaseInOutBounce,
        EaseInBack,
        EaseOutBack,
        EaseInOutBack,
        EaseInElastic,
        EaseOutElastic,
        EaseInOutElastic
    };

    // The way that is done after a share of the time: 0 at 0 and 1 at 1. Spring, back and elastic go beyond on the way.
    static float Evaluate(Ease ease, float time);
};

}  // namespace foundation
