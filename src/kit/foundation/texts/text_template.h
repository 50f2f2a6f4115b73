#pragma once

#include <string>
#include <string_view>

#include "engine/data/value.h"

namespace foundation {

// Texts and numbers that fill a text's placeholders.
using TextParameters = engine::Value::Array;

// Puts the parameters in place of {0}, {1} and so on; {1:00} writes a number in that format. Doubled braces are single
// ones. Throws when a placeholder has no parameter.
std::string FillTemplate(std::string_view text, const TextParameters& parameters);

}  // namespace foundation
