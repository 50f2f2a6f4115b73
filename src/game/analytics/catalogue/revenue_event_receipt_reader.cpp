#include "game/analytics/catalogue/revenue_event_receipt_reader.h"

#include "engine/data/value.h"

namespace analytics {

std::string RevenueEventReceiptReader::ExtractPayloadFromReceipt(const std::string& receipt) {
    const auto refuse = [](const char* problem) {
        engine::WriteLog(engine::LogLevel::Error, problem);
        return std::string();
    };
    if (receipt.empty()) return refuse("No receipt provided.");
    try {
        const engine::Value members = engine::ParseJson(receipt);
        const engine::Value* const payload = members.Find("Payload");
        if (!payload || !payload->IsText() || payload->AsText() == k_fakeReceipt) return refuse("Unable to parse receipt.");
        return payload->AsText();
    } catch (const engine::DataError& error) {
        return refuse(error.what());
    }
}

static Properties ReadSignedReceipt(const std::string& payload) {
    engine::Value members;
    try {
        members = engine::ParseJson(payload);
    } catch (const engine::DataError&) {
        return {};
    }
    Properties properties;
    const auto take = [&](const char* member, const char* key) {
        const engine::Value* const value = members.Find(member);
        if (value && !value->IsNull()) properties.Set(key, value->IsText() ? value->AsText() : engine::WriteJson(*value));
    };
    take("json", RevenueEventReceiptReader::receiptEventPropertyKey);
    take("signature", RevenueEventReceiptReader::receiptSignatureEventPropertyKey);
    return properties;
}

Properties RevenueEventReceiptReader::ReadEventProperties(const std::string& receipt, foundation::StoreVendor vendor) {
    const std::string payload = ExtractPayloadFromReceipt(receipt);
    if (vendor == foundation::StoreVendor::GooglePlay) return ReadSignedReceipt(payload);
    if (vendor == foundation::StoreVendor::Apple && !receipt.empty()) return {{receiptEventPropertyKey, payload}};
    return {};
}

}  // namespace analytics
