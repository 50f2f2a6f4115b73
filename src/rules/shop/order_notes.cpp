#include "rules/shop/order_notes.h"

#include "engine/data/fields.h"
#include "rules/account/account_parts.h"

namespace shop {

static const account::SavedPart<OrderNotes> s_savedOrderNotes{"OrderNotes", account::k_noBelongings};

void SellingOffer::Describe(engine::Fields& f) {
    f("Context", context)("Name", name)("SecondsLeft", secondsLeft)("SecondsTaken", secondsTaken);
}

OrderNote OrderNote::Of(const ShopItem& item, inventory::StoreProduct product, account::RewardContextProvider context) {
    OrderNote note{.product = std::move(product), .context = std::move(context)};
    static_cast<ShopItem&>(note.goods) = item;
    note.goods.prerequisites = {};  // cleared, as the player met the conditions when he bought the goods
    const auto* const bundle = dynamic_cast<const BundleShopItemWithPromoPlayExtra*>(&item);
    note.tickets = bundle ? bundle->TryGetNumberOfTokens().value_or(0) : 0;
    note.order.PromotionalEvent = note.tickets > 0 ? bundle->Event() : "";
    return note;
}

ShopItemPtr OrderNote::Item(bool withTickets) const {
    return std::make_shared<BundleShopItemWithPromoPlayExtra>(goods, withTickets ? tickets : 0);
}

void OrderNote::Describe(engine::Fields& f) {
    f("Goods", goods)("LiveEvent", goods.liveEvent)("Tickets", tickets)("Product", product)("Order", order);
    f("Place", context.AnalyticsContext)("ClaimSource", context.ClaimSource)("Reason", context.CurrencyChangeReason);
    f("Offer", offer)("IsDelivered", isDelivered)("ClosedFor", closedFor);
}

void OrderNotes::Begin(OrderNote attempt) {
    const std::string& productId = attempt.product.Definition.Id;
    if (const auto last = Find(productId, {})) {
        OrderNote kept = *last;
        DropAttempts(productId);
        notes.Add(std::move(kept));
    }
    notes.Add(std::move(attempt));
}

engine::Maybe<const OrderNote> OrderNotes::Find(const std::string& productId, const std::string& transactionId) const {
    for (const std::string& transaction : {transactionId, std::string()}) {
        const auto found = std::find_if(notes.rbegin(), notes.rend(), [&](const OrderNote& note) {
            return note.product.Definition.Id == productId && note.order.TransactionId == transaction;
        });
        if (found != notes.rend()) return *found;
    }
    return {};
}

bool OrderNotes::TryName(const std::string& productId, const std::string& transactionId) {
    const auto note = Find(productId, transactionId);
    if (!note) return false;
    notes[static_cast<std::size_t>(note.Get() - notes.data())].order.TransactionId = transactionId;
    return true;
}

void OrderNotes::Remove(const std::string& productId, const std::string& transactionId) {
    if (const auto note = Find(productId, transactionId)) notes.erase(notes.begin() + (note.Get() - notes.data()));
}

void OrderNotes::Close(const std::string& productId, const std::string& transactionId) {
    Remove(productId, transactionId);
    DropAttempts(productId);
}

void OrderNotes::DropAttempts(const std::string& productId) {
    while (Find(productId, {})) Remove(productId, {});
}

int OrderNotes::TicketsToCome(const std::string& event) const {
    int tickets = 0;
    for (const OrderNote& note : notes) tickets += note.isDelivered && note.order.PromotionalEvent == event ? note.tickets : 0;
    return tickets;
}

void OrderNotes::Describe(engine::Fields& f) { f("Notes", notes); }

}  // namespace shop
