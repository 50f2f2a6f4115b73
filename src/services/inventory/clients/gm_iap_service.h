#pragma once

#include <optional>

#include "engine/base/ordered.h"
#include "engine/base/task.h"
#include "services/backend/core/responses.h"

namespace backend {
class ServiceBase;
}

namespace inventory {

struct ReceiptValidationModel {
    std::string errorMessage;

    bool Valid() const { return errorMessage.empty(); }
};

// What a store has handed over for a purchase.
struct ReceiptVerificationModel {
    std::string storeId;
    std::string storeItemUuid;
    std::string transactionId, receipt;  // Apple's
    std::string purchaseToken;           // Google's
    std::string receiptId, userId;       // Amazon's

    // Checks whether all that the backend needs is here. If not, the error message names the first thing that is missing.
    ReceiptValidationModel Validate() const;
    // The backend's names for the store; empty for an unknown one.
    std::string GetLinkRel() const;
    std::string GetAcceptHeader() const;
};

struct IapGetStoreListResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/quorvel.store-items.store-item-list.v1+json";

    struct StoreItem {
        std::string id;
        engine::OrderedMap<std::string, std::string> iapAppIds;  // the product's id in each store

        void Describe(engine::Fields& f);
    };

    std::vector<StoreItem> storeItems;

    void Describe(engine::Fields& f);
};

// Has the backend check a store's receipt.
class GmIapService : public engine::Living {
public:
    static constexpr int k_statusCodeError = -1;  // the status of a call that this service refuses without sending it
    static constexpr std::string_view k_storeApple = "apple", k_storeAmazon = "amazon", k_storeGoogle = "google";

    explicit GmIapService(backend::ServiceBase& service) : m_service(service) {}

    // The backend's id of a store's product; none also when the request fails.
    engine::Task<std::optional<std::string>> GetProductUuid(std::string productName, std::string store);
    // Fetches a store's entry, whose links name where its receipts go.
    engine::Task<backend::ResponseLinks> GetStoreItem(const std::string& storeItemUuid);
    // Sends a receipt. The status is the verdict: 204 for a good one.
    engine::Task<backend::ResponseLinks> Verify(ReceiptVerificationModel model);
    // Sends a receipt to the verification's address. Only the link's path counts: a receipt goes to no other host.
    engine::Task<backend::ResponseLinks> PutIapVerification(ReceiptVerificationModel model, std::string verificationLink);

    static std::optional<std::string> TryGetVerificationLink(const backend::ResponseLinks& storeItem, std::string_view linkRel);

private:
    backend::ServiceBase& m_service;
};

}  // namespace inventory
