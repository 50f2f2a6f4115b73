#pragma once

#include <optional>

namespace promo_play {

// How a request ended. The player is shown name and number, and texts are keyed by the name: neither may change.
enum class RequestResult {
    None,  // also stands for a refusal without a result of its own, so it doesn't mean "not answered yet"
    Success,
    SuccessGameAlreadyInProgress,
    SuccessDocumentsApproved,
    Failed,
    FailedUnknown,
    FailedNoEventActive,
    FailedPlayerNotFound,
    FailedUnauthorised,
    FailedNoAccessToken,
    FailedInvalidState,  // the answer couldn't be read
    FailedServerError,
    FailedNetworkError,
    FailedLimitExceeded,
    FailedToGrantFreeEntries,
    FailedEventIdNotSet,
    FailedInCutoff,
    FailedInGracePeriod,
    FailedInsufficientBalance,
    FailedNoGameInProgress,
    FailedBadRequest,
    FailedNoExternalId,
    FailedPurchaseRejected,
    FailedEventNotFound,
    FailedDocumentsNotMarkedAsRequired,
    FailedDocumentApprovalFailed,
    FailedTermsAndConditions,
    FailedGeoBlocked,
    FailedNoVpn,
    FailedDocumentsNotApproved,
    FailedGameDoesNotExist,
    FailedEventNotActive,
    FailedUnknownRewardId,
    FailedOutsideRedemptionPeriod,
    FailedInsufficientAmount,
    FailedMissingPlayerEmail,
    FailedInvalidEventConfiguration,
    FailedInternalServerError,
    FailedInvalidEmail,
    FailedEmailConcurrentlyModified,
    FailedEmailInUse,
    FailedPlayerAlreadyHasEmail,
    FailedPurchaseModified,
    FailedPurchaseIsCancelled,
    FailedPurchaseLimitsExceeded,
    FailedPurchaseInvalid,
    FailedForbidden,
    FailedValidationError,
};

constexpr bool IsAnySuccess(RequestResult result) {
    return result >= RequestResult::Success && result <= RequestResult::SuccessDocumentsApproved;
}

// The answer to a request: const auto [result, balance] = co_await …; The value is empty unless the request succeeded.
template <class T>
struct Answer {
    RequestResult result{};
    T value{};
};

template <class T>
using RecordAnswer = Answer<std::optional<T>>;

}  // namespace promo_play
