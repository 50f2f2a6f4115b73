#pragma once

#include <optional>
#include <string>

// What the shop tells of itself.
namespace analytics {

// The three signals of a purchase, in the order in which they are fired.
struct RevenueSignal {
    std::string ProductID;
    std::string Context;
    std::string CurrencyCode;  // the currency of the store's price
    double CurrencyValue = 0;
    int Quantity = 1;
    std::string RevenueType;  // the currency of Price: dollars where there is a rate
    double Price = 0;
    std::string TransactionId;
    std::string PackId;
    int CoinsAdded = 0;
    std::string Receipt;
};

struct PurchaseSignal {
    std::string TransactionId;
    double Value = 0;                     // in dollars
    std::optional<std::string> Currency;  // dollars; none without a rate for the store's currency
    std::string ItemId;
    std::string ItemName;
};

struct StorePurchaseSignal {
    std::string ProductID;
    std::string Context;
    std::string CurrencyCode;
    double CurrencyValue = 0;
    int Quantity = 1;
    std::string TransactionId;
};

struct ShopInteractionSignal {
    std::string Context;
    std::string Source;
};

// The player has left a screen that sells.
struct StoreInteractionSignal {
    std::string Context;
    std::string Outcome;
    int TimeSpent = 0;  // in seconds
};

struct OfferPopupShownSignal {
    std::string Context;
    std::string Outcome;
    std::string OfferName;
    int OfferTime = 0;  // seconds for which the offer still runs
    std::string ProductId;
    int TimeTaken = 0;  // seconds since the popup opened
};

}  // namespace analytics
