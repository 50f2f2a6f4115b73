#pragma once

#include <memory>

#include "match3/core/basics/numbers.h"
#include "match3/dynamics/movement/dynamics_specification.h"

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

class EntityDynamicsSpeed : public IEntitySpeed {
public:
    // Without settings it moves by the usual ones.
    explicit EntityDynamicsSpeed(std::shared_ptr<const EntitySpeedSettings> settings);

    const std::shared_ptr<const EntitySpeedSettings>& SpeedSettings() const override { return m_settings; }
    Number FlowSpeed() const override { return m_flowSpeed; }
    Number FlowDelay() const override { return m_flowDelay; }
    void SetInitialFlowSpeed() override { m_flowSpeed = m_settings->initialSpeed; }
    void SetFlowSpeed(Number speed) override { m_flowSpeed = Clamp(speed, m_settings->initialSpeed, m_settings->maximumSpeed); }
    void SetInitialFlowDelay() override { m_flowDelay = m_settings->initialDelay; }
    void SetFlowDelay(Number delay) override { m_flowDelay = delay; }
    Number IncrementFlowSpeedAndGetDistanceCovered(Number seconds) override;
    Number CoverDistanceAndGetTimeTaken(Number distance) override;

private:
    std::shared_ptr<const EntitySpeedSettings> m_settings;
    Number m_flowSpeed = 0;
    Number m_flowDelay = 0;
};

}  // namespace match3
