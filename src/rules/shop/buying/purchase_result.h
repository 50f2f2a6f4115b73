#pragma once

#include <memory>

namespace shop {

struct ShopItem;

// The better ones first.
enum class PurchaseResultTypeEnum { None, Succeeded, Failed, Deferred, Offline };

// The screen from which a purchase was begun.
class IGameIapDelegateHandler {
public:
    virtual ~IGameIapDelegateHandler() = default;

    // Before a success. It is less than was asked for when the partner has refused a bundle's tickets.
    virtual void OnItemCredited(std::shared_ptr<const ShopItem>) {}
    virtual void OnPurchaseResult(PurchaseResultTypeEnum result) = 0;
};

}  // namespace shop
