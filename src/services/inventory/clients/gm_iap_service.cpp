/*
 * Sends a purchase's receipt to the backend for checking and looks up the backend's ids of store
 * products. Verify runs the whole path: it validates the receipt, fetches the store item, picks
 * the link for the receipt's store and puts the receipt to that link's path. One table, k_forms,
 * tells per store which link, content type and receipt fields apply; validation and sending both
 * read it, so they agree on the fields. A refusal made here comes back as a response with
 * k_statusCodeError.
 */
#include "services/inventory/clients/gm_iap_service.h"

#include "engine/data/fields.h"
#include "kit/foundation/codecs/url.h"
#include "kit/foundation/records/lenient_list.h"
#include "services/backend/core/service_base.h"

namespace inventory {

namespace {

using Receipt = ReceiptVerificationModel;

// How one store's receipts are sent.
struct ReceiptForm {
    // One field of the receipt: name goes into error messages, key into the JSON body, and value
    // points to the string in ReceiptVerificationModel.
    struct Member {
        const char* name;
        const char* key;
        std::string Receipt::* value;
    };

    std::string_view storeId;
    const char* linkRel;
    const char* contentType;
    std::vector<Member> members;
};

const ReceiptForm* ReceiptFormOf(std::string_view storeId) {
    // Static, so the pointers handed out stay valid. A new store needs an entry here; without one
    // its receipts are refused for an unknown storeId.
    static const ReceiptForm k_forms[] = {
        {GmIapService::k_storeApple,
         "apple-unity-purchases",
         "application/vnd.quorvel.store-items.apple-iap-verification.v2+json",
         {{"transactionId", "transaction-id", &Receipt::transactionId}, {"receipt", "receipt-data", &Receipt::receipt}}},
        {GmIapService::k_storeGoogle,
         "google-purchases",
         "application/vnd.quorvel.store-items.google-iap-verification.v1+json",
         {{"purchaseToken", "purchase-token", &Receipt::purchaseToken}}},
        {GmIapService::k_storeAmazon,
         "amazon-purchases",
         "application/vnd.quorvel.store-items.amazon-iap-verification.v1+json",
         {{"userId", "amazon-user-id", &Receipt::userId}, {"receiptId", "receipt-id", &Receipt::receiptId}}},
    };
    const auto found = std::ranges::find(k_forms, storeId, &ReceiptForm::storeId);
    return found == std::end(k_forms) ? nullptr : found;
}

backend::ResponseLinks RefusedHere(std::string message) {
    return backend::BaseResponse::BuildErrorResponse<backend::ResponseLinks>(GmIapService::k_statusCodeError, std::move(message));
}

}  // namespace

ReceiptValidationModel ReceiptVerificationModel::Validate() const {
    if (storeItemUuid.empty()) return {"storeItemUuid is missing"};
    if (storeId.empty()) return {"storeId is missing"};
    const ReceiptForm* form = ReceiptFormOf(storeId);
    if (!form) return {"unknown storeId " + storeId};
    // Stops at the first empty field in the table's order: a Google receipt without its token
    // yields "purchaseToken is missing".
    for (const ReceiptForm::Member& member : form->members) {
        // The parentheses are needed, since ->* binds more weakly than the call of empty().
        if ((this->*member.value).empty()) return {std::string(member.name) + " is missing"};
    }
    return {};
}

std::string ReceiptVerificationModel::GetLinkRel() const {
    const ReceiptForm* form = ReceiptFormOf(storeId);
    return form ? form->linkRel : "";
}

std::string ReceiptVerificationModel::GetAcceptHeader() const { return ReceiptFormOf(storeId) ? "application/json" : ""; }

void IapGetStoreListResponse::StoreItem::Describe(engine::Fields& f) { f("id", id)("iap-app-ids", iapAppIds); }

void IapGetStoreListResponse::Describe(engine::Fields& f) { f("store-items", storeItems, foundation::LenientList(storeItems)); }

engine::Task<std::optional<std::string>> GmIapService::GetProductUuid(std::string productName, std::string store) {
    // Answers without a request when there is no store to look under.
    if (store.empty()) co_return std::nullopt;
    auto route = m_service.Route(backend::RouteKeys::GetStoreList, backend::MethodType::GET, "/store-items");
    route.AddAcceptHeaders({IapGetStoreListResponse::k_contentType});
    const auto list = co_await m_service.PerformManagedRoute<IapGetStoreListResponse>(route.Build());
    for (const auto& item : list.storeItems) {
        const std::string* product = item.iapAppIds.Find(store);
        // The product name must match exactly under this store; an item without an id for the
        // store is passed over.
        if (product && *product == productName) co_return item.id;
    }
    co_return std::nullopt;
}

// Not a coroutine, so the reference is read before the task is returned.
engine::Task<backend::ResponseLinks> GmIapService::GetStoreItem(const std::string& storeItemUuid) {
    auto route = m_service.Route(backend::RouteKeys::GetStoreItem, backend::MethodType::GET,
                                 "/store-items/" + foundation::PathSegment(storeItemUuid));
    route.AddAcceptHeaders({"application/vnd.quorvel.store-items.store-item.v1+json"});
    return m_service.PerformManagedRoute<backend::ResponseLinks>(route.Build());
}

engine::Task<backend::ResponseLinks> GmIapService::Verify(ReceiptVerificationModel model) {
    const ReceiptValidationModel validation = model.Validate();
    if (!validation.Valid()) {
        co_return RefusedHere("Verification Error. The passed ReceiptVerificationModel is invalid: " + validation.errorMessage);
    }
    // Only the links are looked at, not the status of the fetch: an item without the right link
    // ends in the refusal below.
    const auto link = TryGetVerificationLink(co_await GetStoreItem(model.storeItemUuid), model.GetLinkRel());
    if (!link) co_return RefusedHere("Verification Error. \"" + model.GetLinkRel() + "\" link not found for player.");
    co_return co_await PutIapVerification(model, *link);
}

engine::Task<backend::ResponseLinks> GmIapService::PutIapVerification(ReceiptVerificationModel model, std::string verificationLink) {
    // Looked up again because this method can be called without Verify. Empty receipt fields
    // aren't checked here and go out as they are.
    const ReceiptForm* form = ReceiptFormOf(model.storeId);
    if (!form) co_return RefusedHere("Unknown appstore \"" + model.storeId + "\"");
    const auto link = foundation::Url::Parse(verificationLink);
    if (!link) co_return RefusedHere("Verification Error. The link is no address: " + verificationLink);

    engine::Value body;
    // A Google receipt becomes an object with the single key purchase-token; an Apple one has
    // transaction-id and receipt-data.
    for (const ReceiptForm::Member& member : form->members) body.Set(member.key, model.*member.value);
    auto route = m_service.Route(backend::RouteKeys::PutIapVerification, backend::MethodType::PUT, link->path);
    route.AddAcceptHeaders({model.GetAcceptHeader()});
    co_return co_await m_service.PerformManagedRoute<backend::ResponseLinks>(route.Build(), {form->contentType, engine::WriteJson(body)});
}

std::optional<std::string> GmIapService::TryGetVerificationLink(const backend::ResponseLinks& storeItem, std::string_view linkRel) {
    // An empty href stands for a missing link and becomes nullopt.
    const std::string href = backend::FindHref(storeItem.links, linkRel);
    return href.empty() ? std::nullopt : std::optional(href);
}

}  // namespace inventory
