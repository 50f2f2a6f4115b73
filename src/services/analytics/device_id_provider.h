#pragma once

#include <string>

namespace analytics {

// Under which analytics know this device.
class IDeviceIdProvider {
public:
    virtual ~IDeviceIdProvider() = default;
    virtual std::string Id() const = 0;
};

// For a machine that they don't know.
class MockDeviceIdProvider : public IDeviceIdProvider {
public:
    std::string Id() const override { return "MockDeviceId"; }
};

}  // namespace analytics
