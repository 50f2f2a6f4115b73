#include "services/promo_play/promotional_play_event.h"

#include "engine/data/fields.h"

namespace promo_play {

void DocumentInfo::Describe(engine::Fields& f) {
    f("documentId", documentId)("documentTitle", documentTitle)("documentType", documentType, engine::FieldStyle::ByName);
    f("documentUrl", documentUrl)("documentVersion", documentVersion)("summaryUrl", summaryUrl);
}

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
    PromotionalPlayBaseInfo::Describe(f);
    f("EntryTokenCost", EntryTokenCost)("RedeemableSets", RedeemableSets)("EntryTokenBalance", EntryTokenBalance);
    f("EntryTokenType", EntryTokenType)("TimeStamp", TimeStamp);
}

void TumblingWindow::Describe(engine::Fields& f) { f("startedAt", startedAt)("endsAt", endsAt); }

void AMOEState::Describe(engine::Fields& f) {
    f("eventId", eventId)("tokenType", tokenType)("granted", granted)("limit", limit);
    f("tokensGrantedPerRequest", tokensGrantedPerRequest)("tumblingWindow", tumblingWindow);
}

void RestrictionsResponse::Describe(engine::Fields& f) {
    f("eventId", eventId)("tokenType", tokenType)("grantedTotal", grantedTotal)("limit", limit);
    f("hasAccountLinked", hasAccountLinked)("tumblingWindow", tumblingWindow);
}

}  // namespace promo_play
