#pragma once

#include "engine/base/random.h"
#include "engine/data/fields.h"

namespace foundation {

// A number that is a little different each time: the pitch of a sound.
struct RandomizableFloat {
    float baseValue = 1;
    float randValue = 0;  // how far a value may lie above or below baseValue

    float Value(engine::Random& random) const { return randValue == 0 ? baseValue : baseValue + random.Float(-randValue, randValue); }
    void Describe(engine::Fields& f) { f("BaseValue", baseValue)("RandValue", randValue); }
};

}  // namespace foundation
