#pragma once

#include <string>

#include "match3/core/basics/base.h"

namespace match3 {

// Somebody whose work the match profiler can measure.
class IProfilable {
public:
    virtual ~IProfilable() = default;
    virtual std::string ProfilableName() const = 0;
    virtual Maybe<const IProfilable> ProfilableParent() const { return {}; }
};

}  // namespace match3
