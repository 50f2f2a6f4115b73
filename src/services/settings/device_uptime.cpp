/*
 * Reads the uptime from the device's clock and the boot id from the Linux kernel.
 */
#include "services/settings/device_uptime.h"

#include <algorithm>
#include <fstream>

#include "engine/app/device_clock.h"

namespace settings {

std::int64_t DeviceUptimeProvider::GetUptimeInSeconds() const {
    return std::max<std::int64_t>(m_clock.Uptime().ticks / engine::TimeSpan::k_ticksPerSecond, 0);
}

std::string DeviceUptimeProvider::BootId() const {
    std::string id;
    // When the file can't be opened, nothing is extracted and the id stays empty.
    std::ifstream("/proc/sys/kernel/random/boot_id") >> id;
    return id;
}

}  // namespace settings
