#pragma once

#include "engine/base/date_time.h"
#include "kit/analytics/flow_state_analytics_signal_builder.h"
#include "rules/shop/buying/purchase_result.h"

namespace engine {
class IDeviceClock;
}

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

// Follows one visit to a screen that sells, and tells of its best result.
class ShopAnalyticsSignalBuilder : public FlowStateAnalyticsSignalBuilder {
public:
    ShopAnalyticsSignalBuilder(framework::SignalService& signals, std::string name, std::string context, const engine::IDeviceClock& clock);

    void OnPurchaseResult(shop::PurchaseResultTypeEnum result);

    void OnEntered() override;
    void OnExited() override;

private:
    framework::SignalService& m_signalBus;
    const engine::IDeviceClock& m_clock;
    shop::PurchaseResultTypeEnum m_bestPurchaseResultSeen = shop::PurchaseResultTypeEnum::Offline;
    std::optional<engine::DateTime> m_enteredTime;  // when the player came to the screen; none once the visit was reported
};

}  // namespace analytics
