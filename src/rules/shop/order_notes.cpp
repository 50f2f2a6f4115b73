#include "rules/shop/order_notes.h"

#include "engine/data/fields.h"
#include "kit/foundation/account/base_data.h"

namespace shop {

static constexpr const char* k_notesKey = "ORDER_NOTES";

void SellingOffer::Describe(engine::Fields& f) {
    f("Context", context)("Name", name)("SecondsLeft", secondsLeft)("SecondsTaken", secondsTaken);
}

OrderNote OrderNote::Of(const ShopItem& item, inventory::StoreProduct product, std::string place) {
    OrderNote note{.product = std::move(product), .place = std::move(place)};
    static_cast<ShopItem&>(note.goods) = item;
    note.goods.prerequisites = {};  // they were met
    const auto* const bundle = dynamic_cast<const BundleShopItemWithPromoPlayExtra*>(&item);
    note.tickets = bundle ? bundle->TryGetNumberOfTokens().value_or(0) : 0;
    note.order.PromotionalEvent = note.tickets > 0 ? bundle->Event() : "";
    return note;
}

ShopItemPtr OrderNote::Item(bool withTickets) const {
    return std::make_shared<BundleShopItemWithPromoPlayExtra>(goods, withTickets ? tickets : 0);
}

void OrderNote::Describe(engine::Fields& f) {
    f("Goods", goods)("Tickets", tickets)("Product", product)("Order", order)("Place", place)("Offer", offer)("IsDelivered", isDelivered);
}

OrderNotes::OrderNotes(foundation::IBufferedDataProvider& account) : m_account(account) {
    const std::optional<std::string> stored = account.Strings().TryGetValue(k_notesKey);
    if (stored) engine::Guarded("Order notes", [&] { m_notes = foundation::Json::Deserialize<engine::List<OrderNote>>(*stored); });
}

engine::Maybe<const OrderNote> OrderNotes::Find(const std::string& productId, const std::string& transactionId) const {
    for (const std::string& transaction : {transactionId, std::string()}) {
        const auto found = std::find_if(m_notes.rbegin(), m_notes.rend(), [&](const OrderNote& note) {
            return note.product.Definition.Id == productId && note.order.TransactionId == transaction;
        });
        if (found != m_notes.rend()) return *found;
    }
    return {};
}

void OrderNotes::Add(OrderNote note) {
    m_notes.Add(std::move(note));
    Store();
}

void OrderNotes::Remove(const std::string& productId, const std::string& transactionId) {
    const auto note = Find(productId, transactionId);
    if (!note) return;
    m_notes.erase(m_notes.begin() + (note.Get() - m_notes.data()));
    Store();
}

void OrderNotes::Name(const std::string& productId, const std::string& transactionId) {
    const auto attempt = Find(productId, transactionId);
    if (!attempt) return;
    OrderNote note = *attempt;
    Remove(productId, transactionId);
    note.order.TransactionId = transactionId;
    Add(std::move(note));
}

void OrderNotes::Close(const std::string& productId, const std::string& transactionId) {
    Remove(productId, transactionId);
    while (Find(productId, {})) Remove(productId, {});
}

void OrderNotes::Store() { m_account.Strings().Set(k_notesKey, foundation::Json::Serialize(m_notes)); }

}  // namespace shop
