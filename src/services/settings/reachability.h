#pragma once

#include <cstdint>
#include <optional>

namespace engine {
class IDeviceClock;
}

struct ifaddrs;

namespace settings {

enum class NetworkReachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork };

// Which network the device says it has. Asked many times a frame.
class IReachability {
public:
    virtual ~IReachability() = default;
    virtual NetworkReachability Current() const = 0;
};

// Which network one address of one of the device's interfaces stands for.
NetworkReachability ReachabilityThrough(const ifaddrs& link);

// Looks at the device's network interfaces, once a second.
class DeviceReachability : public IReachability {
public:
    explicit DeviceReachability(const engine::IDeviceClock& clock) : m_clock(clock) {}

    NetworkReachability Current() const override;

private:
    const engine::IDeviceClock& m_clock;
    mutable NetworkReachability m_current{};
    mutable std::optional<std::int64_t> m_readAt;
};

}  // namespace settings
