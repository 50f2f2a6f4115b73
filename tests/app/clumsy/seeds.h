#pragma once

#include <cstdlib>
#include <gtest/gtest.h>

namespace clumsy {

// The seeds for a test: the usual number of them, or those that an environment variable asks for. "1000" is the first thousand,
// "200-299" are these.
inline auto Seeds(const char* variable, int usual) {
    const char* const wanted = std::getenv(variable);
    int first = 0, last = usual - 1;
    if (wanted && std::sscanf(wanted, "%d-%d", &first, &last) == 1) last = std::exchange(first, 0) - 1;
    return testing::Range(first, last + 1);
}

}  // namespace clumsy
