/*
 * Answers questions about a partner's event by going through its redeemable sets, without changing
 * it.
 */
#include "game/sweepstakes/event/event_utils.h"

#include <algorithm>

namespace sweepstakes {

int PromotionalPlayEventUtils::RedeemablesCount(const promo_play::PromotionalPlayEvent& event) {
    int count = 0;
    for (const promo_play::RedeemableSet& set : event.RedeemableSets.Sets) {
        const auto& balances = set.ItemBalances.SetItemBalances;
        // The check for empty balances also protects the line below, which reads the smallest
        // element and would have none to read.
        if (!set.IsRedeemable() || balances.empty()) continue;
        // Each prize takes one of every sticker, so the scarcest decides: balances of 3, 1 and 2
        // add 1 to the count.
        count += std::min_element(balances.begin(), balances.end(), [](auto& a, auto& b) { return a.second < b.second; })->second;
    }
    return count;
}

engine::Maybe<const promo_play::RedeemableSet> PromotionalPlayEventUtils::TryGetRedeemable(const promo_play::PromotionalPlayEvent& event,
                                                                                           std::string_view redeemableId) {
    for (const promo_play::RedeemableSet& set : event.RedeemableSets.Sets) {
        // An empty id finds nothing, even if a set has an empty id itself.
        if (!redeemableId.empty() && set.RedeemableId == redeemableId) return set;
    }
    return {};
}

engine::OrderedMap<std::string, bool> PromotionalPlayEventUtils::GetSetRedeemableStates(const promo_play::PromotionalPlayEvent& event) {
    engine::OrderedMap<std::string, bool> states;
    for (const promo_play::RedeemableSet& set : event.RedeemableSets.Sets) states.Set(set.RedeemableId, set.IsRedeemable());
    return states;
}

}  // namespace sweepstakes
