/*
 * Calculates movement under constant acceleration up to a maximum speed, in both directions: from
 * time to distance and from distance to time. Both methods also move the stored speed on, so the
 * order and number of calls matter.
 */
#include "match3/dynamics/movement/speed.h"

#include <cmath>

#include "kit/foundation/log_utils.h"

namespace match3 {

IEntitySpeed::IEntitySpeed(std::shared_ptr<const EntitySpeedSettings> settings)
    : m_settings(settings ? std::move(settings) : std::make_shared<const EntitySpeedSettings>()) {}

Number IEntitySpeed::IncrementFlowSpeedAndGetDistanceCovered(Number seconds) {
    const Number speed = m_flowSpeed;
    const Number headroom = m_settings->maximumSpeed - speed;
    if (headroom <= 0) return speed * seconds;
    const Number increase = m_settings->acceleration * seconds;
    // From speed 2 with acceleration 4, half a second adds 2 and covers 1 + 0.5 = 1.5 cells.
    if (increase <= headroom) {
        m_flowSpeed = speed + increase;
        return speed * seconds + 0.5f * increase * seconds;
    }
    // The step is split where the maximum is reached. With speed 8, maximum 10, acceleration 20
    // and 0.5 seconds, 0.1 seconds cover 0.9 cells and the other 0.4 cover 4.
    const Number accelerating = headroom / m_settings->acceleration;
    m_flowSpeed = m_settings->maximumSpeed;
    return speed * accelerating + 0.5f * headroom * accelerating + m_flowSpeed * (seconds - accelerating);
}

Number IEntitySpeed::CoverDistanceAndGetTimeTaken(Number distance) {
    if (distance <= 0) return 0;
    const Number acceleration = m_settings->acceleration;
    const Number headroom = m_settings->maximumSpeed - m_flowSpeed;
    Number time = 0;
    if (headroom > 0 && acceleration <= 0) {
        // After the warning the time is still calculated, with the present speed taken as
        // constant.
        foundation::LogUtils::WarningLog("couldn't get a positive root from QE, time couldn't be estimated");
    } else if (headroom > 0) {
        const Number accelerating = headroom / acceleration;
        const Number acceleratedDistance = (m_flowSpeed + 0.5f * headroom) * accelerating;
        if (acceleratedDistance >= distance) {
            // Solves distance = speed * t + acceleration * t² / 2 for t. Speed 2, acceleration 4
            // and 1.5 cells give (4 - 2) / 4 = 0.5 seconds.
            const Number seconds = (std::sqrt(m_flowSpeed * m_flowSpeed + 2 * acceleration * distance) - m_flowSpeed) / acceleration;
            m_flowSpeed += acceleration * seconds;
            return seconds;
        }
        time = accelerating;
        distance -= acceleratedDistance;
        m_flowSpeed = m_settings->maximumSpeed;
    }
    return time + distance / m_flowSpeed;  // infinite for a piece that stands still
}

}  // namespace match3
