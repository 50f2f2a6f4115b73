#pragma once

#include <functional>
#include <memory>
#include <string>

#include "kit/foundation/build/build_data.h"
#include "kit/foundation/service_manager.h"

namespace adverts {

using OnAdvertisingIdReceived = std::function<void(const std::string& advertisingId, bool trackingEnabled, const std::string& errorMsg)>;

// The phone's id for advertisers.
class IAdvertisingIdPlatform {
public:
    virtual ~IAdvertisingIdPlatform() = default;

    // Asks the phone, which answers in a later frame; false when it never will.
    virtual bool RequestIdentifier(OnAdvertisingIdReceived onReceived) = 0;

    // The plug-in of Amazon's devices.
    virtual bool IsSupported() const = 0;
    virtual bool IsAdTrackingEnabled() const = 0;
    virtual std::string GetAdvertisingId() const = 0;
};

class IAdvertisingIdProvider {
public:
    virtual ~IAdvertisingIdProvider() = default;

    // Asks for the id; false when there is none to be had, and then nobody is called.
    virtual bool RequestAdvertisingIdentifier(OnAdvertisingIdReceived onIdReceived) = 0;
};

class AdvertisingIdProviderDefault : public IAdvertisingIdProvider {
public:
    explicit AdvertisingIdProviderDefault(IAdvertisingIdPlatform& platform) : m_platform(platform) {}

    bool RequestAdvertisingIdentifier(OnAdvertisingIdReceived onIdReceived) override {
        return m_platform.RequestIdentifier(std::move(onIdReceived));
    }

private:
    IAdvertisingIdPlatform& m_platform;
};

// Asks Amazon's plug-in, and answers inside the call.
class AdvertisingIdProviderAmazon : public IAdvertisingIdProvider {
public:
    explicit AdvertisingIdProviderAmazon(const IAdvertisingIdPlatform& platform) : m_platform(platform) {}

    bool RequestAdvertisingIdentifier(OnAdvertisingIdReceived onIdReceived) override {
        if (!onIdReceived || !m_platform.IsSupported()) return false;
        onIdReceived(m_platform.GetAdvertisingId(), m_platform.IsAdTrackingEnabled(), "");
        return true;
    }

private:
    const IAdvertisingIdPlatform& m_platform;
};

class AdvertisingIdProviderFactory : public foundation::IService {
public:
    AdvertisingIdProviderFactory(IAdvertisingIdPlatform& platform, foundation::StoreVendor vendor)
        : m_platform(platform), m_vendor(vendor) {}

    std::unique_ptr<IAdvertisingIdProvider> GetProvider() const {
        if (m_vendor == foundation::StoreVendor::Amazon) return std::make_unique<AdvertisingIdProviderAmazon>(m_platform);
        return std::make_unique<AdvertisingIdProviderDefault>(m_platform);
    }

private:
    IAdvertisingIdPlatform& m_platform;
    const foundation::StoreVendor m_vendor;
};

}  // namespace adverts
