#pragma once

#include <memory>

#include "match3/core/numbers.h"
#include "match3/dynamics/dynamics_specification.h"

namespace match3 {

// How fast a piece moves: after a delay it starts at its initial speed, accelerates and is capped. Cells and seconds.
class IEntitySpeed {
public:
    virtual ~IEntitySpeed() = default;

    virtual const std::shared_ptr<const EntitySpeedSettings>& SpeedSettings() const = 0;
    virtual Number FlowSpeed() const = 0;
    virtual Number FlowDelay() const = 0;

    virtual void SetInitialFlowSpeed() = 0;
    virtual void SetFlowSpeed(Number speed) = 0;  // kept within the settings' limits
    virtual void SetInitialFlowDelay() = 0;
    virtual void SetFlowDelay(Number delay) = 0;

    virtual Number IncrementFlowSpeedAndGetDistanceCovered(Number seconds) = 0;
    // Also moves the speed on to what it will be at the end of the distance.
    virtual Number CoverDistanceAndGetTimeTaken(Number distance) = 0;
};

}  // namespace match3
