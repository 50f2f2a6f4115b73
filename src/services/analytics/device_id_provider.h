#pragma once

#include <string>

namespace analytics {

// Knows the id under which analytics know this device.
class IDeviceIdProvider {
public:
    virtual ~IDeviceIdProvider() = default;
    virtual std::string Id() const = 0;
};

// The id of a machine that analytics don't know.
class MockDeviceIdProvider : public IDeviceIdProvider {
public:
    std::string Id() const override { return "MockDeviceId"; }
};

}  // namespace analytics
