#pragma once

#include "services/analytics/event_base.h"

namespace analytics {

// Takes out of a store's receipt what providers need to check the purchase. What can't be read is logged and left out.
struct RevenueEventReceiptReader {
    static constexpr const char* k_fakeReceipt = "ThisIsFakeReceiptData";
    static constexpr const char* receiptEventPropertyKey = "$receipt";
    static constexpr const char* receiptSignatureEventPropertyKey = "$receiptSig";

    static Properties ReadEventProperties(const std::string& receipt, foundation::StoreVendor vendor);
    // The payload inside a receipt; empty when it has none.
    static std::string ExtractPayloadFromReceipt(const std::string& receipt);
};

}  // namespace analytics
