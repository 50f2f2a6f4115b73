#pragma once

#include "game/rewards/ceremonies/reward_ceremony.h"
#include "game/sweepstakes/popups/sweep_stakes_popup.h"

namespace account {
class SweepStakeStickerItem;
}

namespace sweepstakes {

// Shows what a card has won, which the picker has credited. A sticker then flies to its tile; when it has completed its
// collection, that is celebrated next.
class FSSweepStakeReward : public rewards::FSRewardBase {
public:
    FSSweepStakeReward(ISweepStakeServicesPackage& services, account::RewardContextProvider context, rewards::RewardItems rewards);

protected:
    void OnViewProvided() override;
    void OnCloseMessageReceived() override;

private:
    ISweepStakeServicesPackage& m_worldServices;
    // the sticker that was won; null when the reward is something else
    const std::shared_ptr<const account::SweepStakeStickerItem> m_sticker;
    bool m_wasSetCompleteBefore = false;
};

}  // namespace sweepstakes
