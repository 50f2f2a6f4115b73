#include "rules/shop/order_book.h"

#include "engine/app/preferences.h"
#include "kit/foundation/json.h"
#include "rules/account/facets/order_keys.h"
#include "rules/account/game_account.h"
#include "rules/shop/game_iap_service.h"

namespace shop {

static constexpr const char* k_latestOrders = "LatestOrders";
static constexpr std::size_t k_mostLatestOrders = 50;

// The tag by which an account knows that it has an order's goods. It is saved together with them, so an order whose confirmation
// got lost isn't credited again.
static std::string CreditedTag(const inventory::OrderInfo& order) { return account::k_creditedOrderPrefix + order.TransactionId; }

static std::string ReportedKey(const inventory::OrderInfo& order) { return "ReportedOrder_" + order.TransactionId; }

static OrderNotes ReadLatestOrders(const engine::Preferences& preferences) {
    try {
        return foundation::Json::Deserialize<OrderNotes>(preferences.GetText(k_latestOrders, "{}"));
    } catch (const engine::DataError&) {
        return {};
    }
}

// The note without the order's receipt, which is long.
static OrderNote WithoutReceipt(OrderNote note) {
    note.order = {.TransactionId = note.order.TransactionId, .PromotionalEvent = note.order.PromotionalEvent};
    return note;
}

OrderBook::OrderBook(account::GameAccountProvider& accounts, engine::Preferences& preferences)
    : m_accounts(accounts), m_preferences(preferences), m_onDevice(ReadLatestOrders(preferences)) {}

OrderNotes& OrderBook::InGame() const { return m_accounts.Account().Saved<OrderNotes>(); }

void OrderBook::SaveOnDevice() {
    auto& latest = m_onDevice.notes;
    if (latest.size() > k_mostLatestOrders) latest.erase(latest.begin(), latest.end() - k_mostLatestOrders);
    m_preferences.Set(k_latestOrders, foundation::Json::Serialize(m_onDevice));
    m_preferences.Save();
}

void OrderBook::Begin(const OrderNote& attempt) {
    m_onDevice.Begin(attempt);
    SaveOnDevice();
    InGame().Begin(attempt);
}

void OrderBook::Name(const std::string& productId, const std::string& transactionId) {
    if (InGame().TryName(productId, transactionId)) m_accounts.Account().SaveEverywhere();
    if (m_onDevice.TryName(productId, transactionId)) SaveOnDevice();
}

void OrderBook::Forget(const std::string& productId, const std::string& transactionId) {
    InGame().Remove(productId, transactionId);
    m_accounts.Account().SaveEverywhere();
    const auto attempt = m_onDevice.Find(productId, transactionId);
    if (!attempt || IsReported(attempt->order)) return;  // the store may call an order that was paid long ago a failure
    m_onDevice.Remove(productId, transactionId);
    SaveOnDevice();
}

// The device's note counts most when it names this very order: the game's may be of another attempt.
std::optional<OrderNote> OrderBook::PromiseOf(const std::string& productId, const std::string& transactionId) const {
    const auto onDevice = m_onDevice.Find(productId, transactionId), inGame = InGame().Find(productId, transactionId);
    const auto& note = onDevice && (!inGame || !onDevice->order.TransactionId.empty()) ? onDevice : inGame;
    if (!note) return {};
    OrderNote promise = *note;
    promise.isDelivered = false;
    return promise;
}

bool OrderBook::IsCredited(const inventory::OrderInfo& order) const { return m_accounts.Account().Tags().Contains(CreditedTag(order)); }

void OrderBook::Credit(const OrderNote& promise, bool areTicketsOpen) {
    m_accounts.Account().Tags().Add(CreditedTag(promise.order));
    InGame().Close(promise.product.Definition.Id, promise.order.TransactionId);
    if (!areTicketsOpen) return;
    InGame().notes.Add(promise);
    InGame().notes.back().isDelivered = true;
}

bool OrderBook::IsReported(const inventory::OrderInfo& order) const { return m_preferences.Has(ReportedKey(order)); }

bool OrderBook::TryReport(const OrderNote& promise) {
    if (IsReported(promise.order)) return false;
    m_preferences.Set(ReportedKey(promise.order), true);
    m_onDevice.Close(promise.product.Definition.Id, promise.order.TransactionId);
    m_onDevice.notes.Add(WithoutReceipt(promise));
    SaveOnDevice();
    return true;
}

void OrderBook::Close(const OrderNote& promise, const std::string& player) {
    const auto isIts = [&](const OrderNote& note) { return note.order.TransactionId == promise.order.TransactionId; };
    if (std::ranges::none_of(m_onDevice.notes, isIts)) {
        // The device lacks a note of the order: it was full when the player bought, or he bought on another device.
        m_onDevice.notes.Add(WithoutReceipt(promise));
        m_preferences.Set(ReportedKey(promise.order), true);
    }
    std::ranges::find_if(m_onDevice.notes, isIts)->closedFor = player;
    SaveOnDevice();
}

engine::List<OrderNote> OrderBook::FindMissing(const std::string& player) {
    const bool isNewGame = !m_accounts.Account().ClientSaveTag().Tag();
    engine::List<OrderNote> missing;
    for (OrderNote& note : m_onDevice.notes) {
        if (note.closedFor.empty()) continue;
        // Orders that were closed for a guest belong to the player as whom he has signed in. He may have taken that player's old
        // game, or kept this one.
        const std::string successor = shop::GmIapUserIdProvider::SuccessorOf(note.closedFor, m_preferences);
        const bool isHis = note.closedFor == player || (!player.empty() && successor == player);
        if (IsCredited(note.order)) {
            note.closedFor = player;
        } else if (isHis && isNewGame) {
            note.closedFor.clear();  // a new game in place of a damaged one begins with all that the player owned
        } else if (isHis) {
            missing.Add(note);
        }
    }
    SaveOnDevice();
    return missing;
}

}  // namespace shop
