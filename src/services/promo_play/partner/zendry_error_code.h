/*
 * Pairs the partner's refusal codes with an enum, and declares the record that carries such a code
 * together with a retry flag. The enum and WireTexts belong together: a new reason needs an
 * enumerator as well as a text before an answer that names it can be read. ErrorProblemDetails
 * then holds the typed reason, which the adaptor weighs when it judges a purchase.
 */
#pragma once

#include <array>

#include "engine/base/enum_names.h"

namespace engine {
class Fields;
}

namespace promo_play {

// The partner's reasons for a refusal.
enum class ZendryErrorCode {
    // Has no text in WireTexts, as it isn't a reason that the partner names. As the first
    // enumerator it has the value 0, which is what a value-initialised error holds.
    None,
    PlayerNotFound,
    InternalServerError,
    UnknownError,
    EntryGeoBlocked,
    EntryLegalDocumentedNotApproved,
    EntryGameDoesNotExist,
    EventVpnBlocked,
    ConcurrentlyModified,
    InvalidEmail,
    EmailInUse,
    PlayerAlreadyHasEmail,
    UnknownRewardId,
    OutsideRedemptionPeriod,
    InsufficientAmount,
    MissingPlayerEmail,
    InvalidEventConfiguration,
    PromotionalEventNotActive,
    PromotionalEventDoesNotExist,
    AmoeRequestDuplicated,
    AmoeConcurrentModification,
    AmoeLimitExceeded,
    AmoeError,
    PurchaseInvalid,
    PurchaseLimitsExceeded,
    PurchaseCanNotBeVerified,
    PurchaseIsPending,
    PurchaseModified,
    PurchaseIsCancelled,
    PurchaseBundleIsNotAPromotionalBundle,
    PurchaseMissingAccountLink,
    PurchaseError,
    ValidationError,
    DocumentsNotMarkedAsRequired,
    DocumentsApprovalFailed,
};

// The parameter has no name because only its type counts: it selects this table among overloads
// for other enums.
constexpr auto WireTexts(ZendryErrorCode) {
    using enum ZendryErrorCode;
    // The texts aren't derived from the enumerators, so each pair must be right by itself:
    // PurchaseInvalid goes with PURCHASE_INVALID_PURCHASE, not with PURCHASE_INVALID. The length
    // of the array follows from the list.
    return std::to_array<engine::WireText<ZendryErrorCode>>({
        {PlayerNotFound, "PLAYER_NOT_FOUND"},
        {InternalServerError, "INTERNAL_SERVER_ERROR"},
        {UnknownError, "UNKNOWN_ERROR"},
        {EntryGeoBlocked, "ENTRY_GEO_BLOCKED"},
        {EntryLegalDocumentedNotApproved, "ENTRY_LEGAL_DOCUMENTED_NOT_APPROVED"},
        {EntryGameDoesNotExist, "ENTRY_GAME_DOES_NOT_EXIST"},
        {EventVpnBlocked, "EVENT_VPN_BLOCKED"},
        {ConcurrentlyModified, "CONCURRENTLY_MODIFIED"},
        {InvalidEmail, "INVALID_EMAIL"},
        {EmailInUse, "EMAIL_IN_USE"},
        {PlayerAlreadyHasEmail, "PLAYER_ALREADY_HAS_EMAIL"},
        {UnknownRewardId, "UNKNOWN_REWARD_ID"},
        {OutsideRedemptionPeriod, "OUTSIDE_REDEMPTION_PERIOD"},
        {InsufficientAmount, "INSUFFICIENT_AMOUNT"},
        {MissingPlayerEmail, "MISSING_PLAYER_EMAIL"},
        {InvalidEventConfiguration, "INVALID_EVENT_CONFIGURATION"},
        {PromotionalEventNotActive, "PROMOTIONAL_EVENT_NOT_ACTIVE"},
        {PromotionalEventDoesNotExist, "PROMOTIONAL_EVENT_DOES_NOT_EXIST"},
        {AmoeRequestDuplicated, "AMOE_REQUEST_DUPLICATED"},
        {AmoeConcurrentModification, "AMOE_CONCURRENT_MODIFICATION"},
        {AmoeLimitExceeded, "AMOE_LIMIT_EXCEEDED"},
        {AmoeError, "AMOE_ERROR"},
        {PurchaseInvalid, "PURCHASE_INVALID_PURCHASE"},
        {PurchaseLimitsExceeded, "PURCHASE_LIMITS_EXCEEDED"},
        {PurchaseCanNotBeVerified, "PURCHASE_CAN_NOT_BE_VERIFIED"},
        {PurchaseIsPending, "PURCHASE_IS_PENDING"},
        {PurchaseModified, "PURCHASE_MODIFIED"},
        {PurchaseIsCancelled, "PURCHASE_IS_CANCELLED"},
        {PurchaseBundleIsNotAPromotionalBundle, "PURCHASE_BUNDLE_IS_NOT_A_PROMOTIONAL_BUNDLE"},
        {PurchaseMissingAccountLink, "PURCHASE_MISSING_ACCOUNT_LINK"},
        {PurchaseError, "PURCHASE_ERROR"},
        {ValidationError, "VALIDATION_ERROR"},
        {DocumentsNotMarkedAsRequired, "DOCUMENTS_NOT_MARKED_AS_REQUIRED"},
        {DocumentsApprovalFailed, "DOCUMENTS_APPROVAL_FAILED"},
    });
}

// The body of a refusal. With a reason that the game doesn't know it can't be read.
struct ErrorProblemDetails {
    ZendryErrorCode error{};
    // TryApprovePurchase repeats a request only if this is true, and VerdictOf then leaves the
    // order undecided whatever the reason is.
    bool isRetryable = false;

    void Describe(engine::Fields& f);
};

}  // namespace promo_play
