#pragma once

#include "game/sweepstakes/prizes/sweep_stake_prize_settings.h"
#include "services/promo_play/redeemable_sets.h"

namespace sweepstakes {

// The prize that the player has asked for, as it goes from screen to screen.
struct Redemption {
    std::string redeemableId, rewardId;
    std::optional<SweepStakePrizeSetting> prizeSetting;  // none for a collection that the game has no look for
    promo_play::CollectionRewardInfo rewardInfo;
};

}  // namespace sweepstakes
