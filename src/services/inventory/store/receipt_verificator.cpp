/*
 * Passes an order on to the connected verifier, or refuses it at once with response code 0 without
 * one.
 */
#include "services/inventory/store/receipt_verificator.h"

namespace inventory {

engine::Task<> VerifyPurchaseConnector::VerifyPurchase(StoreProduct product, OrderInfo order, Verdict callback) {
    if (m_connectedObject) {
        co_await m_connectedObject->VerifyPurchase(std::move(product), std::move(order), std::move(callback));
    } else {
        callback(VerificationState::FAILED, 0);
    }
}

}  // namespace inventory
