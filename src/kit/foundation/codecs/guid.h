#pragma once

#include <string>

namespace foundation {

// A random id that nobody else has, in small letters: "3f2b8c1e-7a4d-4e0b-9c55-0d1e2f3a4b5c".
std::string NewGuid();

}  // namespace foundation
