#pragma once

#include <string>

namespace analytics {

// A vendor's SDK, which has to be told whether the player has agreed to it.
class IConsentReceiver {
public:
    virtual ~IConsentReceiver() = default;

    virtual std::string ConsentReceiverVendorId() const = 0;
    virtual void OnConsentChanged(bool hasConsent) = 0;
    virtual void OnConsentManagementReady(bool hasConsent) = 0;
};

// The place where a vendor's SDK asks to be told. A receiver replaces an earlier one of its vendor.
class IConsentReceiverRegistry {
public:
    virtual ~IConsentReceiverRegistry() = default;
    virtual void RegisterReceiver(IConsentReceiver& receiver) = 0;
};

}  // namespace analytics
