#include "services/settings/reachability.h"

#include <algorithm>
#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>
#include <string_view>

#include "engine/app/device_clock.h"

namespace settings {

namespace {

// Addresses that a device gives itself, 169.254.… and fe80::…, lead nowhere. Phones keep interfaces up that have no other.
bool HasAddressOfNetwork(const ifaddrs& link) {
    if (!link.ifa_addr) return false;
    switch (link.ifa_addr->sa_family) {
        case AF_INET: return ntohl(reinterpret_cast<const sockaddr_in*>(link.ifa_addr)->sin_addr.s_addr) >> 16 != 0xA9FE;
        case AF_INET6: return !IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(link.ifa_addr)->sin6_addr);
        default: return false;
    }
}

}  // namespace

NetworkReachability ReachabilityThrough(const ifaddrs& link) {
    if (!HasAddressOfNetwork(link) || !(link.ifa_flags & IFF_RUNNING) || (link.ifa_flags & IFF_LOOPBACK))
        return NetworkReachability::NotReachable;
    const std::string_view name = link.ifa_name;
    const bool isModem = name.starts_with("ww") || name.starts_with("rmnet");
    return isModem ? NetworkReachability::ReachableViaCarrierDataNetwork : NetworkReachability::ReachableViaLocalAreaNetwork;
}

namespace {

NetworkReachability BestReachability() {
    ifaddrs* links = nullptr;
    // If the device doesn't list its interfaces, a network is assumed; requests will show whether there is one.
    if (getifaddrs(&links) != 0) return NetworkReachability::ReachableViaLocalAreaNetwork;
    auto best = NetworkReachability::NotReachable;
    for (const ifaddrs* link = links; link; link = link->ifa_next) best = std::max(best, ReachabilityThrough(*link));
    freeifaddrs(links);
    return best;
}

}  // namespace

NetworkReachability DeviceReachability::Current() const {
    const std::int64_t now = m_clock.MonotonicTicks();
    if (!m_readAt || now - *m_readAt >= engine::TimeSpan::k_ticksPerSecond) {
        m_current = BestReachability();
        m_readAt = now;
    }
    return m_current;
}

}  // namespace settings
