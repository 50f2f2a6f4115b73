#pragma once

#include <string>
#include <vector>

#include "engine/base/random.h"
#include "engine/data/value.h"

namespace clumsy {

// Breaks data as a studio at work, a bad line or a dying device does: something is dropped, emptied, doubled, of another type,
// negative, huge or unknown.
class Breaker {
public:
    explicit Breaker(engine::Random& chance) : m_chance(chance) {}

    // Names that texts may get in place of their own, such as the very file in which the text stands.
    void Confuse(std::vector<std::string> names) { m_names = std::move(names); }

    // Breaks one thing, anywhere in the value. Returns what it did.
    std::string Break(engine::Value& value);
    // Breaks a file: mostly one value in it, but now and then, and in clips always, its bytes.
    std::string BreakFile(std::string& bytes);

private:
    engine::Random& m_chance;
    std::vector<std::string> m_names;
};

}  // namespace clumsy
