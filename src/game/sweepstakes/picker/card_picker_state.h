#pragma once

#include "game/sweepstakes/popups/sweep_stakes_popup.h"
#include "services/promo_play/event_card.h"
#include "services/promo_play/redeemable_sets.h"

namespace sweepstakes {

// Plays a card, over the main screen. The player can't close it: it ends with the card, with a request that fails, or when play stops. A
// card that is left stays with the partner.
class FSSweepStakesCardPicker : public FSSweepStakesBase {
public:
    FSSweepStakesCardPicker(ISweepStakeServicesPackage& services, const promo_play::EventCardState& card);
    // The type is "CardPicker" or "ChestPicker", whatever the card's own is.
    FSSweepStakesCardPicker(ISweepStakeServicesPackage& services, promo_play::EventCardState card, std::string_view gameType);

protected:
    void OnViewProvided() override;
    void StateUpdate_Active() override;
    void StateExit_Detaching() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    void OnCardFinished(const std::shared_ptr<inventory::ItemBase>& item);

    const promo_play::EventCardState m_eventCardState;
    const bool m_isChestPicker;
    engine::OrderedMap<std::string, bool> m_initialStickerStates;  // which sets could be redeemed before this card
    bool m_isPendingClose = false;
    bool m_leadsToCeremony = false;
};

}  // namespace sweepstakes
