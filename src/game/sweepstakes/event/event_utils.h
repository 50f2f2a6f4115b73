#pragma once

#include "engine/base/ref.h"
#include "services/promo_play/event_card.h"
#include "services/promo_play/promotional_play_event.h"

namespace sweepstakes {

struct PromotionalPlayEventUtils {
    // How many prizes the player could redeem.
    static int RedeemablesCount(const promo_play::PromotionalPlayEvent& event);
    static engine::Maybe<const promo_play::RedeemableSet> TryGetRedeemable(const promo_play::PromotionalPlayEvent& event,
                                                                           std::string_view redeemableId);
    // Whether each set can be redeemed, by its RedeemableId.
    static engine::OrderedMap<std::string, bool> GetSetRedeemableStates(const promo_play::PromotionalPlayEvent& event);
};

struct EventCardStateUtils {
    struct Animations {
        const char *in, *out;
    };

    // The type of picker that a card is played with. It is always the same, as the partner has cards of one kind only.
    static std::string GetGameType(const promo_play::EventCardState&) { return "CardPicker"; }
    static bool IsChestPickerGameType(const promo_play::EventCardState& card) { return GetGameType(card) == "ChestPicker"; }
    static Animations GetMainScreenToMiniGameAnimations(const promo_play::EventCardState& card) {
        return IsChestPickerGameType(card) ? Animations{"ChestMiniGameIn", "ChestMiniGameOut"}
                                           : Animations{"CardMiniGameIn", "CardMiniGameOut"};
    }
};

struct AMOEUtils {
    // The number of free entries that can still be claimed in this window.
    static int Remaining(const promo_play::AMOEState& state) { return state.limit - state.granted; }
};

}  // namespace sweepstakes
