#pragma once

#include "engine/base/date_time.h"

namespace framework {

// The game's trusted time: the player cannot change it by setting the device's clock. It advances in whole seconds.
class ITimeProvider {
public:
    virtual ~ITimeProvider() = default;
    virtual engine::DateTime UtcNow() const = 0;
    // False while it is only what the device says after it was switched on. That may be put right any moment, so nothing that is stored
    // is corrected by it.
    virtual bool IsCertain() const { return true; }
};

}  // namespace framework
