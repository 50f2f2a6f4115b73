#pragma once

#include <optional>
#include <string>

#include "engine/base/list.h"
#include "engine/base/ordered.h"

namespace engine {
class Fields;
}

// The scratch card. Its slots are numbered from 1.
namespace promo_play {

// The kinds of reward for an adapter that draws rewards itself; the partner names kinds in free text.
enum class RewardType { Nothing, EntryTokens, CollectableItem, InGameItem, NumTypes };

// What a slot shows, or a card wins.
struct PlayReward {
    std::string rewardType, id;
    int quantity = 0;  // as the service sends it: entries are in hundredths here

    bool operator==(const PlayReward&) const = default;
    void Describe(engine::Fields& f);
};

struct EventCardConfig {
    static constexpr int k_zendrySpecifiedSlots = 16;
    static constexpr int k_zendrySpecifiedRequiredMatches = 4;

    std::string EventId;
    int Slots = 0, MaxReveals = 0;
    int RequiredMatches = 0;  // how many slots must show the same item to win it
    engine::List<PlayReward> PossibleRevealables;

    bool operator==(const EventCardConfig&) const = default;
    void Describe(engine::Fields& f);
};

// A card in play.
struct EventCardState {
    promo_play::EventCardConfig EventCardConfig;
    engine::OrderedMap<int, PlayReward> RevealedSlots;

    EventCardState() = default;
    // Slots that the card doesn't have are dropped.
    explicit EventCardState(promo_play::EventCardConfig config, const engine::OrderedMap<int, PlayReward>& revealedSlots = {});

    // Reveals a slot; false for one that the card doesn't have, or that is revealed already.
    bool TryAddRevealedSlot(int slot, PlayReward revealedSlot);
    // Shows what one slot has revealed in another.
    void MoveRevealedSlot(int from, int to);

    bool operator==(const EventCardState& other) const;
    void Describe(engine::Fields& f);
};

enum class ScratchResultType {
    None,
    Invalid,
    Success,   // the card isn't finished yet
    Reward,    // the card is finished and has won
    NoReward,  // the card is finished and has won nothing
    NoPlayActive,
    NoActiveEvent,
    ServiceFailure,
};

struct ScratchResult {
    ScratchResultType Result{};
    std::optional<promo_play::EventCardState> EventCardState;  // the card as it is after the scratch
    std::optional<PlayReward> Reward;

    bool operator==(const ScratchResult&) const = default;
    void Describe(engine::Fields& f);
};

struct ScratchCardReward {
    std::string ItemId;
    int MatchCount = 0;
    std::string RewardItemType, RewardItemId;
    int RewardQuantity = 0;
};

}  // namespace promo_play
