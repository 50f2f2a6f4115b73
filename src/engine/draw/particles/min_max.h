#pragma once

#include "engine/base/curve.h"
#include "engine/draw/pictures/gradient.h"

namespace engine {

// A number that particles take: the same for all, changing over time, or anywhere between two of these.
struct MinMaxCurve {
    enum class Kind { Constant, Curve, TwoCurves, TwoConstants };

    Kind mode = Kind::Constant;
    float curveMultiplier = 1;
    Curve curveMin;
    Curve curveMax;  // the only curve in a mode that has one
    float constantMin = 0;
    float constantMax = 0;  // the only number in a mode that has one

    MinMaxCurve() = default;
    MinMaxCurve(float constant) : constantMax(constant) {}
    MinMaxCurve(float min, float max) : mode(Kind::TwoConstants), constantMin(min), constantMax(max) {}
    MinMaxCurve(float multiplier, Curve curve) : mode(Kind::Curve), curveMultiplier(multiplier), curveMax(std::move(curve)) {}

    // The number at that time; `share` chooses between the two, 0 to 1.
    float Evaluate(float time, float share) const;

    void Describe(Fields& f);
};

// A colour that particles take, in the same ways as a number.
struct MinMaxGradient {
    enum class Kind { Colour, Gradient, TwoColours, TwoGradients, RandomColour };

    Kind mode = Kind::Colour;
    Gradient gradientMin;
    Gradient gradientMax;
    Colour colourMin;
    Colour colourMax;

    MinMaxGradient() = default;
    MinMaxGradient(const Colour& colour) : colourMax(colour) {}
    MinMaxGradient(Gradient gradient) : mode(Kind::Gradient), gradientMax(std::move(gradient)) {}

    Colour Evaluate(float time, float share) const;

    void Describe(Fields& f);
};

}  // namespace engine
