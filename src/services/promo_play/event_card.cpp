/*
 * Keeps which slots of a scratch card are revealed and what they show. The constructor and later
 * reveals both go through TryAddRevealedSlot, which holds the rules for slot numbers, while
 * MoveRevealedSlot takes its target as given.
 */
#include "services/promo_play/event_card.h"

#include <algorithm>

#include "engine/data/fields.h"

namespace promo_play {

void PlayReward::Describe(engine::Fields& f) { f("rewardType", rewardType)("id", id)("quantity", quantity); }

void EventCardConfig::Describe(engine::Fields& f) {
    f("EventId", EventId)("Slots", Slots)("MaxReveals", MaxReveals)("RequiredMatches", RequiredMatches);
    f("PossibleRevealables", PossibleRevealables);
}

EventCardState::EventCardState(promo_play::EventCardConfig config, const engine::OrderedMap<int, PlayReward>& revealedSlots)
    : EventCardConfig(std::move(config)) {
    for (const auto& [slot, reward] : revealedSlots) TryAddRevealedSlot(slot, reward);
}

bool EventCardState::TryAddRevealedSlot(int slot, PlayReward revealedSlot) {
    // The range is tested first, so a refused slot never reaches the map: with 16 slots, 0 and 17
    // are turned away.
    return slot >= 1 && slot <= EventCardConfig.Slots && RevealedSlots.TryAdd(slot, std::move(revealedSlot));
}

void EventCardState::MoveRevealedSlot(int from, int to) {
    // A move onto the same slot has to stop here, as the Remove below would otherwise delete the
    // reveal.
    const PlayReward* const revealed = from == to ? nullptr : RevealedSlots.Find(from);
    if (!revealed) return;
    // The pointer leads into the map that Set is about to change, so a copy of the reward is
    // passed.
    RevealedSlots.Set(to, PlayReward(*revealed));
    RevealedSlots.Remove(from);
}

bool EventCardState::operator==(const EventCardState& other) const {
    // The order of the entries doesn't count, only which slots show what. Both ends are passed, so
    // cards with different numbers of revealed slots compare as unequal.
    return EventCardConfig == other.EventCardConfig &&
           std::is_permutation(RevealedSlots.begin(), RevealedSlots.end(), other.RevealedSlots.begin(), other.RevealedSlots.end());
}

void EventCardState::Describe(engine::Fields& f) { f("EventCardConfig", EventCardConfig)("RevealedSlots", RevealedSlots); }

void ScratchResult::Describe(engine::Fields& f) {
    f("Result", Result, engine::FieldStyle::ByName)("EventCardState", EventCardState)("Reward", Reward);
}

}  // namespace promo_play
