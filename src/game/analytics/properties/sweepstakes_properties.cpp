#include "game/analytics/properties/sweepstakes_properties.h"

#include "game/analytics/promo_play/promo_play_analytics_manager.h"
#include "game/sweepstakes/event/sweep_stake_gmc_event.h"
#include "game/sweepstakes/sweep_stake_service.h"
#include "game/sweepstakes/theme/sweep_stake_event_component_proxy.h"
#include "rules/account/game_account.h"
#include "rules/sweepstakes/sweep_stakes_account_data.h"

namespace analytics {

namespace {

void WriteCollections(Properties& p, const promo_play::PromotionalPlayEvent& event, sweepstakes::SweepStakesAccountData& saved) {
    PropertyValue::Counts objectives;
    engine::List<std::string> names;
    for (const promo_play::CollectionsInfo& collection : event.CollectionsConfigurations) {
        objectives.Set(collection.Name, collection.CategoryItemsIds.Count());
        names.Add(collection.Name);
    }
    if (!objectives.empty()) p.Set("promo_play_collection_objectives", std::move(objectives));
    if (event.RedeemableSets.Sets.empty()) return;

    PropertyValue::Counts kinds, totals;
    for (const promo_play::RedeemableSet& set : event.RedeemableSets.Sets) {
        int kindsHeld = 0, total = 0;
        for (const auto& [item, balance] : set.ItemBalances.SetItemBalances) {
            kindsHeld += balance > 0;
            total += balance;
        }
        kinds.Set(set.RedeemableId, kindsHeld);
        totals.Set(set.RedeemableId, total);
    }
    p.Set("promo_play_collection_progress", std::move(kinds));
    p.Set("promo_play_collection_totals", std::move(totals));
    saved.BuildCompletedRedeemableSetsDictionary(names);
    p.Set("promo_play_collections_complete", saved.CompletedRedeemableSets());
}

void WritePartnersEvent(Properties& p, const promo_play::PromotionalPlayEvent& event, sweepstakes::SweepStakesAccountData& saved) {
    const auto terms = std::ranges::find(event.RequiredDocuments, promo_play::LegalDocumentType::TermsAndConditions,
                                         &promo_play::DocumentInfo::documentType);
    if (terms != event.RequiredDocuments.end()) p.Set("promo_play_tnc_accepted_version", terms->documentVersion);
    p.Set("promo_play_prize_pool", event.PrizePoolAmount);
    p.Set("promo_play_starting_tokens", event.EntryTokenBalance);
    WriteCollections(p, event, saved);

    PropertyValue::Texts products;
    for (const promo_play::PromotionalBundle& bundle : event.PromotionalBundles) products.push_back(bundle.bundleId);
    if (!products.empty()) p.Set("promo_play_tokens_iap_list", std::move(products));
}

void WriteNoSweepstakes(Properties& p) {
    p.Set("promo_play_active", false);
    p.Set("promo_play_tnc_accepted", false);
    for (const char* name :
         {"promo_play_starting_tokens", "current_promo_play_tokens", "current_promo_play_tokens_iap", "current_promo_play_tokens_amoe"}) {
        p.Set(name, 0);
    }
}

}  // namespace

void WriteSweepstakesProperties(Properties& p, const sweepstakes::SweepStakeGMCEvent* event,
                                engine::Maybe<const sweepstakes::SweepStakeService> service, account::GameAccount& account) {
    if (!event || !service) return WriteNoSweepstakes(p);
    sweepstakes::SweepStakesAccountData& saved = account.Facet<sweepstakes::SweepStakesAccountData>();
    p.Set("promo_play_active", true);
    p.Set("promo_play_id", event->Id());
    p.Set("promo_play_start_date", event->StartTime());
    p.Set("promo_play_end_date", event->EndTime());
    p.Set("promo_play_event_time_left", event->EndTime() - event->UtcNow());
    p.Set("promo_play_tnc_accepted", saved.CachedTermsApprovalStatus().value_or(false));
    p.Set("promo_play_join_date", saved.GetEventJoinDate());

    const auto composite = service->SweepStakesEventProvider().TryGetActiveCachedCompositeEvent();
    if (composite && composite->TryGetPromoPlayEvent()) WritePartnersEvent(p, *composite->TryGetPromoPlayEvent(), saved);
    if (const auto proxy = event->TryGetComponentProxy()) {
        p.Set("promo_play_name", proxy->EventName());
        p.Set("promo_play_token_name", proxy->TokenName());
    }
    p.Set("promo_play_iap_tokens_gained_in_tumbling_window", service->PromoPlayAnalyticsManager().IapTokensGainedInTumblingWindow());
    p.Set("current_promo_play_tokens", service->PromoPlayAnalyticsManager().CachedTicketQuantity());
    p.Set("current_promo_play_tokens_iap", {});
    p.Set("current_promo_play_tokens_amoe", {});
}

}  // namespace analytics
