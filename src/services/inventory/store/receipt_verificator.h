#pragma once

#include <functional>

#include "engine/base/ref.h"
#include "services/inventory/store/store_platform.h"

namespace inventory {

// What came of checking a receipt. All but FAILED complete a purchase. Only the first two are verdicts: whoever gives something for the
// order can be asked again after the others.
enum class VerificationState { PASSED, FAILED, UNKNOWN, NOT_VERIFIED };

// Somebody who has a say in whether a paid order counts.
class IiapReceiptVerificator {
public:
    using Verdict = std::function<void(VerificationState state, int responseCode)>;

    virtual ~IiapReceiptVerificator() = default;

    // Judges an order. It calls back exactly once, at once or later, and turns its own failures into NOT_VERIFIED.
    virtual engine::Task<> VerifyPurchase(StoreProduct product, OrderInfo order, Verdict callback) = 0;
};

// Stands in for a verifier that is connected later. Until then every order is refused.
class VerifyPurchaseConnector : public engine::Living, public IiapReceiptVerificator {
public:
    void ConnectTo(engine::Maybe<IiapReceiptVerificator> verifier) { m_connectedObject = verifier; }
    engine::Task<> VerifyPurchase(StoreProduct product, OrderInfo order, Verdict callback) override;

private:
    engine::Maybe<IiapReceiptVerificator> m_connectedObject;
};

}  // namespace inventory
