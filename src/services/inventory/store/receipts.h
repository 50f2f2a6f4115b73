#pragma once

#include <optional>
#include <string>

namespace engine {
class Fields;
}

// The receipts of the three stores. Each Read answers none for a text that is no such receipt.
namespace inventory {

struct GooglePayloadJson {
    std::string purchaseToken, productId, packageName;

    void Describe(engine::Fields& f);
};

struct GooglePayload {
    GooglePayloadJson json;

    void Describe(engine::Fields& f);
};

struct ReceiptGoogle {
    GooglePayload Payload;

    static std::optional<ReceiptGoogle> Read(std::string_view receipt);
    void Describe(engine::Fields& f);
};

struct ReceiptApple {
    std::string Payload;

    static std::optional<ReceiptApple> Read(std::string_view receipt);
    void Describe(engine::Fields& f);
};

struct AmazonProductJson {
    std::string sku, productType, description, smallIconUrl, title;

    void Describe(engine::Fields& f);
};

struct AmazonReceiptJson {
    std::string receiptId, sku, itemType, purchaseDate;

    void Describe(engine::Fields& f);
};

struct AmazonPayload {
    std::string receiptID, userID;
    bool isSandbox = false;
    AmazonProductJson productJson;
    AmazonReceiptJson receiptJson;

    void Describe(engine::Fields& f);
};

struct ReceiptAmazon {
    std::string Store, TransactionID;
    AmazonPayload Payload;

    static std::optional<ReceiptAmazon> Read(std::string_view receipt);
    void Describe(engine::Fields& f);
};

}  // namespace inventory
