#include "app/qa/promo_play/event_config.h"

#include <fmt/core.h>

#include "engine/data/fields.h"

namespace qa {

void TokenConfig::Describe(engine::Fields& f) { f("amount", amount)("tokenType", tokenType); }

void PrizePool::Describe(engine::Fields& f) { f("amount", amount)("currencyCode", currencyCode); }

void PromotionalBundleConfig::Describe(engine::Fields& f) { f("bundleId", bundleId)("grants", grants); }

LegalDocumentConfig LegalDocumentConfig::TermsAndConditions() {
    return {.documentId = "TERMS-TEST-DOCUMENT-ID",
            .documentPath = "/terms-test/",
            .documentTag = "TERMS-TEST-DOCUMENT-TAG",
            .documentTitle = "Terms and Conditions",
            .documentType = "TermsAndConditions",
            .summaryPath = "/terms-test-summary/"};
}

LegalDocumentConfig LegalDocumentConfig::PrivacyPolicy() {
    return {.documentId = "PRIVACY-TEST-DOCUMENT-ID",
            .documentPath = "/privacy-policy-test/",
            .documentTag = "PRIVACY-TEST-DOCUMENT-TAG",
            .documentTitle = "Privacy Policy",
            .documentType = "PrivacyPolicy",
            .summaryPath = "/privacy-policy-test-summary/"};
}

void LegalDocumentConfig::Describe(engine::Fields& f) {
    f("approvalRequired", approvalRequired)("documentId", documentId)("documentPath", documentPath)("documentTag", documentTag);
    f("documentTitle", documentTitle)("documentType", documentType)("documentVersion", documentVersion)("summaryPath", summaryPath);
}

void EventConfig::Describe(engine::Fields& f) {
    f("eventId", eventId)("eventName", eventName)("eventStartsAt", eventStartsAt)("eventEndsAt", eventEndsAt);
    f("miniGameCost", miniGameCost)("prizePool", prizePool)("tumblingWindowDuration", tumblingWindowDuration);
    f("tumblingWindowGrantsLimit", tumblingWindowGrantsLimit)("grantsOnEventEntry", grantsOnEventEntry);
    f("amoeGrantsPerEntry", amoeGrantsPerEntry)("tokenUseGracePeriod", tokenUseGracePeriod);
    f("redeemPrizeGracePeriod", redeemPrizeGracePeriod)("removeDataGracePeriod", removeDataGracePeriod);
    f("promotionalBundles", promotionalBundles)("type", type)("legalDocuments", legalDocuments)("preEventDuration", preEventDuration);
    f("brandId", brandId);
}

void FetchedEventConfig::Describe(engine::Fields& f) { f("eventId", eventId); }

std::optional<std::string> TryGetDurationAsDurationString(std::int64_t seconds) {
    if (seconds < 0) return std::nullopt;
    std::string text = fmt::format("PT{}H", seconds / 3600);
    if (seconds % 3600 != 0) text += fmt::format("{:02}M", seconds / 60 % 60);
    if (seconds % 60 != 0) text += fmt::format("{:02}S", seconds % 60);
    return text;
}

}  // namespace qa
