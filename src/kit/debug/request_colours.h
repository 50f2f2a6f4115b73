#pragma once

#include "engine/base/colour.h"

// Colours of a button that show how a tester's request goes.
namespace debug {

constexpr engine::Colour k_untouchedColour{1, 1, 1, 1};
constexpr engine::Colour k_waitingColour{1, 0.92156863f, 0.015686275f, 1};
constexpr engine::Colour k_goodColour{0, 1, 0, 1};
constexpr engine::Colour k_badColour{1, 0, 0, 1};

constexpr engine::Colour OutcomeColour(bool isGood) { return isGood ? k_goodColour : k_badColour; }

}  // namespace debug
