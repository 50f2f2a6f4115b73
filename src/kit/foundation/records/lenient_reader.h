#pragma once

#include <string>

#include "engine/data/reader.h"

namespace foundation {

// Reads data, gathers what doesn't fit and goes on, so that one bad value of a saved game costs only itself.
class LenientReader : public engine::DataReader {
public:
    std::string problems;

    void OnProblem(const engine::DataError& error) override { problems += std::string(error.what()) + "; "; }
};

}  // namespace foundation
