#pragma once

#include <memory>
#include <optional>
#include <string>

namespace engine {
class Fields;
}

namespace shop {

struct ShopItem;

// What came of a purchase, the better results first.
enum class PurchaseResultTypeEnum { None, Succeeded, Failed, Deferred, Offline };

// A popup that sells one thing, as analytics is told of it.
struct SellingOffer {
    std::string context, name;
    int secondsLeft = 0;   // seconds for which the offer still runs; 0 when it has no end
    int secondsTaken = 0;  // seconds since the popup opened

    void Describe(engine::Fields& f);
};

// The screen from which a purchase was begun.
class IGameIapDelegateHandler {
public:
    virtual ~IGameIapDelegateHandler() = default;

    // What the screen sells; asked when the purchase begins.
    virtual std::optional<SellingOffer> Offer() const { return {}; }
    // Called before a success. The item is less than was asked for when the partner has refused a bundle's tickets.
    virtual void OnItemCredited(std::shared_ptr<const ShopItem>) {}
    virtual void OnPurchaseResult(PurchaseResultTypeEnum result) = 0;
};

}  // namespace shop
