#pragma once

#include <string>

#include "services/settings/reachability.h"

namespace stand_ins {

// The client's side of the socket door. While this lives the shipped hosts lead to that address, and the device counts as
// online, for it needs no network to reach itself.
class LoopbackNetwork : public settings::IReachability {
public:
    // The address is like "http://127.0.0.1:8080", with or without the scheme. Throws for any other machine.
    explicit LoopbackNetwork(const std::string& address);
    LoopbackNetwork(const LoopbackNetwork&) = delete;
    LoopbackNetwork& operator=(const LoopbackNetwork&) = delete;
    ~LoopbackNetwork() override;

    settings::NetworkReachability Current() const override { return settings::NetworkReachability::ReachableViaLocalAreaNetwork; }
};

}  // namespace stand_ins
