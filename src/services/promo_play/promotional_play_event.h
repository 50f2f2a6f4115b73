#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/base/date_time.h"
#include "engine/base/enum_names.h"
#include "engine/base/list.h"
#include "services/promo_play/redeemable_sets.h"

namespace promo_play {

enum class LegalDocumentType { TermsAndConditions, PrivacyPolicy, Other };

constexpr auto WireTexts(LegalDocumentType) {
    return std::to_array<engine::WireText<LegalDocumentType>>(
        {{LegalDocumentType::TermsAndConditions, "TERMS_AND_CONDITIONS"}, {LegalDocumentType::PrivacyPolicy, "PRIVACY_POLICY"}});
}

enum class DocumentsApprovalStatus {
    DOCUMENTS_APPROVED,
    DOCUMENTS_NOT_MARKED_AS_REQUIRED,
    PROMOTIONAL_PLAY_EVENT_MISSING,
    PROMOTIONAL_PLAY_EVENT_INACTIVE,
    DOCUMENTS_APPROVAL_FAILED,
};

// A legal document that a player must approve to take part.
struct DocumentInfo {
    std::string documentId, documentTitle;
    LegalDocumentType documentType{};
    std::string documentUrl, documentVersion, summaryUrl;

    bool operator==(const DocumentInfo&) const = default;
    void Describe(engine::Fields& f);
};

// The legal documents that come with the refusal to let a player enter, as he has yet to approve them.
struct TermsAndConditionsResponse {
    std::optional<engine::List<DocumentInfo>> documents{std::in_place};

    bool operator==(const TermsAndConditionsResponse&) const = default;
    void Describe(engine::Fields& f);
};

struct Grant {
    int amount = 0;
    std::string type;

    bool operator==(const Grant&) const = default;
    void Describe(engine::Fields& f);
};

// A product of the store that comes with entries.
struct PromotionalBundle {
    std::string bundleId;
    engine::List<Grant> grants;

    bool operator==(const PromotionalBundle&) const = default;
    void Describe(engine::Fields& f);
};

// An event as anybody may see it. Its times follow each other: announced, started, no more entries, no more play, over.
struct PromotionalPlayBaseInfo {
    std::string EventId;
    engine::DateTime StartTime, AmoeCutoffTime, GraceStartTime, EndTime, PreEventStartTime;
    engine::List<PromotionalBundle> PromotionalBundles;
    int PrizePoolAmount = 0;
    std::string PrizePoolCurrencyCode;
    engine::List<DocumentInfo> RequiredDocuments;
    engine::List<CollectionsInfo> CollectionsConfigurations;

    bool IsActive(engine::DateTime now) const { return StartTime <= now && now < EndTime; }
    bool IsInPreRegistration(engine::DateTime now) const { return PreEventStartTime <= now && now < StartTime; }
    bool IsInGracePeriod(engine::DateTime now) const { return IsActive(now) && now >= GraceStartTime; }
    bool IsInAmoeCutoff(engine::DateTime now) const { return IsActive(now) && now >= AmoeCutoffTime; }

    bool operator==(const PromotionalPlayBaseInfo&) const = default;
    void Describe(engine::Fields& f);
};

// The event as a player who has signed in sees it.
struct PromotionalPlayEvent : PromotionalPlayBaseInfo {
    int EntryTokenCost = 0;  // how many entry tokens one card costs
    EventRedeemableSets RedeemableSets;
    int EntryTokenBalance = 0;
    std::string EntryTokenType;
    engine::DateTime TimeStamp;

    bool operator==(const PromotionalPlayEvent&) const = default;
    void Describe(engine::Fields& f);
};

// A span of time in which grants count against a limit.
struct TumblingWindow {
    engine::DateTime startedAt, endsAt;

    bool operator==(const TumblingWindow&) const = default;
    void Describe(engine::Fields& f);
};

// A player's free entries: the alternative method of entry.
struct AMOEState {
    std::string eventId, tokenType;
    int granted = 0, limit = 0;  // requests, not entries
    int tokensGrantedPerRequest = 0;
    TumblingWindow tumblingWindow;

    bool operator==(const AMOEState&) const = default;
    void Describe(engine::Fields& f);
};

// How many entries a player has bought in the present window, and may buy.
struct RestrictionsResponse {
    std::string eventId, tokenType;
    int grantedTotal = 0, limit = 0;
    bool hasAccountLinked = false;
    TumblingWindow tumblingWindow;

    bool operator==(const RestrictionsResponse&) const = default;
    void Describe(engine::Fields& f);
};

}  // namespace promo_play
