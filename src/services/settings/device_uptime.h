#pragma once

#include <cstdint>
#include <string>

namespace engine {
class IDeviceClock;
}

namespace settings {

// How long the device has been running, asleep or not: the one clock that the player can't set.
class IDeviceUptimeProvider {
public:
    virtual ~IDeviceUptimeProvider() = default;

    // The seconds since the device was started; 0 when it can't tell. Can be called from any thread.
    virtual std::int64_t GetUptimeInSeconds() const = 0;
    // An id that is another one after each start of the device; empty when it can't tell.
    virtual std::string BootId() const = 0;
};

class DeviceUptimeProvider : public IDeviceUptimeProvider {
public:
    explicit DeviceUptimeProvider(const engine::IDeviceClock& clock) : m_clock(clock) {}

    std::int64_t GetUptimeInSeconds() const override;
    std::string BootId() const override;

private:
    const engine::IDeviceClock& m_clock;
};

}  // namespace settings
