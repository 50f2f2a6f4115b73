/*
 * Plays a store whose orders go from Deferred to Paid to Confirmed, or straight to Paid. A
 * purchase asks the tester, Keep puts the order into the list and the file, and only then is the
 * game told. Orders that aren't confirmed come back in a later run: Connect asks again about the
 * deferred ones, and FetchPurchases lists the paid ones. FindProduct knows just the products that
 * FetchProducts has found, so the fetch has to come first.
 */
#include "stand_ins/device/stand_in_store.h"

#include <fmt/format.h>
#include <fstream>

#include "engine/app/engine.h"
#include "engine/app/folders.h"
#include "engine/data/fields.h"
#include "kit/foundation/build/build_data.h"
#include "kit/foundation/codecs/base64.h"
#include "kit/foundation/codecs/guid.h"
#include "kit/foundation/json.h"
#include "stand_ins/device/test_sheets.h"
#include "stand_ins/server/content_files.h"

namespace stand_ins {

namespace {

constexpr const char* k_noMoneyMoves = "No money moves";

// A missing file reads as empty text, and text that yields no T gives a default one, so a first
// run starts without orders.
template <class T>
T ReadStoreFile(const std::filesystem::path& path) {
    std::ifstream file(path);
    const std::string text(std::istreambuf_iterator<char>(file), {});
    return ReadOwn(path, [&] { return foundation::Json::DeserializeOrNone<T>(text).value_or(T{}); });
}

}  // namespace

void StandInStore::Record::Describe(engine::Fields& f) {
    // These keys stand in the orders' file, so renaming one cuts it off from the files already
    // written.
    f("transaction-id", transactionId)("product-id", productId)("account-id", accountId);
    f("state", state, engine::FieldStyle::ByName)("fulfilled", isFulfilled);
}

void StandInStore::Catalogue::Describe(engine::Fields& f) {
    f("currency-code", currencyCode)("currency-sign", currencySign)("prices", prices)("shipped-with-app", shippedWithApp);
}

// Members are initialised in the order of their declaration, so m_file must stay declared before
// m_orders, which is read from it. With the player's data in /data/player, the file is
// /data/StandInStore.json.
StandInStore::StandInStore(engine::Engine& engine, TestSheets& sheets)
    : m_engine(engine),
      m_sheets(sheets),
      m_file(std::filesystem::path(engine.GetFolders().PersistentData()).parent_path() / "StandInStore.json"),
      m_catalogue(ReadStoreFile<Catalogue>(std::filesystem::path(ContentFiles::ProjectFolder()) / "store/catalogue.json")),
      m_orders(ReadStoreFile<engine::List<Record>>(m_file)) {}

engine::Task<> StandInStore::InitialiseCloudServices(std::string) { co_await engine::NextFrame(); }

engine::Task<> StandInStore::Connect() {
    co_await engine::NextFrame();
    if (failsToConnect) throw engine::Error("The store isn't ready");
    for (const Record& order : m_orders) {
        // Starting the question inside the loop doesn't disturb the list: AskForApproval has a
        // copy of the order, and changes the list only after its sheet is answered.
        if (order.state == OrderState::Deferred) AskForApproval(order);
    }
}

engine::List<inventory::ProductDefinition> StandInStore::DefaultCatalogue() const {
    engine::List<inventory::ProductDefinition> definitions;
    for (const std::string& id : m_catalogue.shippedWithApp) definitions.Add({id, id});
    return definitions;
}

engine::Task<> StandInStore::FetchProducts(engine::List<inventory::ProductDefinition> definitions) {
    co_await engine::NextFrame();
    if (failsToFetchProducts) throw engine::Error("The store didn't answer");
    const auto hasNoId = [](const inventory::ProductDefinition& definition) { return definition.StoreSpecificId.empty(); };
    // One empty id refuses the whole question, before any product is added.
    if (std::ranges::any_of(definitions, hasNoId)) throw engine::Error("The store refuses a question about a product without an id");
    for (const inventory::ProductDefinition& definition : definitions) {
        // Products without a price are left out silently. The price is checked by the store's id
        // but the product is kept by its own, which ProductOf later looks up, so that one needs a
        // price as well.
        if (m_catalogue.prices.Contains(definition.StoreSpecificId)) m_fetched.Add(definition.Id);
    }
}

std::optional<inventory::StoreProduct> StandInStore::FindProduct(const std::string& id) const {
    return m_fetched.Contains(id) ? std::optional(ProductOf(id)) : std::nullopt;
}

void StandInStore::Purchase(const inventory::StoreProduct& product) {
    // This failure reaches the caller as an exception. The others come later as events, since
    // AskHowItGoes first waits a frame.
    if (failsToPurchase) throw engine::Error("The store has hung up");
    AskHowItGoes(product.Definition.Id);
}

engine::Task<> StandInStore::AskHowItGoes(std::string productId) {
    using enum inventory::PurchaseFailureReason;
    co_await engine::NextFrame();
    // Made before the sheet opens, so the order keeps the account that was set then, even if
    // another is set during the question.
    const Record order{foundation::NewGuid(), productId, m_accountId};
    // An order that is deferred, or paid but not confirmed, blocks another purchase of its
    // product. A confirmed one doesn't, so the product can be bought again.
    const auto isOpen = [&](const Record& other) { return other.productId == productId && other.state != OrderState::Confirmed; };
    if (std::ranges::any_of(m_orders, isOpen)) co_return PurchaseFailed(OrderOf(order), ExistingPurchasePending);

    const std::string outcome = co_await m_sheets.Show({"Store",
                                                        productId + " for " + ProductOf(productId).LocalizedPriceString,
                                                        k_noMoneyMoves,
                                                        {"Pay", "Cancel", "Decline", "Defer", "No connection", "Never answer"}});
    // Kept before the game hears of it, because Confirm and NotifyFulfillment throw for an order
    // that isn't in the list.
    if (outcome == "Pay") Keep(order, OrderState::Paid);
    if (outcome == "Defer") Keep(order, OrderState::Deferred);
    co_await engine::NextFrame();

    if (outcome == "Pay") {
        // With the answer lost, the paid order still stands in the list, where FetchPurchases and
        // a restore find it.
        if (!losesAnswers) PurchasePending(OrderOf(order));
    } else if (outcome == "Defer") {
        PurchaseDeferred(OrderOf(order));
        AskForApproval(order);
    } else if (outcome != "Never answer") {
        // "No connection" is what remains for the last reason. "Never answer" gets no event at
        // all, and leaves no order behind.
        PurchaseFailed(OrderOf(order), outcome == "Cancel" ? UserCancelled : outcome == "Decline" ? PaymentDeclined : StoreNotConnected);
    }
}

// Takes the order by value, since the list may move or lose its records during the waits.
engine::Task<> StandInStore::AskForApproval(Record order) {
    co_await engine::Delay(m_engine.Clock(), timeUntilApproval);
    const std::string outcome =
        co_await m_sheets.Show({"Store", order.productId + " waits for an approval", k_noMoneyMoves, {"Approve", "Reject"}});
    if (outcome == "Approve") {
        Keep(order, OrderState::Paid);
        if (!losesAnswers) PurchasePending(OrderOf(order));
    } else {
        // A rejected order leaves the list and the file before the game is told, so the handler
        // can already buy the product again.
        std::erase_if(m_orders, [&](const Record& other) { return other.transactionId == order.transactionId; });
        Save();
        PurchaseFailed(OrderOf(order), inventory::PurchaseFailureReason::PaymentDeclined);
    }
}

engine::Task<engine::List<inventory::Order>> StandInStore::FetchPurchases() {
    co_await engine::NextFrame();
    engine::List<inventory::Order> paid;
    for (const Record& order : m_orders) {
        if (order.state == OrderState::Paid) paid.Add(OrderOf(order));
    }
    co_return paid;
}

void StandInStore::Confirm(const inventory::Order& order) {
    // A lost confirmation leaves the order Paid, so FetchPurchases goes on returning it and its
    // product stays blocked.
    if (!losesConfirmations) Keep(Find(order.Info.TransactionId), OrderState::Confirmed);
}

void StandInStore::NotifyFulfillment(const std::string& transactionId) {
    // Fulfilment is a mark beside the state; it doesn't confirm the order.
    Find(transactionId).isFulfilled = true;
    Save();
}

engine::Task<> StandInStore::RestoreTransactions() {
    const std::string outcome = co_await m_sheets.Show({"Store", "Restore earlier purchases?", k_noMoneyMoves, {"Restore", "Fail"}});
    if (outcome == "Fail") throw engine::Error("The purchases couldn't be restored");
    // FetchPurchases builds a list of its own, so a handler may confirm orders during the loop.
    for (const inventory::Order& order : co_await FetchPurchases()) PurchasePending(order);
}

void StandInStore::Keep(Record order, OrderState state) {
    // A new order is added once. For one already listed, as after an approval, only the state
    // changes and the fulfilled mark stays.
    if (std::ranges::count(m_orders, order.transactionId, &Record::transactionId) == 0) m_orders.Add(order);
    Find(order.transactionId).state = state;
    Save();
}

// The reference holds only until the list next grows or shrinks.
StandInStore::Record& StandInStore::Find(const std::string& transactionId) {
    const auto found = std::ranges::find(m_orders, transactionId, &Record::transactionId);
    if (found == m_orders.end()) throw engine::Error("The store has no order " + transactionId);
    return *found;
}

void StandInStore::Save() const {
    const std::string beside = m_file.string() + ".new";
    // The unnamed stream is closed at the end of this statement, so the text is written out before
    // the rename. A run that breaks off during the writing leaves the old file as it was.
    std::ofstream(beside) << foundation::Json::Serialize(m_orders, true);
    std::filesystem::rename(beside, m_file);
}

inventory::StoreProduct StandInStore::ProductOf(const std::string& id) const {
    // The id must have a price in the catalogue. A price of 1.5 with the sign "$" is shown as
    // "$1.50".
    const double price = m_catalogue.prices.At(id);
    return {m_catalogue.currencyCode, price, fmt::format("{}{:.2f}", m_catalogue.currencySign, price), {id, id}};
}

// The account's id comes back in capitals, as from the phones that keep it as a number.
inventory::Order StandInStore::OrderOf(const Record& record) const {
    return {{ProductOf(record.productId)}, {record.transactionId, ReceiptOf(record)}, engine::ToUpper(record.accountId)};
}

// Writes a receipt as the stores do: JSON objects stand in texts, and those in texts again.
std::string StandInStore::ReceiptOf(const Record& record) const {
    // Each level becomes a text inside the next, with its quotes escaped, so a reader has to parse
    // once per level: three times to reach the purchaseToken in the default receipt.
    const auto text = [](engine::Value::Object members) { return engine::WriteJson(std::move(members)); };
    const auto receipt = [&](const char* store, std::string payload) {
        return text({{"Store", store}, {"TransactionID", record.transactionId}, {"Payload", std::move(payload)}});
    };
    // The transaction's id also serves as the receipt's id or token in each form, so all of them
    // lead back to the same order.
    const std::string &id = record.transactionId, &sku = record.productId;
    const auto build = foundation::Build::Data(m_engine.GetAssets());
    switch (build->StoreVendor()) {
        case foundation::StoreVendor::Apple: return receipt("AppleAppStore", foundation::ToBase64(id));
        case foundation::StoreVendor::Amazon:
            return receipt("AmazonApps", text({{"receiptID", id},
                                               {"userID", "tester"},
                                               {"isSandbox", true},
                                               {"productJson", text({{"sku", sku}, {"productType", "CONSUMABLE"}, {"title", sku}})},
                                               {"receiptJson", text({{"receiptId", id}, {"sku", sku}, {"itemType", "CONSUMABLE"}})}}));
        // Every vendor but the two above gets this form.
        default:
            return receipt(
                "GooglePlay",
                text({{"json", text({{"purchaseToken", id}, {"productId", sku}, {"packageName", build->ApplicationIdentifier()}})},
                      {"signature", foundation::ToBase64(id)}}));
    }
}

}  // namespace stand_ins
