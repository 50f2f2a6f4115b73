#pragma once

#include "engine/base/date_time.h"

namespace framework {

// The game's trusted time: the player cannot change it by setting the device's clock. It advances in whole seconds.
class ITimeProvider {
public:
    virtual ~ITimeProvider() = default;
    virtual engine::DateTime UtcNow() const = 0;
    // Whether the time comes from the server. It is false after a start until the server has answered: until then only the device's
    // clock is known, which may be wrong, so nothing that is stored is corrected by it.
    virtual bool IsCertain() const { return true; }
};

}  // namespace framework
