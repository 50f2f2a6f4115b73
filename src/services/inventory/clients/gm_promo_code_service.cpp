/*
 * Asks the backend about a promo code and claims it, turning each answer into a PromoCodeStatus.
 * Both calls use the same path for the code, with "/claim" added for claiming. The status has two
 * sources: client error codes go through FromGmErrorClientCode, and FromHttpStatus serves where no
 * such code applies. 404 and, for claiming, 422 are declared as expected, since they carry a
 * result.
 */
#include "services/inventory/clients/gm_promo_code_service.h"

#include "engine/data/fields.h"
#include "kit/foundation/codecs/url.h"
#include "services/backend/core/service_base.h"

namespace inventory {

namespace {

struct Claimable {
    int claimableStatus = 0;  // a client error code, or 0

    void Describe(engine::Fields& f) { f("claimableStatus", claimableStatus); }
};

struct PromoCode {
    engine::Value payload;
    PromoCodeData::Period timing;

    // The period's two ends lie beside the payload in the JSON, not in an object of their own.
    void Describe(engine::Fields& f) { f("payload", payload)("startTime", timing.Start)("endTime", timing.End); }
};

struct PromoCodeDetailsResponse : backend::BaseResponse {
    static constexpr const char* k_contentType = "application/vnd.quorvel.promo-codes.promo-code.v1+json";

    std::optional<Claimable> claimable;
    std::optional<PromoCode> promoCode;

    void Describe(engine::Fields& f) { f("claimable", claimable)("promoCode", promoCode); }
};

struct ClaimPromoCodeResponse : backend::BaseResponseWithErrors {
    void Describe(engine::Fields&) {}
};

std::string PromoCodeEndpoint(std::string_view code) { return "/promo-codes/code-id/" + foundation::PathSegment(code); }

PromoCodeStatus FromGmErrorClientCode(int code) {
    switch (code) {
        case 1001: return PromoCodeStatus::UnclaimableAlreadyClaimed;
        case 1002:
        case 1004: return PromoCodeStatus::InvalidPromoCode;
        case 1003: return PromoCodeStatus::UnclaimableNoRemainingUses;
        case 1005: return PromoCodeStatus::UnclaimableExpired;
        default: return PromoCodeStatus::Undefined;
    }
}

// The result for an answer without a client error code.
PromoCodeStatus FromHttpStatus(int status) {
    // A success such as 200 also ends up as Undefined here, so Claim handles 204 beforehand and
    // GetDetails overwrites the result afterwards.
    if (status == 0 || status == 401) return PromoCodeStatus::ServerNotReachable;
    return status == 404 ? PromoCodeStatus::InvalidPromoCode : PromoCodeStatus::Undefined;
}

}  // namespace

engine::Task<PromoCodeData> GmPromoCodeService::GetDetails(std::string promoCode) {
    auto route = m_service.Route(backend::RouteKeys::GetPromoCodeDetails, backend::MethodType::GET, PromoCodeEndpoint(promoCode));
    route.AddAcceptHeaders({PromoCodeDetailsResponse::k_contentType}).AddExpectedErrors({404});
    const auto response = co_await m_service.PerformManagedRoute<PromoCodeDetailsResponse>(route.Build());
    // Just the fallback: if the answer has a claimable part, that decides. Its code 0 means
    // Claimable, and 1005 gives UnclaimableExpired.
    PromoCodeData data{FromHttpStatus(response.StatusCode)};
    if (const auto& claimable = response.claimable) {
        data.Status = claimable->claimableStatus == 0 ? PromoCodeStatus::Claimable : FromGmErrorClientCode(claimable->claimableStatus);
    }
    // Copied whatever the status is, so an expired code can still carry its payload and period.
    if (response.promoCode) {
        data.Payload = response.promoCode->payload;
        data.Timing = response.promoCode->timing;
    }
    co_return data;
}

engine::Task<PromoCodeStatus> GmPromoCodeService::Claim(std::string promoCode) {
    auto route = m_service.Route(backend::RouteKeys::PutClaimPromoCode, backend::MethodType::PUT, PromoCodeEndpoint(promoCode) + "/claim");
    const auto response = co_await m_service.PerformManagedRoute<ClaimPromoCodeResponse>(route.AddExpectedErrors({404, 422}).Build());
    if (response.StatusCode == 204) co_return PromoCodeStatus::Claimed;
    const auto error = response.GetFirstError();
    // A 422 without any error falls back to the HTTP status and gives Undefined; a 404 gives
    // InvalidPromoCode even if it lists an error.
    co_return response.StatusCode == 422 && error ? FromGmErrorClientCode(error->clientCode) : FromHttpStatus(response.StatusCode);
}

}  // namespace inventory
