#pragma once

#include <string>

#include "engine/base/random.h"
#include "engine/data/value.h"

namespace clumsy {

// Breaks data as a studio at work, a bad line or a dying device does: something is dropped, emptied, doubled, of another type,
// negative, huge or unknown.
class Breaker {
public:
    explicit Breaker(engine::Random& chance) : m_chance(chance) {}

    // One thing, anywhere in the value. Answers what.
    std::string Break(engine::Value& value);
    // A file: one thing in it, or, now and then and in clips always, its bytes.
    std::string BreakFile(std::string& bytes);

private:
    engine::Random& m_chance;
};

}  // namespace clumsy
