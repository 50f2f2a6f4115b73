#pragma once

#include "engine/base/colour.h"

// How the buttons of the partner's test screens show what became of their requests.
namespace qa {

constexpr engine::Colour k_idleColour;
constexpr engine::Colour k_busyColour{1, 0.92156863f, 0.015686275f};
constexpr engine::Colour OutcomeColour(bool isGood) { return isGood ? engine::Colour{0, 1, 0} : engine::Colour{1, 0, 0}; }

}  // namespace qa
