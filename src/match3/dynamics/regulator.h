#pragma once

#include "match3/core/numbers.h"

namespace match3 {

// How hard the board makes it: spawners favour colours that match (below 0) or avoid them (above 0).
class IMatchGameRegulator {
public:
    virtual ~IMatchGameRegulator() = default;
    virtual Number Output() const = 0;
};

}  // namespace match3
