/*
 * Names the fields of the event's records for the engine's data layer. Each Describe hands the
 * Fields object pairs of a key and a member, and keeps no state itself. The keys are independent
 * of the members' names, so a member can be renamed freely, while a changed key no longer matches
 * existing data.
 */
#include "services/promo_play/promotional_play_event.h"

#include "engine/data/fields.h"

namespace promo_play {

namespace {

// Reads the kind of a legal document. A kind that this version of the game doesn't know becomes Other, and has to be approved as
// well.
struct LegalDocumentTypeForm : engine::DataForm<LegalDocumentType> {
    static void Read(LegalDocumentType& target, const engine::Value& from, engine::DataReader& reader) {
        if (from.IsText()) {
            // "PRIVACY_POLICY" gives PrivacyPolicy; a text missing from WireTexts, say "COOKIES",
            // gives Other.
            target = engine::ParseWireText<LegalDocumentType>(from.AsText()).value_or(LegalDocumentType::Other);
        } else {
            // The general form must be named in full here, as a plain Read would call this
            // function again without end.
            engine::DataForm<LegalDocumentType>::Read(target, from, reader);
        }
    }
};

}  // namespace

void DocumentInfo::Describe(engine::Fields& f) {
    f("documentId", documentId)("documentTitle", documentTitle);
    // The form is passed for this field by hand; without it, the fallback to Other above wouldn't
    // be used.
    f("documentType", documentType, engine::TypeOf<LegalDocumentType, LegalDocumentTypeForm>());
    f("documentUrl", documentUrl)("documentVersion", documentVersion)("summaryUrl", summaryUrl);
}

// The member can hold no list at all, which differs from the empty list that it starts with.
void TermsAndConditionsResponse::Describe(engine::Fields& f) { f("documents", documents, engine::FieldStyle::RequiredOrNull); }

void Grant::Describe(engine::Fields& f) { f("amount", amount)("type", type); }

void PromotionalBundle::Describe(engine::Fields& f) { f("bundleId", bundleId)("grants", grants); }

void PromotionalPlayBaseInfo::Describe(engine::Fields& f) {
    f("EventId", EventId)("StartTime", StartTime)("AmoeCutoffTime", AmoeCutoffTime)("GraceStartTime", GraceStartTime)("EndTime", EndTime);
    f("PreEventStartTime", PreEventStartTime)("PromotionalBundles", PromotionalBundles)("PrizePoolAmount", PrizePoolAmount);
    f("PrizePoolCurrencyCode", PrizePoolCurrencyCode)("RequiredDocuments", RequiredDocuments);
    f("CollectionsConfigurations", CollectionsConfigurations);
}

void PromotionalPlayEvent::Describe(engine::Fields& f) {
    // The base's fields go into the same Fields object, so both parts form one flat record.
    // Without this call, the times that IsActive and its like compare would be left out.
    PromotionalPlayBaseInfo::Describe(f);
    f("EntryTokenCost", EntryTokenCost)("RedeemableSets", RedeemableSets)("EntryTokenBalance", EntryTokenBalance);
    f("EntryTokenType", EntryTokenType)("TimeStamp", TimeStamp);
}

void TumblingWindow::Describe(engine::Fields& f) { f("startedAt", startedAt)("endsAt", endsAt); }

void AMOEState::Describe(engine::Fields& f) {
    // With granted 2 and tokensGrantedPerRequest 5, the player has had 10 entries, but has used 2
    // of the limit.
    f("eventId", eventId)("tokenType", tokenType)("granted", granted)("limit", limit);
    f("tokensGrantedPerRequest", tokensGrantedPerRequest)("tumblingWindow", tumblingWindow);
}

void RestrictionsResponse::Describe(engine::Fields& f) {
    f("eventId", eventId)("tokenType", tokenType)("grantedTotal", grantedTotal)("limit", limit);
    f("hasAccountLinked", hasAccountLinked)("tumblingWindow", tumblingWindow);
}

}  // namespace promo_play
