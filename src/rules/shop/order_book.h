#pragma once

#include "rules/account/game_account_provider.h"
#include "rules/shop/order_notes.h"

namespace engine {
class Preferences;
}

namespace shop {

// Keeps notes of orders: what each was promised to bring, and which game has got it. The notes in the account go wherever the
// player's game goes; those on the device stay, whichever game it holds. So a player who gives up the game that has his goods, or
// their promise, gets them in the other one, also when they aren't on sale any more, or the store has closed the order.
class OrderBook {
public:
    OrderBook(account::GameAccountProvider& accounts, engine::Preferences& preferences);

    // Notes an attempt to buy. The caller saves the account, as the order may be paid in another run.
    void Begin(const OrderNote& attempt);
    // Notes the store's id of the order that the last attempt has led to.
    void Name(const std::string& productId, const std::string& transactionId);
    // Forgets an attempt that has come to nothing.
    void Forget(const std::string& productId, const std::string& transactionId);

    // What the order was promised to bring; none when nobody has noted it.
    std::optional<OrderNote> PromiseOf(const std::string& productId, const std::string& transactionId) const;
    // Whether the game that is played has the order's goods.
    bool IsCredited(const inventory::OrderInfo& order) const;
    // Notes that the game that is played has the order's goods. If the partner has yet to judge its tickets, their promise stays.
    void Credit(const OrderNote& promise, bool areTicketsOpen);
    // Notes that the player has paid for the order. False when that was known: an order can be credited to two games, of which he
    // keeps one.
    bool TryReport(const OrderNote& promise);
    // Notes that the store closes the order, and for whom.
    void Close(const OrderNote& promise, const std::string& player);
    // The player's closed orders whose goods are missing in the game that has just come to this device.
    engine::List<OrderNote> FindMissing(const std::string& player);

    // The notes of open orders in the player's game.
    OrderNotes& InGame() const;

private:
    bool IsReported(const inventory::OrderInfo& order) const;
    void SaveOnDevice();

    account::GameAccountProvider& m_accounts;
    engine::Preferences& m_preferences;
    OrderNotes m_onDevice;  // the last orders that were begun or credited on this device
};

}  // namespace shop
