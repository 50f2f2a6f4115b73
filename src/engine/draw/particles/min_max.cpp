#include "engine/draw/particles/min_max.h"

#include "engine/data/fields.h"

namespace engine {

float MinMaxCurve::Evaluate(float time, float share) const {
    const auto between = [share](float from, float to) { return from + (to - from) * share; };
    switch (mode) {
        case Kind::Constant: return constantMax;
        case Kind::TwoConstants: return between(constantMin, constantMax);
        case Kind::Curve: return curveMax.Evaluate(time) * curveMultiplier;
        case Kind::TwoCurves: return between(curveMin.Evaluate(time), curveMax.Evaluate(time)) * curveMultiplier;
    }
    return 0;
}

Colour MinMaxGradient::Evaluate(float time, float share) const {
    switch (mode) {
        case Kind::Colour: return colourMax;
        case Kind::TwoColours: return Colour::Mix(colourMin, colourMax, share);
        case Kind::Gradient: return gradientMax.Evaluate(time);
        case Kind::TwoGradients: return Colour::Mix(gradientMin.Evaluate(time), gradientMax.Evaluate(time), share);
        case Kind::RandomColour: return gradientMax.Evaluate(share);
    }
    return {};
}

void MinMaxCurve::Describe(Fields& f) {
    f("Mode", mode, FieldStyle::ByName)("Min", constantMin)("Max", constantMax)("Multiplier", curveMultiplier)("CurveMin", curveMin)(
        "Curve", curveMax);
}

void MinMaxGradient::Describe(Fields& f) {
    f("Mode", mode, FieldStyle::ByName)("ColourMin", colourMin)("Colour", colourMax)("GradientMin", gradientMin)("Gradient", gradientMax);
}

}  // namespace engine
