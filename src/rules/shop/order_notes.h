#pragma once

#include "rules/account/rewards/reward_contexts.h"
#include "rules/shop/buying/purchase_result.h"
#include "rules/shop/shop_items.h"
#include "services/inventory/store/store_platform.h"

namespace shop {

// What the player was promised when he tapped a price. His order brings just that, whenever it is paid and whatever is on sale
// by then.
struct OrderNote {
    Bundle goods;
    int tickets = 0;                         // that come with them
    inventory::StoreProduct product;         // at the price that he saw
    inventory::OrderInfo order;              // as far as the store has told it
    account::RewardContextProvider context;  // where he bought it
    std::optional<SellingOffer> offer;
    bool isDelivered = false;  // but for the tickets, which the partner has yet to judge
    std::string closedFor;     // the player whose game has it, once the store has closed the order; only the device's own notes tell

    static OrderNote Of(const ShopItem& item, inventory::StoreProduct product, account::RewardContextProvider context);
    ShopItemPtr Item(bool withTickets) const;
    void Describe(engine::Fields& f);
};

// The notes of all orders that aren't done with. They are part of the player's account.
struct OrderNotes {
    engine::List<OrderNote> notes;

    // Notes a new attempt. The last one before it that got no order may still be paid, and stays. Older ones go: a player whose store
    // fails would carry them in his saved game for ever.
    void Begin(OrderNote attempt);
    // An order that the store hasn't named before is that of the last attempt: no store takes a second one for a product while
    // another is open.
    engine::Maybe<const OrderNote> Find(const std::string& productId, const std::string& transactionId) const;
    // Notes which order the last attempt got. False when there is no note of it.
    bool TryName(const std::string& productId, const std::string& transactionId);
    void Remove(const std::string& productId, const std::string& transactionId);
    // The tickets of an event that are paid for, and not judged yet.
    int TicketsToCome(const std::string& event) const;
    // Drops the note of an order that is delivered. Attempts that got no order have come to nothing, and go too.
    void Close(const std::string& productId, const std::string& transactionId);

    void Describe(engine::Fields& f);

private:
    void DropAttempts(const std::string& productId);
};

}  // namespace shop
