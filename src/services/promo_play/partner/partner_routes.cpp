#include "services/promo_play/partner/partner_routes.h"

#include "engine/data/fields.h"
#include "services/backend/transport/http_response.h"
#include "services/promo_play/try_deserialise.h"

namespace promo_play {

namespace {

using Reason = ZendryErrorCode;
using Means = RequestResult;
using Reasons = std::map<Reason, Means>;

// Adds the reasons for refusals that all routes of an event have in common.
Reasons WithEventReasons(Reasons own) {
    own.insert({{Reason::UnknownError, Means::FailedUnknown},
                {Reason::PromotionalEventNotActive, Means::FailedEventNotActive},
                {Reason::PromotionalEventDoesNotExist, Means::FailedEventNotFound}});
    return own;
}

Reasons EntryReasons() {
    return WithEventReasons({{Reason::EntryGeoBlocked, Means::FailedGeoBlocked},
                             {Reason::EntryLegalDocumentedNotApproved, Means::FailedDocumentsNotApproved},
                             {Reason::EntryGameDoesNotExist, Means::FailedGameDoesNotExist},
                             {Reason::EventVpnBlocked, Means::FailedNoVpn}});
}

}  // namespace

void ErrorProblemDetails::Describe(engine::Fields& f) { f("error", error, engine::FieldStyle::Required)("isRetryable", isRetryable); }

RequestResult PartnerRoute::ResultOfFailure(const backend::HttpResponse& response) const {
    if (!response.NetworkSuccess()) return RequestResult::FailedNetworkError;
    if (const auto problem = TryDeserialise<ErrorProblemDetails>(response.Body)) {
        if (errors.contains(problem->error)) return errors.at(problem->error);
        if (otherErrors) return *otherErrors;
    }
    return statuses.contains(response.ResultCode) ? statuses.at(response.ResultCode) : otherStatuses;
}

const PartnerRoute PartnerRoutes::k_eventInfo{
    .method = "GET",
    .token = PartnerRoute::Token::None,
    .neverRetried = {403, 404, 409, 410, 422},
    .errors = EntryReasons(),
    .otherErrors = Means::None,
    .statuses = {{404, Means::FailedNoEventActive},
                 {409, Means::FailedEventNotActive},
                 {410, Means::FailedEventNotFound},
                 {422, Means::FailedNoEventActive},
                 {500, Means::FailedServerError}},
    .otherStatuses = Means::None,
};

const PartnerRoute PartnerRoutes::k_entry{
    .method = "GET",
    .token = PartnerRoute::Token::Required,
    .neverRetried = {401, 403, 404, 409, 410, 412},
    .errors = EntryReasons(),
    .otherErrors = Means::None,
    .statuses = {{401, Means::FailedUnauthorised}, {404, Means::FailedNoEventActive}, {500, Means::FailedServerError}},
    .otherStatuses = Means::None,
};

const PartnerRoute PartnerRoutes::k_amoeState{
    .method = "GET",
    .token = PartnerRoute::Token::Required,
    .neverRetried = {401, 403, 404, 409, 410, 422},
    .errors = WithEventReasons({}),
    .statuses = {{401, Means::FailedUnauthorised},
                 {403, Means::FailedGeoBlocked},
                 {404, Means::FailedPlayerNotFound},
                 {422, Means::FailedNoEventActive},
                 {500, Means::FailedServerError}},
    .otherStatuses = Means::None,
};

const PartnerRoute PartnerRoutes::k_amoeRequest{
    .method = "POST",
    .token = PartnerRoute::Token::Required,
    .neverRetried = {401, 403, 404, 409, 410, 412, 422},
    .errors = WithEventReasons({{Reason::AmoeConcurrentModification, Means::FailedUnknown},
                                {Reason::AmoeLimitExceeded, Means::FailedLimitExceeded},
                                {Reason::AmoeError, Means::FailedUnknown}}),
    .statuses = {{401, Means::FailedUnauthorised},
                 {403, Means::FailedGeoBlocked},
                 {404, Means::FailedPlayerNotFound},
                 {422, Means::FailedToGrantFreeEntries},
                 {500, Means::FailedToGrantFreeEntries}},
    .otherStatuses = Means::None,
};

const PartnerRoute PartnerRoutes::k_redemption{
    .method = "POST",
    .token = PartnerRoute::Token::Required,
    // A redemption isn't repeated when the partner gave no answer of its own (0, 502, 504): the set may be redeemed already, and a
    // repeat would take the next one.
    .neverRetried = {0, 401, 409, 410, 422, 502, 504},
    .timeoutSeconds = 30,  // longer than usual, as the partner orders a gift card during the request
    .errors = WithEventReasons({{Reason::PlayerNotFound, Means::FailedPlayerNotFound},
                                {Reason::InternalServerError, Means::FailedInternalServerError},
                                {Reason::UnknownRewardId, Means::FailedUnknownRewardId},
                                {Reason::OutsideRedemptionPeriod, Means::FailedOutsideRedemptionPeriod},
                                {Reason::InsufficientAmount, Means::FailedInsufficientAmount},
                                {Reason::MissingPlayerEmail, Means::FailedMissingPlayerEmail},
                                {Reason::InvalidEventConfiguration, Means::FailedInvalidEventConfiguration}}),
    .otherErrors = Means::None,
    .statuses = {{401, Means::FailedUnauthorised}, {409, Means::FailedEventNotActive}, {410, Means::FailedEventNotFound}},
    .otherStatuses = Means::FailedUnknown,
};

const PartnerRoute PartnerRoutes::k_email{
    .method = "PUT",
    .token = PartnerRoute::Token::Required,
    .neverRetried = {400, 401, 404, 409, 422},
    .errors = {{Reason::PlayerNotFound, Means::FailedPlayerNotFound},
               {Reason::InternalServerError, Means::FailedInternalServerError},
               {Reason::ConcurrentlyModified, Means::FailedEmailConcurrentlyModified},
               {Reason::InvalidEmail, Means::FailedInvalidEmail},
               {Reason::EmailInUse, Means::FailedEmailInUse},
               {Reason::PlayerAlreadyHasEmail, Means::FailedPlayerAlreadyHasEmail}},
    .otherErrors = Means::None,
    .statuses = {{401, Means::FailedUnauthorised}},
    .otherStatuses = Means::FailedUnknown,
};

const PartnerRoute PartnerRoutes::k_purchaseRestrictions{
    .method = "GET",
    .token = PartnerRoute::Token::AsStored,
    .neverRetried = {400, 401, 403, 404, 409, 410},
    .errors = WithEventReasons({{Reason::ValidationError, Means::FailedValidationError}}),
    .otherErrors = Means::FailedUnknown,
    .statuses = {{400, Means::FailedBadRequest},
                 {401, Means::FailedUnauthorised},
                 {403, Means::FailedForbidden},
                 {404, Means::FailedNoEventActive},
                 {500, Means::FailedServerError}},
    .otherStatuses = Means::FailedUnknown,
};

const PartnerRoute PartnerRoutes::k_purchaseApproval{
    .method = "POST",
    .token = PartnerRoute::Token::AsStored,
    .neverRetried = {400, 401, 403, 404, 409, 410, 412, 422, 429},
    .errors = WithEventReasons({{Reason::PurchaseInvalid, Means::FailedPurchaseInvalid},
                                {Reason::PurchaseLimitsExceeded, Means::FailedPurchaseLimitsExceeded},
                                {Reason::PurchaseModified, Means::FailedPurchaseModified},
                                {Reason::PurchaseIsCancelled, Means::FailedPurchaseIsCancelled}}),
    .statuses = {{401, Means::FailedUnauthorised}, {403, Means::FailedForbidden}},
    .otherStatuses = Means::FailedUnknown,
};

const PartnerRoute PartnerRoutes::k_documentApproval{
    .method = "POST",
    .token = PartnerRoute::Token::AsStored,
    .neverRetried = {400, 401, 403, 409, 410, 422},
    .errors = WithEventReasons({{Reason::ValidationError, Means::FailedValidationError},
                                {Reason::DocumentsNotMarkedAsRequired, Means::FailedDocumentsNotMarkedAsRequired},
                                {Reason::DocumentsApprovalFailed, Means::FailedDocumentApprovalFailed}}),
    .otherErrors = Means::FailedUnknown,
    .statuses = {{400, Means::FailedBadRequest}, {401, Means::FailedUnauthorised}, {403, Means::FailedForbidden}},
    .otherStatuses = Means::FailedUnknown,
};

const PartnerRoute PartnerRoutes::k_gameInit{
    .method = "POST",
    .token = PartnerRoute::Token::Required,
    .neverRetried = {401, 403},
    .statuses = {{401, Means::FailedUnauthorised}, {403, Means::FailedUnauthorised}, {500, Means::Failed}},
    .otherStatuses = Means::FailedUnknown,
};

const PartnerRoute PartnerRoutes::k_gameStart{
    .method = "POST",
    .token = PartnerRoute::Token::Required,
    .neverRetried = {400, 401, 403},
    .statuses = {{400, Means::FailedBadRequest},
                 {401, Means::FailedUnauthorised},
                 {403, Means::FailedInsufficientBalance},
                 {500, Means::Failed}},
    .otherStatuses = Means::FailedUnknown,
};

const PartnerRoute PartnerRoutes::k_gameScratch{
    .method = "POST",
    .token = PartnerRoute::Token::Required,
    .neverRetried = {401},
    .statuses = {{401, Means::FailedUnauthorised}, {500, Means::Failed}},
    .otherStatuses = Means::FailedUnknown,
};

}  // namespace promo_play
