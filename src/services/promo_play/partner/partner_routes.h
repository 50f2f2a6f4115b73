#pragma once

#include <map>

#include "engine/base/list.h"
#include "services/backend/transport/http_request.h"
#include "services/promo_play/partner/zendry_error_code.h"
#include "services/promo_play/request_result.h"

namespace backend {
struct HttpResponse;
}

namespace promo_play {

// How one of the partner's routes is called, and what its refusals mean: the same status means something else on each.
struct PartnerRoute {
    enum class Token {
        None,
        Required,  // without a token the request isn't sent
        AsStored,  // the request is sent also without a token, for the partner to refuse
    };

    const char* method;
    Token token;
    engine::List<int> neverRetried;
    std::uint32_t timeoutSeconds = backend::HttpRequest::k_defaultHttpRequestTimeout;

    // The result for each reason that a refusal's body can state. For a reason that isn't listed it is `otherErrors`; if that is
    // empty, the status decides.
    std::map<ZendryErrorCode, RequestResult> errors;
    std::optional<RequestResult> otherErrors;
    std::map<int, RequestResult> statuses;
    RequestResult otherStatuses;

    RequestResult ResultOfFailure(const backend::HttpResponse& response) const;
};

struct PartnerRoutes {
    static const PartnerRoute k_eventInfo, k_entry;
    static const PartnerRoute k_amoeState, k_amoeRequest;
    static const PartnerRoute k_redemption, k_email;
    static const PartnerRoute k_purchaseRestrictions, k_purchaseApproval, k_documentApproval;
    static const PartnerRoute k_gameInit, k_gameStart, k_gameScratch;
};

}  // namespace promo_play
