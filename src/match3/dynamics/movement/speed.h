#pragma once

#include <memory>

#include "match3/core/basics/numbers.h"
#include "match3/dynamics/movement/dynamics_specification.h"

namespace match3 {

// How fast a piece moves: after a delay it starts at its initial speed, accelerates and is capped. Cells and seconds.
class IEntitySpeed {
public:
    // Null `settings` stand for the default ones.
    explicit IEntitySpeed(std::shared_ptr<const EntitySpeedSettings> settings);

    const std::shared_ptr<const EntitySpeedSettings>& SpeedSettings() const { return m_settings; }
    Number FlowSpeed() const { return m_flowSpeed; }
    Number FlowDelay() const { return m_flowDelay; }

    void SetInitialFlowSpeed() { m_flowSpeed = m_settings->initialSpeed; }
    // Sets the speed, which is kept within the settings' limits.
    void SetFlowSpeed(Number speed) { m_flowSpeed = Clamp(speed, m_settings->initialSpeed, m_settings->maximumSpeed); }
    void SetInitialFlowDelay() { m_flowDelay = m_settings->initialDelay; }
    void SetFlowDelay(Number delay) { m_flowDelay = delay; }

    Number IncrementFlowSpeedAndGetDistanceCovered(Number seconds);
    // The time that a distance takes. It also moves the speed on to what it will be at the distance's end.
    Number CoverDistanceAndGetTimeTaken(Number distance);

private:
    std::shared_ptr<const EntitySpeedSettings> m_settings;
    Number m_flowSpeed = 0;
    Number m_flowDelay = 0;
};

}  // namespace match3
