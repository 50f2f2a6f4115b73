#include "services/inventory/store/receipts.h"

#include "engine/data/fields.h"
#include "kit/foundation/json.h"

namespace inventory {

namespace {

// The stores put objects into texts, and those into texts again. This makes them members.
std::string UnquoteObjects(std::string_view receipt) {
    std::string bare(receipt), result;
    std::erase(bare, '\\');
    for (std::size_t i = 0; i < bare.size(); ++i) {
        const bool isAroundObject = bare[i] == '"' && (bare[i + 1] == '{' || (i > 0 && bare[i - 1] == '}'));
        if (!isAroundObject) result += bare[i];
    }
    return result;
}

template <class Receipt>
std::optional<Receipt> TryReadReceipt(std::string_view text) {
    try {
        return foundation::Json::DeserializeOrNone<Receipt>(text);
    } catch (const engine::DataError&) {
        return {};
    }
}

}  // namespace

std::optional<ReceiptGoogle> ReceiptGoogle::Read(std::string_view receipt) {
    return TryReadReceipt<ReceiptGoogle>(UnquoteObjects(receipt));
}
std::optional<ReceiptApple> ReceiptApple::Read(std::string_view receipt) { return TryReadReceipt<ReceiptApple>(receipt); }
std::optional<ReceiptAmazon> ReceiptAmazon::Read(std::string_view receipt) {
    return TryReadReceipt<ReceiptAmazon>(UnquoteObjects(receipt));
}

void GooglePayloadJson::Describe(engine::Fields& f) {
    f("purchaseToken", purchaseToken)("productId", productId)("packageName", packageName);
}
void GooglePayload::Describe(engine::Fields& f) { f("json", json); }
void ReceiptGoogle::Describe(engine::Fields& f) { f("Payload", Payload); }
void ReceiptApple::Describe(engine::Fields& f) { f("Payload", Payload); }

void AmazonProductJson::Describe(engine::Fields& f) {
    f("sku", sku)("productType", productType)("description", description)("smallIconUrl", smallIconUrl)("title", title);
}

void AmazonReceiptJson::Describe(engine::Fields& f) {
    f("receiptId", receiptId)("sku", sku)("itemType", itemType)("purchaseDate", purchaseDate);
}

void AmazonPayload::Describe(engine::Fields& f) {
    f("receiptID", receiptID)("userID", userID)("isSandbox", isSandbox)("productJson", productJson)("receiptJson", receiptJson);
}

void ReceiptAmazon::Describe(engine::Fields& f) { f("Store", Store)("TransactionID", TransactionID)("Payload", Payload); }

}  // namespace inventory
