#pragma once

#include "kit/foundation/build/build_data.h"
#include "services/analytics/property_value.h"

namespace analytics {

// The purchase behind an event that tells of revenue.
struct IAPDetails {
    std::string productId;
    int quantity = 0;
    double price = 0;
    std::string receipt, receiptSignature;
    std::string revenueType, currency;
    std::string transactionId;
};

// Whether an event is sent to the attribution provider, too.
enum class Attribution { No, Yes };

// Something that has happened in the game, as the providers are told of it.
struct EventBase {
    // The tokens under which the second attribution provider knows the event, in each store's build. Without one it never hears of it.
    struct StoreTokens {
        std::string mainStore, secondStore, ios;
    };

    std::string Name;
    Properties EventProperties;
    analytics::Attribution Attribution{};
    std::optional<IAPDetails> IapDetails;
    StoreTokens Tokens;

    const std::string& GetSecondAttributionToken(foundation::StoreVendor vendor) const {
        using enum foundation::StoreVendor;
        return vendor == Apple ? Tokens.ios : vendor == Amazon ? Tokens.secondStore : Tokens.mainStore;
    }
};

}  // namespace analytics
