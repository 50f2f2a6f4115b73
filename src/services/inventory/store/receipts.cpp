/*
 * Reads store receipts from JSON whose inner objects may stand in quoted texts. For Google and
 * Amazon it first tries a copy with those objects unquoted, then the text as it came, where the
 * ObjectInText members parse their own texts level by level. A receipt that can't be read gives
 * none.
 */
#include "services/inventory/store/receipts.h"

#include "engine/data/fields.h"
#include "kit/foundation/json.h"

namespace inventory {

namespace {

// Reads an object that may be written as a text holding its JSON, as the stores do at several levels.
template <class T>
struct ObjectInTextForm : engine::DataForm<T> {
    // Both forms have to work, since after UnquoteObjects the member is a plain object already.
    static void Read(T& target, const engine::Value& from, engine::DataReader& reader) {
        engine::DataForm<T>::Read(target, from.IsText() ? engine::ParseJson(from.AsText()) : from, reader);
    }
};

template <class T>
const engine::DataType& ObjectInText(const T&) {
    return engine::TypeOf<T, ObjectInTextForm<T>>();
}

// Turns objects that stand in texts into plain members, also where their inner quotation marks aren't escaped. The result can't be
// parsed if an inner text contains a quotation mark itself.
std::string UnquoteObjects(std::string_view receipt) {
    std::string bare(receipt), result;
    // Backslashes go first, so that quotation marks look the same at every depth.
    std::erase(bare, '\\');
    for (std::size_t i = 0; i < bare.size(); ++i) {
        // Drops a mark right before { or right after }: {"Payload":"{"json":"{}"}"} becomes
        // {"Payload":{"json":{}}}. At the last letter, i + 1 reads the string's closing null,
        // which is allowed.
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
        // Only a DataError counts as an unreadable receipt; other exceptions go on to the caller.
        return {};
    }
}

template <class Receipt>
std::optional<Receipt> TryReadNested(std::string_view text) {
    const auto receipt = TryReadReceipt<Receipt>(UnquoteObjects(text));
    // The untouched text is the way out when unquoting has spoilt the JSON, for example by a title
    // with an escaped quotation mark in it.
    return receipt ? receipt : TryReadReceipt<Receipt>(text);
}

}  // namespace

std::optional<ReceiptGoogle> ReceiptGoogle::Read(std::string_view receipt) { return TryReadNested<ReceiptGoogle>(receipt); }
// Needs no unquoting, because Apple's Payload is read as it stands and not as an object in a text.
std::optional<ReceiptApple> ReceiptApple::Read(std::string_view receipt) { return TryReadReceipt<ReceiptApple>(receipt); }
std::optional<ReceiptAmazon> ReceiptAmazon::Read(std::string_view receipt) { return TryReadNested<ReceiptAmazon>(receipt); }

void GooglePayloadJson::Describe(engine::Fields& f) {
    f("purchaseToken", purchaseToken)("productId", productId)("packageName", packageName);
}
// The second level of nesting: Payload may be a text, and so may the json inside it.
void GooglePayload::Describe(engine::Fields& f) { f("json", json, ObjectInText(json)); }
void ReceiptGoogle::Describe(engine::Fields& f) { f("Payload", Payload, ObjectInText(Payload)); }
void ReceiptApple::Describe(engine::Fields& f) { f("Payload", Payload); }

void AmazonProductJson::Describe(engine::Fields& f) {
    f("sku", sku)("productType", productType)("description", description)("smallIconUrl", smallIconUrl)("title", title);
}

void AmazonReceiptJson::Describe(engine::Fields& f) {
    f("receiptId", receiptId)("sku", sku)("itemType", itemType)("purchaseDate", purchaseDate);
}

void AmazonPayload::Describe(engine::Fields& f) {
    // The key is spelled receiptID here, but receiptId inside receiptJson.
    f("receiptID", receiptID)("userID", userID)("isSandbox", isSandbox);
    f("productJson", productJson, ObjectInText(productJson))("receiptJson", receiptJson, ObjectInText(receiptJson));
}

void ReceiptAmazon::Describe(engine::Fields& f) {
    f("Store", Store)("TransactionID", TransactionID)("Payload", Payload, ObjectInText(Payload));
}

}  // namespace inventory
