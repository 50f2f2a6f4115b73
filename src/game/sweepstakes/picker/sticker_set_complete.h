#pragma once

#include "game/sweepstakes/popups/sweep_stakes_popup.h"
#include "services/promo_play/redeemable_sets.h"

namespace sweepstakes {

// Shows the stickers of a collection that has just been completed, and lets them fly to the prizes. The screen leaves by itself.
class FSSweepStakesStickerSetComplete
    : public framework::Screen<FSSweepStakesBase, class FMSweepStakesStickerSetComplete, class FVSweepStakesStickerSetComplete> {
public:
    FSSweepStakesStickerSetComplete(ISweepStakeServicesPackage& services, promo_play::RedeemableSet redeemableSet);

protected:
    void OnViewProvided() override;
    void StateEntry_Active() override;
    void StateUpdate_Active() override { Stack()->Pop(); }

private:
    const promo_play::RedeemableSet m_redeemableSet;
};

}  // namespace sweepstakes
